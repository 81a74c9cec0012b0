/** Makes the call engines with the signed-in user's socket, and ends them with it. */
import { Cleanup, every, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { beforeSessionEnds } from "@/server/session";
import { watchUserSocket } from "@/server/socket";
import { nativeCallBridge, voipBridge } from "../phone";
import { type CallQuality, rttQuality } from "../quality";
import { type CallEvent, listenForCalls } from "../waiting";
import { beginCall, currentSession, setSession } from "./actions";
import { CallSession } from "./CallSession";
import { callsState, isCallActive, isGroupCall, patchCalls } from "./state";
import { followSystemCalls } from "./system-calls";

const QUALITY_EVERY_MS = 2000;
const PHONE_QUALITY_EVERY_MS = 5000;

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

/** On phones the figures stay in the plugin: the way to the server gives a hint. */
async function measure({ engines, socket }: CallSession): Promise<CallQuality | null> {
  const isGroups = isGroupCall(callsState.get());
  const { page, phone } = engines;
  if (page) return (isGroups ? page.group : page.pair).sampleQuality();
  const isDown = (isGroups ? phone.group : phone.pair).devices.linkDown();
  return rttQuality(isDown ? null : await socket.measureRtt(), isDown);
}

/** A measurement that ends after the call is dropped. */
async function judge(): Promise<void> {
  const session = currentSession();
  if (!session || !isCallActive(callsState.get())) return;
  const quality = await measure(session).catch(() => null);
  if (isCallActive(callsState.get())) patchCalls({ quality });
}

/** A push message says that a call is over which still rings here. */
function endByPush(callId: string): void {
  const session = currentSession();
  if (!callId || !session) return;
  void voipBridge.endCall(callId);
  if (session.pair.getCurrentCallId() === callId) session.pair.endCall("ended", false);
  if (session.group.getCallId() === callId && session.group.getState() === "incoming") session.group.reject();
}

// signing out hangs up first: the others would wait for somebody who can't come back
beforeSessionEnds(() => currentSession()?.leave());

export function runCalls(): () => void {
  const cleanup = new Cleanup();
  // the phone may still carry a call of the page before this one, whose keys are gone
  if (isPhoneApp()) nativeCallBridge.end();
  let stopFollowingPhone = () => {};
  cleanup.add(() => {
    stopFollowingPhone();
    currentSession()?.dispose();
    setSession(null);
  });
  cleanup.add(
    watchUserSocket((socket, userId) => {
      const held = currentSession();
      if (held?.socket === socket && held?.userId === userId) return;
      stopFollowingPhone();
      held?.dispose();
      const session = socket && userId ? new CallSession(socket, userId) : null;
      setSession(session);
      void session?.findServers();
      stopFollowingPhone = session ? followSystemCalls(session) : () => {};
    }),
  );
  cleanup.add(listenForCalls(hear));
  cleanup.add(listen(window, "pagehide", () => currentSession()?.leave()));
  cleanup.add(on("velk:call-ended-push", ({ callId }) => endByPush(callId)));
  let stopJudging = () => {};
  let wasActive = false;
  const followCalls = () => {
    const isActive = isCallActive(callsState.get());
    if (isActive === wasActive) return;
    wasActive = isActive;
    stopJudging();
    const wait = currentSession()?.engines.phone ? PHONE_QUALITY_EVERY_MS : QUALITY_EVERY_MS;
    stopJudging = isActive ? every(wait, () => void judge()) : () => {};
    if (isActive) void judge();
  };
  cleanup.add(callsState.subscribe(followCalls));
  cleanup.add(() => stopJudging());
  return () => cleanup.run();
}
