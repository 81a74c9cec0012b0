/** Video notes: the message, and the one player that takes the picture from screen to screen without a stop. */
export { FloatingVideoNoteHost } from "./FloatingVideoNoteHost";
export {
  enlargeVideoNote,
  formatNoteTime,
  pauseVideoNote,
  seekVideoNote,
  setVideoNoteRate,
  stopVideoNote,
  toggleVideoNote,
} from "./player";
export { useVideoNotePlayer, useVideoNoteSelector, type VideoNote, type VideoNotePlayerState } from "./state";
export { VideoNoteMessage } from "./VideoNoteMessage";
