/** Cards below a text for the share links in it: what the link leads to, as it is now, and what one can do with it. */
export type { CardProps } from "./CardBox";
export { ChannelLinkCard } from "./ChannelLinkCard";
export { ContentLinkCard } from "./ContentLinkCard";
export { LinkCard } from "./LinkCard";
export { PlaylistLinkCard } from "./PlaylistLinkCard";
export { ProfileLinkCard } from "./ProfileLinkCard";
export { StationLinkCard } from "./StationLinkCard";
