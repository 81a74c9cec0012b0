import { parseChannelLink, parsePlaylistLink, parseProfileLink, parseStationLink } from "@/platform/markup";
import type { CardProps } from "./CardBox";
import { ChannelLinkCard } from "./ChannelLinkCard";
import { ContentLinkCard } from "./ContentLinkCard";
import { PlaylistLinkCard } from "./PlaylistLinkCard";
import { ProfileLinkCard } from "./ProfileLinkCard";
import { StationLinkCard, type StationLinkCardProps } from "./StationLinkCard";

/** The card that a share link gets: `url` comes from `findCardLink`, `text` is the whole text that it stands in. */
export function LinkCard({ text, ...props }: CardProps & Pick<StationLinkCardProps, "text">) {
  const { url } = props;
  if (parseProfileLink(url)) return <ProfileLinkCard {...props} />;
  if (parseChannelLink(url)) return <ChannelLinkCard {...props} />;
  if (parseStationLink(url)) return <StationLinkCard {...props} text={text} />;
  if (parsePlaylistLink(url)) return <PlaylistLinkCard {...props} />;
  return <ContentLinkCard {...props} />;
}
