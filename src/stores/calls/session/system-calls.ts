/** The phone's own call screen: it rings while the client sleeps, and has keys of its own. */
import { Cleanup } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import type { SystemCall } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import { findChat, isGroup, titleOf } from "@/stores/chats";
import { voipBridge } from "../phone";
import type { IncomingCallInfo } from "../signals";
import { openCallChat } from "./actions";
import type { CallSession } from "./CallSession";
import { patchCalls } from "./state";

/**
 * The longest wait for the socket after an answer on the phone. waitOpen also resolves when this
 * time is up, so the call is then taken even without an open socket.
 */
const WAKE_MS = 5000;

/**
 * An empty callType counts as audio too, hence || there and not ??.
 */
const infoOf = ({ callId, chatId, fromUserId, ...call }: SystemCall): IncomingCallInfo => ({
  callId,
  chatId,
  fromUserId,
  fromUsername: call.fromUsername ?? "",
  fromUserAvatar: call.fromUserAvatar,
  callType: call.callType || "audio",
  chatName: call.chatName,
});

/** Taken on the phone's own call screen: the call begins here, and ends whatever was going on. */
async function takeAnswered(session: CallSession, call: SystemCall): Promise<void> {
  session.socket.reconnectNow();
  await session.socket.waitOpen(WAKE_MS);
  // The session may have ended during the wait.
  if (session.isOver) return;
  raise("velk:call-taken");
  const info = infoOf(call);
  const chat = findChat(call.chatId);
  // The phone's mark comes as text or as a boolean. Without it the known chat decides, and a chat
  // that isn't found is treated as a call of two.
  if (call.group === "1" || call.group === true || (chat && isGroup(chat))) {
    // Started before the chat is opened but awaited after it, so the screen doesn't wait for the
    // accepting to finish.
    const accepting = session.takeGroup(info);
    openCallChat(call.chatId, chat && translate(titleOf(chat, session.userId)));
    await accepting;
  } else {
    const accepting = session.takePair(info);
    openCallChat(call.chatId, info.fromUsername);
    await accepting;
  }
}

/**
 * The ids are compared so that a late word about an earlier call doesn't end the present one.
 */
function endByPhone(session: CallSession, callId: string): void {
  if (session.group.getCallId() === callId) session.endGroup();
  else if (session.pair.getCurrentCallId() === callId) session.pair.endCall();
}

function muteByPhone({ pair, group }: CallSession, muted: boolean): void {
  const engine = group.getState() === "idle" ? pair : group;
  // The engine can only toggle, so it is touched only when it differs from what the phone says.
  if (engine.getState() !== "idle" && engine.isMuted() !== muted) engine.toggleMute();
  patchCalls({ muted });
}

/** Follows that screen for as long as the session lasts; gives the undo. */
export function followSystemCalls(session: CallSession): () => void {
  const cleanup = new Cleanup();
  const { on } = voipBridge;
  // A token that can't be registered is passed over; the rest of the session doesn't depend on it.
  cleanup.add(on("voipToken", ({ token }) => void api.registerPushToken(token, "ios_voip").catch(() => {})));
  cleanup.add(on("callAnswered", (call) => void takeAnswered(session, call)));
  cleanup.add(
    on("callIncoming", (call) => {
      session.socket.reconnectNow();
      session.ringHere(infoOf(call));
    }),
  );
  cleanup.add(on("callEnded", ({ callId }) => endByPhone(session, callId)));
  cleanup.add(on("callMuted", ({ muted }) => muteByPhone(session, muted)));
  cleanup.add(on("callSpeaker", ({ enabled }) => patchCalls({ speaker: enabled })));
  // Comes after the listeners, so that a token or call that follows at once is heard.
  void voipBridge.register();
  // Fetches a call that the phone rang or answered before these listeners were there.
  void voipBridge.getPendingAnswer().then((pending) => {
    if (!pending || session.isOver) return;
    if (pending.answered) void takeAnswered(session, pending.call);
    else session.ringHere(infoOf(pending.call));
  });
  return () => cleanup.run();
}
