/** What every screen and card shows of a playlist. */
export { PlaylistCover, type PlaylistCoverProps } from "./PlaylistCover";
export { PlaylistStats, type PlaylistStatsProps } from "./PlaylistStats";
