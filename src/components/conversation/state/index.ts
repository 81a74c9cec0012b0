/**
 * What one conversation's window knows of itself, for all its rooms: what is being written, where the view stands, what
 * is marked, what lies over the chat. The rooms import this folder and change the state; it imports none of them.
 */
export {
  type ComposerState,
  EMPTY_COMPOSER,
  type FieldHandle,
  mayStore,
  type WrittenWords,
} from "./composer";
export { listToDraw } from "./list-to-draw";
export { type RowMarks, toggleMark, UNMARKED } from "./marks";
export type { ActionOverlay, ComposerOverlay, Overlay, SecretOverlay, SheetOverlay } from "./overlays";
export { type FeedHandle, isHeldAtEnd, type ViewState } from "./view";
export { createWindowState, type OverlayParts, type OverlayProps, type WindowState } from "./window";
