/**
 * Voice messages and round videos: the button in the composer that one holds, and what lies over the chat meanwhile. A
 * finished recording goes to the outbox, for the chat where it began; leaving that chat discards it.
 */
export { RecordControls } from "./RecordControls";
