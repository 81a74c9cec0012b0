/*
 * Plays the phone's side of a call against a real CallSession. The plugins are proxies that write
 * down what they are told and keep the listeners they are given, and the socket only notes the
 * types of the frames sent. A test calls begin first, which registers the listeners, then speaks
 * as the phone through say or as the server through the session's hear methods. It compares the
 * engines' states with told and sent.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { SystemCall, SystemCallEvents } from "@/platform/host";

/** What the phone's own call screen was told, and what it says. */
const told: string[] = [];
const listeners = new Map<string, (heard: never) => void>();
/** Why the camera doesn't open. */
let refusal: string | null = null;
/**
 * What getPendingAnswer gives. It is read when the plugin is asked, so a test sets it before
 * begin.
 */
let pending: { call?: SystemCall; answered?: boolean } = {};

/**
 * Whatever method is asked for exists and is async; one without an entry in answers resolves to
 * undefined. A call is noted as its name and the option values that aren't objects, as in
 * "setSpeaker true true".
 */
const recorder = <Plugin extends object>(answers: Record<string, () => unknown>): Plugin =>
  new Proxy({} as Plugin, {
    get: (_, name: string) => async (options: Record<string, unknown> | string, listener?: never) => {
      if (name === "addListener") {
        listeners.set(options as string, listener!);
        return { remove: () => listeners.delete(options as string) };
      }
      // Noted before the answer is made, so a call that then throws is in the list too.
      told.push(
        [name, ...Object.values(options ?? {}).filter((value) => typeof value !== "object")].join(" "),
      );
      return answers[name]?.();
    },
  });
vi.stubGlobal("CapacitorCustomPlatform", {
  name: "ios",
  plugins: {
    NativeCall: recorder({
      getFeatures: () => ({}),
      setVideo: () => {
        if (refusal) throw new Error(refusal);
        return { on: true, front: true, canFlip: false };
      },
    }),
    Voip: recorder({ getPendingAnswer: () => pending, setSpeaker: () => ({ enabled: true }) }),
  },
});
/**
 * Loaded after the stub above, since static imports would run before it.
 */
const { CallSession } = await import("./CallSession");
const { followSystemCalls } = await import("./system-calls");
const { setSession, toggleCamera, toggleSpeaker, hangUp } = await import("./actions");
const { callsState, patchCalls } = await import("./state");
const { toasts } = await import("@/platform/toast");

/**
 * A timer runs after the promise callbacks that are already queued and those they queue in turn,
 * so short async chains are done by then.
 */
const settle = () => new Promise((done) => setTimeout(done));
async function say<Event extends keyof SystemCallEvents>(event: Event, heard: SystemCallEvents[Event]) {
  listeners.get(event)?.(heard as never);
  await settle();
}

/**
 * The wait at the end lets the question about a pending answer be settled before the test goes on.
 */
async function begin() {
  const sent: string[] = [];
  const socket = {
    isConnected: () => true,
    send: ({ type }: { type: string }) => void sent.push(type),
    reconnectNow: () => {},
    waitOpen: async () => {},
    measureRtt: async () => 20,
  };
  const session = new CallSession(socket as never, "boris");
  setSession(session);
  const stop = followSystemCalls(session);
  await settle();
  const end = () => {
    stop();
    session.dispose();
  };
  return { session, sent, end };
}

const call = { callId: "c1", chatId: "chat", fromUserId: "anna", fromUsername: "Anna" };
const info = { ...call, callType: "audio" };

beforeEach(() => {
  told.splice(0);
  pending = {};
});

it("an iPhone rings by itself: what is taken, muted and ended there happens here", async () => {
  const { session, sent, end } = await begin();
  session.hearInvite(info, true);
  expect(told.some((line) => line.startsWith("report"))).toBe(false);
  // The notification is handed to the phone and the engine stays idle; ringing starts here only
  // when the phone says callIncoming. The signal before it reported nothing.
  session.hearInvite(info, false);
  expect([session.pair.getState(), told.at(-1)]).toEqual([
    "idle",
    "reportIncomingCall c1 chat anna Anna audio",
  ]);
  await say("callIncoming", call);
  expect(session.pair.getState()).toBe("incoming");
  await say("callAnswered", call);
  expect([session.pair.getState(), sent]).toEqual(["connecting", ["call_accept"]]);
  await say("callMuted", { muted: true });
  // Said twice on purpose: muting goes through a toggle, and a second one would unmute.
  await say("callMuted", { muted: true });
  expect([session.pair.isMuted(), callsState.get().muted]).toEqual([true, true]);

  await toggleCamera(); // who looks at the phone doesn't hold it to the ear
  expect(callsState.get().speaker).toBe(true);
  toggleSpeaker();
  await say("callEnded", { callId: "c1" });
  expect([session.pair.getState(), sent.at(-1)]).toEqual(["idle", "call_end"]);
  // The filter leaves out whatever else the phone was told, but the exact list also shows that the
  // end is told once.
  expect(told.filter((line) => /^(setSpeaker|endCall)/.test(line))).toEqual([
    "setSpeaker false false",
    "setSpeaker true true",
    "setSpeaker false false",
    "endCall c1",
  ]);
  end();
});

// The last column is the label of the toast's button; undefined means a toast without one, and
// then the settings must not be opened.
it.each([
  ["denied by the user", "Нет доступа к камере. Разрешите его в настройках телефона", "Настройки"],
  ["no_camera", "Камера не найдена", undefined],
  ["broken", "Не удалось включить камеру", undefined],
])("says why there is no camera: %s", async (reason, text, key) => {
  const { session, end } = await begin();
  await session.takePair(info);
  refusal = reason;
  await toggleCamera();
  refusal = null;
  const note = toasts.get().at(-1);
  expect([note?.text, note?.action?.label]).toEqual([text, key]);
  note?.action?.onClick();
  expect(told.includes("openSettings")).toBe(key !== undefined);
  end();
});

it("goes on saying that it is in the call: the server may notice late that a socket has gone", async () => {
  const { session, sent, end } = await begin();
  // Faked before the call is taken, so that the interval it starts is a fake one. setTimeout stays
  // real.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  // Empties the list first, so the frame that hanging up sends isn't counted in the second
  // measurement.
  const wordsIn20s = () => {
    sent.splice(0);
    vi.advanceTimersByTime(20_000);
    return sent.length;
  };
  await session.takeGroup(info);
  expect(wordsIn20s()).toBeGreaterThan(0);
  hangUp();
  expect(wordsIn20s()).toBe(0);
  vi.useRealTimers();
  end();
});

it("takes the call that was answered while the client slept", async () => {
  // Set before begin, because followSystemCalls asks only once. The group mark "1" is enough to
  // choose takeGroup.
  pending = { call: { ...call, group: "1", chatName: "Дача" } };
  const { session, sent, end } = await begin();
  await settle();
  expect([session.group.getState(), sent]).toEqual(["active", ["call_accept"]]);
  hangUp();
  end();
});

it("a call that grows becomes a group's, also while another group rings", async () => {
  const { session, end } = await begin();
  await session.takePair(info);
  const signal = { call_id: "c1", from_user_id: "anna" };
  session.hearSignal("webrtc_offer", { ...signal, offer: { type: "offer", sdp: "" } });
  await settle();
  session.hearGroupInvite({ ...info, callId: "c2" });
  expect([session.pair.getState(), session.group.getCallId()]).toEqual(["connecting", "c2"]);
  // Three people are in c1 now, so it moves to the group engine under its own id and displaces c2,
  // which was only ringing there.
  session.hearSignal("call_peers", { call_id: "c1", peers: ["anna", "boris", "mina"] });
  expect([session.pair.getState(), session.group.getCallId()]).toEqual(["idle", "c1"]);
  hangUp();
  end();
});

it("ends what goes on when another call is answered on the lock screen", async () => {
  const { session, sent, end } = await begin();
  await session.takePair(info);
  await say("callAnswered", { ...call, callId: "c2", fromUserId: "mina" });
  // In order: c1 accepted, c1 ended, c2 accepted.
  expect([session.pair.getCurrentCallId(), sent]).toEqual(["c2", ["call_accept", "call_end", "call_accept"]]);
  end();
});

it("a group has one call, whoever calls at the same moment, and whoever has left it hears when it calls them back", async () => {
  const { session, sent, end } = await begin();
  const { group } = session;
  patchCalls({ chat: { id: "chat" } });
  await group.start("chat");
  // Both call the same chat, and "anna" is lower than "boris", so receiveGroupInvite says "take":
  // our own call is ended and c1 accepted.
  session.hearGroupInvite(info);
  await settle();
  expect([group.getState(), group.getCallId()]).toEqual(["active", "c1"]);
  expect(sent).toEqual(["call_invite", "call_end", "call_accept"]);

  session.hearSignal("call_peers", { call_id: "c1", peers: ["anna", "boris"] });
  session.endGroup();
  // The same id as the call just left: having left it must not silence a new invite to it.
  session.hearGroupInvite(info);
  expect([group.getState(), group.getCallId()]).toEqual(["incoming", "c1"]);

  // one of two callers gives up in favour of the other
  session.hearGroupInvite({ ...info, callId: "c2" });
  // c2 came while c1 was ringing and had to wait; with c1 handled elsewhere it is c2's turn.
  session.hearHandled("c1");
  expect([group.getState(), group.getCallId()]).toEqual(["incoming", "c2"]);
  end();
});
