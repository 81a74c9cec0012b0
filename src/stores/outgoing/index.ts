/**
 * What people wrote and the server may not have yet, of every kind. It stands until the server has it or its author
 * takes it back: through lost networks, other screens and reloads. A kind registers how it goes out; order, waiting,
 * trying again and keeping it on the device are done here, and one page alone sends a letter.
 */
export { setCarriers } from "./carriers";
export { noteServerTime, serverTime } from "./clock";
export { askBeforeClosing } from "./closing";
export { createOutgoing } from "./creating";
export { createHeld } from "./holding";
export { setPace } from "./pace";
export { startOutgoing } from "./starting";
export type { Carrier, Letter, NewLetter, Outgoing, RestoredLetter } from "./types";
