/**
 * What concerns calls before their engines are there: the code of calls comes after the first screen. Frames and
 * presses wait in their order, but no call begins by itself long after a press.
 */
import { after } from "@/platform/cleanup";
import type { CallSignal, IncomingCallInfo } from "./signals";

export type CallEvent =
  | { kind: "start"; chatId: string }
  | { kind: "signal"; signal: CallSignal }
  | { kind: "invite"; info: IncomingCallInfo; isGroup: boolean };

const PATIENCE_MS = 8000;

let waiting: CallEvent[] = [];
let listener: ((event: CallEvent) => void) | null = null;

/** Hands over at once, or as soon as somebody listens. */
export function tellCalls(event: CallEvent): void {
  if (listener) {
    listener(event);
    return;
  }
  waiting.push(event);
  after(PATIENCE_MS, () => {
    waiting = waiting.filter((other) => other !== event);
  });
}

/** Calls the other side of this chat, or everybody in a group. */
export const startCall = (chatId: string): void => tellCalls({ kind: "start", chatId });

/** The engines take over, with all that has waited; gives the undo. */
export function listenForCalls(listen: (event: CallEvent) => void): () => void {
  listener = listen;
  const held = waiting;
  waiting = [];
  for (const event of held) listen(event);
  return () => {
    if (listener === listen) listener = null;
  };
}
