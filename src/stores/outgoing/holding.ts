import { createOutgoing } from "./creating";
import type { Carrier, NewLetter, Outgoing } from "./types";

/** Things that are stored like letters but never sent, such as files chosen for a message. */
export interface Held<Body> extends Pick<Outgoing<Body>, "change" | "remove"> {
  /** `isKept: false`: in memory only, and the page asks before it closes. */
  hold(letters: ReadonlyArray<NewLetter<Body>>, options?: { isKept?: boolean }): void;
}

/** Keeps things as letters are kept: with their files, through reloads, until the user signs out. */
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
