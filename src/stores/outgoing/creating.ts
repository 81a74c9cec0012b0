import { register } from "./inheriting";
import { Queue } from "./queue";
import type { Carrier, Outgoing } from "./types";

/** Once a kind, when its module is loaded. */
export function createOutgoing<Body>(kind: string, carrier: Carrier<Body>): Outgoing<Body> {
  const queue = new Queue(kind, carrier);
  register(kind, queue as unknown as Queue<never>);
  return queue;
}
