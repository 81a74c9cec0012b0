import { createOutgoing } from "./creating";
import type { Carrier, NewLetter, Outgoing } from "./types";

/** What nobody has sent, and nothing sends by itself. */
export interface Held<Body> extends Pick<Outgoing<Body>, "change" | "remove"> {
  /** `isKept: false`: in memory only, and the page asks before it closes. */
  hold(letters: ReadonlyArray<NewLetter<Body>>, options?: { isKept?: boolean }): void;
}

/** Lasts like what is on its way: through reloads, with as many files, and until the account is left. */
export function createHeld<Body>(kind: string, restored: Carrier<Body>["restored"]): Held<Body> {
  const refuse = () => Promise.reject(new Error("It isn't to be sent"));
  const outgoing = createOutgoing<Body>(kind, {
    post: refuse,
    hasArrived: refuse,
    refused: () => {},
    restored,
  });
  const { change, remove } = outgoing;
  return { change, remove, hold: (letters, options) => outgoing.send(letters, { ...options, isHeld: true }) };
}
