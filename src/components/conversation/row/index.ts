/**
 * One message, or one album, in the feed. A row gets keys and reads its own record by them, so that a change redraws
 * that row only; what it does goes through the `RowContext`, which the window fills. It imports no other module of the
 * window and keeps no state that outlives it. Its texts don't follow a change of the language: all screens are built
 * anew then.
 */

// posts are messages, too, and draw with the same pieces
export { isGeoMessage, partsOf, shownOf } from "./content";
export {
  type BotButton,
  type MessageRowProps,
  type RowActions,
  RowContext,
  type RunPlace,
} from "./context";
export { dimsOf, toMediaItem } from "./files";
export { swallowClick } from "./gestures";
export { MessageRow, useRows } from "./MessageRow";
export { LocationBubble } from "./map/LocationBubble";
export { MapTilePreview } from "./map/MapTilePreview";
export { copyWords, messageBeside } from "./RowFrame";
export { rowId } from "./row-id";
export { translationOf } from "./text";
export { VoiceMessagePlayer } from "./voice/VoiceMessagePlayer";
