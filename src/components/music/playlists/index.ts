/** What every screen and card shows of a playlist, and the way into one. */
export { AddToMyMusic, useAddToMyMusic } from "./AddToMyMusic";
export { PlaylistCover } from "./PlaylistCover";
export { PlaylistStats } from "./PlaylistStats";
export { openPlaylistPicker, PlaylistPickerHost } from "./picking";
export { ResumeButton } from "./ResumeButton";
export { TrackRow } from "./TrackRow";
export { TrackRows } from "./TrackRows";
export { useResume } from "./useResume";
