/**
 * What one does with messages: the functions behind the rows (`createRowActions`), and the menus and sheets that open
 * over the chat for it. They change rows through the chat's `Conversation` and what is being written through the
 * window's state; whatever they open is an `ActionOverlay`, shown by the window.
 */

export { type ActionOverlay, actionOverlays } from "./overlays";
export { createRowActions } from "./row-actions";
