/**
 * What concerns calls before their engines are there: the code of calls comes with the first call. Frames and presses
 * wait in their order, but no call begins by itself long after a press.
 */
import { after, Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { callKinds } from "./signal-frames";
import type { IncomingCallInfo, SignalData, SignalType } from "./signals";

export type CallEvent =
  | { kind: "start"; chatId: string }
  | { kind: "signal"; type: SignalType; data: SignalData }
  | { kind: "invite"; info: IncomingCallInfo; isGroup: boolean; isSignal: boolean };

const PATIENCE_MS = 8000;
/** Without a network the code comes at once, out of the browser's cache, or not at all. */
const OFFLINE_PATIENCE_MS = 1000;

/** Whether somebody needs the engines; they stay for as long as the page does. */
export const areCallsWanted = createStore(false);
export const prepareCalls = (): void => areCallsWanted.set(true);

let waiting: CallEvent[] = [];
let listener: ((event: CallEvent) => void) | null = null;

/** Hands an event to the engines, or keeps it for them until their code has loaded. */
function tell(event: CallEvent): void {
  if (listener) {
    listener(event);
    return;
  }
  waiting.push(event);
  // a signal alone doesn't load the engines: without a call it means nothing
  if (event.kind !== "signal") prepareCalls();
  const isCall = event.kind === "start";
  after(isCall && !navigator.onLine ? OFFLINE_PATIENCE_MS : PATIENCE_MS, () => {
    if (!waiting.includes(event)) return;
    waiting = waiting.filter((other) => other !== event);
    if (isCall) toast.error(translate("Нет соединения с сервером"), { id: "call" });
  });
}

/** Calls the other side of this chat, or everybody in a group. */
export const startCall = (chatId: string): void => tell({ kind: "start", chatId });

/** Takes what the socket says of calls, until undone. */
export function hearCalls(): () => void {
  const cleanup = new Cleanup();
  const hearInvites = (kind: typeof callKinds.invite, isSignal: boolean) =>
    cleanup.add(kind.hear((invite) => tell({ kind: "invite", isSignal, ...invite })));
  hearInvites(callKinds.invite, true);
  hearInvites(callKinds.incoming, false);
  for (const [type, kind] of callKinds.signals) {
    cleanup.add(kind.hear((data) => tell({ kind: "signal", type, data })));
  }
  return () => cleanup.run();
}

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
