/**
 * Sheets of a conversation that don't belong to one message: group settings, a place, a time for later, translation,
 * adding people. Each is a `SheetOverlay`, opened with `state.open` and shown by the window; each closes with its chat.
 */
export { type SheetOverlay, sheetOverlays } from "./overlays";
