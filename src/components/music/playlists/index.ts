/** What every screen and card shows of a playlist, and the way into one. */
export { AddToMyMusic, useAddToMyMusic } from "./AddToMyMusic";
export { PlaylistCover, type PlaylistCoverProps } from "./PlaylistCover";
export { PlaylistStats, type PlaylistStatsProps } from "./PlaylistStats";
export {
  openPlaylistPicker,
  PlaylistPickerHost,
  PlaylistPickerSheet,
  type PlaylistPickerSheetProps,
} from "./picking";
export { ResumeButton, type ResumeButtonProps } from "./ResumeButton";
export { TrackRow } from "./TrackRow";
export { TrackRows } from "./TrackRows";
export { useResume } from "./useResume";
