/**
 * What people wrote and the server may not have yet, of every kind. It stands until the server has it or its author
 * takes it back: through lost networks, other screens and reloads. A kind registers how it goes out; order, waiting,
 * trying again and keeping it on the device are done here, and one page alone sends a letter.
 */
import { register } from "./inheriting";
import { Queue } from "./queue";
import type { Carrier, Outgoing } from "./types";

export { noteServerTime, serverTime } from "./clock";
export { setCarriers, startOutgoing } from "./inheriting";
export { setPace } from "./pace";
export { isRefusal } from "./refusals";
export type { Carrier, Letter, NewLetter, Outgoing, RestoredLetter } from "./types";

/** Once a kind, when its module is loaded. */
export function createOutgoing<Body>(kind: string, carrier: Carrier<Body>): Outgoing<Body> {
  const queue = new Queue(kind, carrier);
  register(kind, queue as unknown as Queue<never>);
  return queue;
}
