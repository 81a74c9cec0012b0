/**
 * Sheets of a conversation that aren't menus: group settings, people's cards, search, media, a place, a time for later,
 * translation, adding people. Each is a `SheetOverlay`, opened with `state.open` and shown by the window; each closes
 * with its chat.
 */
export { sheetOverlays } from "./overlays";
