import { register } from "./inheriting";
import { Queue } from "./queue";
import type { Carrier, Outgoing } from "./types";

/** Called once for each kind, while its module loads: letters that earlier pages left wait for that. */
export function createOutgoing<Body>(kind: string, carrier: Carrier<Body>): Outgoing<Body> {
  const queue = new Queue(kind, carrier);
  register(kind, queue as unknown as Queue<never>);
  return queue;
}
