/** The engines live as long as the socket of whoever is signed in. */
import { Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { watchUserSocket } from "@/server/socket";
import { type CallEvent, listenForCalls } from "../waiting";
import { beginCall, currentSession, setSession } from "./actions";
import { CallSession } from "./CallSession";
import { callsState, isCallActive, isGroupCall, patchCalls } from "./state";

const QUALITY_EVERY_MS = 2000;

function hear(event: CallEvent): void {
  const session = currentSession();
  if (!session) return;
  if (event.kind === "start") void beginCall(event.chatId);
  else if (event.kind === "signal") {
    const { type, data } = event;
    if (type === "call_handled_elsewhere") session.hearHandled(data.call_id ?? "");
    else session.hearSignal(type, data);
  } else if (event.isGroup) session.hearGroupInvite(event.info);
  else session.hearInvite(event.info, event.isSignal);
}

/** A figure that comes when nobody talks any more is nobody's. */
async function judge(): Promise<void> {
  const session = currentSession();
  if (!isCallActive(callsState.get())) return;
  const engine = isGroupCall(callsState.get()) ? session?.group : session?.pair;
  const quality = (await engine?.sampleQuality().catch(() => null)) ?? null;
  if (isCallActive(callsState.get())) patchCalls({ quality });
}

/** A push message says that a call is over which still rings here. */
function endByPush(callId: string): void {
  const session = currentSession();
  if (!callId || !session) return;
  if (session.pair.getCurrentCallId() === callId) session.pair.endCall("ended", false);
  if (session.group.getCallId() === callId && session.group.getState() === "incoming") session.group.reject();
}

export function runCalls(): () => void {
  const cleanup = new Cleanup();
  cleanup.add(() => {
    currentSession()?.dispose();
    setSession(null);
  });
  cleanup.add(
    watchUserSocket((socket, userId) => {
      const held = currentSession();
      if (held?.socket === socket && held?.userId === userId) return;
      held?.dispose();
      setSession(socket && userId ? new CallSession(socket, userId) : null);
      void currentSession()?.findServers();
    }),
  );
  cleanup.add(listenForCalls(hear));
  cleanup.add(on("velk:call-ended-push", ({ callId }) => endByPush(callId)));
  let stopJudging = () => {};
  let wasActive = false;
  const followCalls = () => {
    const isActive = isCallActive(callsState.get());
    if (isActive === wasActive) return;
    wasActive = isActive;
    stopJudging();
    stopJudging = isActive ? every(QUALITY_EVERY_MS, () => void judge()) : () => {};
    if (isActive) void judge();
  };
  cleanup.add(callsState.subscribe(followCalls));
  cleanup.add(() => stopJudging());
  return () => cleanup.run();
}
