/**
 * Letters: messages, posts, comments and changes that the server may not have yet. Each is kept until the server has it
 * or its author removes it, also through lost connections and reloads. A kind says how its letters are posted; their
 * order, retries and storage are done here. Only one page sends a letter, or it could arrive twice.
 */
export { setCarriers } from "./carriers";
export { noteServerTime, serverTime } from "./clock";
export { askBeforeClosing } from "./closing";
export { createOutgoing } from "./creating";
export { createHeld } from "./holding";
export { setPace } from "./pace";
export { startOutgoing } from "./starting";
export type { Carrier, Letter, NewLetter, Outgoing, RestoredLetter } from "./types";
