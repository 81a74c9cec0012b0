/**
 * What one does with messages: the functions behind the rows (`createRowActions`), the menus and sheets that open over
 * the chat for it, and what stands around the feed meanwhile: the bar of a selection, the undo of a deletion with the
 * effects. They change rows through the chat's `Conversation` and what is being written through the window's state;
 * whatever they open is an `ActionOverlay`, shown by the window.
 */

export { Deletions } from "./bars/Deletions";
export { SelectionFrame } from "./bars/SelectionBar";
export { saveMedia, videoFileOf } from "./doing/saving";
export { actionOverlays } from "./overlays";
export { createRowActions } from "./row-actions";
