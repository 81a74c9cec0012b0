/**
 * Where one writes: the field with all that stands around it. It holds what is being written in the window's
 * `ComposerState` and hands it to the outbox; it never calls the server and never changes the feed's rows. Mounted only
 * where one may write, so never in a chat whose kind isn't known. Setting `editing` in that state begins an edit.
 */
export { Composer } from "./Composer";
export { composerOverlays } from "./overlays";
export { sendActionMessage, sendContent } from "./sending";
