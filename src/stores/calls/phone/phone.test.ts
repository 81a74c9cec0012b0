/*
 * Runs the call engines for two people and for groups against a fake phone plugin and a fake
 * socket, and checks what each of the two was told. The fake plugin notes its calls in `asked` and
 * passes events back through `say`; frames for the server land in `sent`, and `hear` plays the
 * server's or the other side's words. These records, the listeners, the held questions and the
 * state of the line are shared by the tests, so they are emptied before each one. The real bridge
 * stays in between, with its queue of starts and ends, so the order in `asked` is also a test of
 * that queue.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { CallPluginEvents, PhonePlugins } from "@/platform/host";
import type { SignalData, SignalType } from "../signals";

type Plugin = PhonePlugins["NativeCall"];

/** What the plugin was asked to do, in order. */
const asked: string[] = [];
const listeners = new Map<string, Set<(heard: never) => void>>();
/** Questions that somebody has to answer first. */
const held = new Map<string, Array<() => void>>();
let features = { screen: true, screenAudio: true };

/**
 * A method that isn't named here resolves to undefined. A test can put in a function that throws,
 * which the caller sees as a rejected promise.
 */
const answers: Partial<Record<keyof Plugin, () => unknown>> = {
  getFeatures: () => features,
  setVideo: () => ({ on: true, front: true, canFlip: true }),
  getAudioLevels: () => ({ peers: { anna: 0.5 }, local: 0.7 }),
};

/**
 * Any name that is read becomes a working method, so the plugin needs no list of them.
 * `addListener` stays out of `asked`.
 */
const plugin = new Proxy({} as Plugin, {
  get: (_, name: keyof Plugin) =>
    name === "addListener"
      ? async (event: string, listener: (heard: never) => void) => {
          const all = listeners.get(event) ?? new Set();
          listeners.set(event, all.add(listener));
          // Deletes from the set itself, so a handle that is removed after `listeners.clear()`
          // can't touch the listeners of the next test.
          return { remove: () => void all.delete(listener) };
        }
      : async (options?: { peerId?: string; type?: string; on?: boolean; muted?: boolean }) => {
          const about = [options?.peerId, options?.type, options?.on, options?.muted];
          // Only undefined parts fall away, so a false stays readable: `setVideo({ on: false })`
          // becomes "setVideo false". The name is noted before any waiting, so a held question
          // already counts as asked.
          asked.push([name, ...about.filter((part) => part !== undefined)].join(" "));
          const waiting = held.get(name);
          if (waiting) await new Promise<void>((done) => waiting.push(done));
          return answers[name]?.();
        },
});
// Has to come before the import below, which is dynamic for this reason: a static one would be
// hoisted above the stub.
vi.stubGlobal("CapacitorCustomPlatform", { name: "android", plugins: { NativeCall: plugin } });
const { NativeCallService, NativeGroupCall } = await import(".");

function say<Event extends keyof CallPluginEvents>(event: Event, heard: CallPluginEvents[Event]): void {
  for (const listener of listeners.get(event) ?? []) listener(heard as never);
}
/**
 * A timer fires only after the waiting promise callbacks have run, so chains of resolved promises
 * are through by then. Under fake timers it doesn't resolve until somebody moves the clock.
 */
const settle = () => new Promise((done) => setTimeout(done));
/**
 * Makes calls of one method wait, and returns the function that lets them go. The entry is deleted
 * first, so calls made after the release are answered at once.
 */
const hold = (name: keyof Plugin) => {
  held.set(name, []);
  return async () => {
    const waiting = held.get(name) ?? [];
    held.delete(name);
    for (const done of waiting) done();
    await settle();
  };
};

const VIDEO = "v=0\r\no=- 7 2 IN IP4 0\r\nm=audio 9 x\r\nm=video 9 x\r\na=sendrecv\r\n";
const NO_VIDEO = "v=0\r\no=- 7 2 IN IP4 0\r\nm=audio 9 x\r\n";
const offer = { type: "offer", sdp: VIDEO } as const;
const answer = { type: "answer", sdp: VIDEO } as const;

/** A dead connection still looks open. */
let line: "open" | "dead" | "down" = "open";
/**
 * The three lines differ in what can be noticed: "down" says so itself, while "dead" shows only in
 * a round trip that is never measured. `waitOpen` uses up its whole time only when the line is
 * down.
 */
const SOCKET = {
  isConnected: () => line !== "down",
  measureRtt: async () => (line === "open" ? 20 : null),
  waitOpen: (ms: number) => new Promise<void>((done) => void setTimeout(done, line === "down" ? ms : 0)),
};

/** Boris on his phone; `sent` is what left it. */
function takePhone() {
  const sent: Array<{ type: string; data: Record<string, unknown> }> = [];
  const errors: string[] = [];
  // Both engines write into the same `sent` and `errors`, as they do on one phone, so a test that
  // moves a call from one to the other sees a single row of frames.
  const own = {
    wsService: { ...SOCKET, send: (frame: (typeof sent)[number]) => void sent.push(frame) },
    userId: "boris",
    iceServers: [],
    onStateChange: () => {},
    onError: (text: string) => void errors.push(text),
    onMedia: () => {},
  };
  const ended: string[] = [];
  const pair = new NativeCallService({
    ...own,
    onIncomingCall: () => {},
    onCallEnded: (reason) => void ended.push(reason),
  });
  const peers: string[][] = [];
  const group = new NativeGroupCall({
    ...own,
    onIncoming: () => {},
    onPeers: (ids) => void peers.push(ids),
  });
  // Speaks to the pair engine while that one has a call, otherwise to the group. `data` is spread
  // last, so a test can replace the sender, or take it away with `from_user_id: undefined` for
  // words of the server itself.
  const hear = async (type: SignalType, data: SignalData = {}) => {
    const callId = pair.getCurrentCallId();
    const engine = callId ? pair : group;
    const call_id = callId ?? group.getCallId() ?? undefined;
    engine.handleSignal(type, { call_id, from_user_id: "anna", ...data });
    await settle();
  };
  // Empties `sent` as it reads, so each use tells only what was added since the last one. Whoever
  // needs the data of a frame has to look at `sent` before.
  const words = () => sent.splice(0).map(({ type }) => type);
  return { pair, group, sent, errors, ended, peers, hear, words };
}

const ring = { callId: "c1", chatId: "chat", fromUserId: "anna", fromUsername: "Anna", callType: "audio" };

/**
 * Leaves an active call with `sent` and `asked` emptied, so the tests that use it list only what
 * happens from there on.
 */
async function talkWithAnna() {
  const phone = takePhone();
  await phone.pair.startOutgoingCall("anna", "chat");
  await phone.hear("call_accept", { screen: true, screen_audio: true });
  say("sdp", { peerId: "anna", type: "offer", sdp: VIDEO });
  await phone.hear("webrtc_answer", { answer });
  say("peerState", { peerId: "anna", state: "connected" });
  phone.words();
  asked.splice(0);
  return phone;
}

// Waits first, so that an end still queued by the test before is noted before `asked` is emptied.
// It needs real timers, which is why the tests go back to them. `features` isn't put back here:
// the one test that changes it stands last.
beforeEach(async () => {
  await settle();
  asked.splice(0);
  listeners.clear();
  held.clear();
  line = "open";
});

it("calls a computer: one peer, one offer, and it ends without a trace", async () => {
  const { pair, hear, sent, words, ended } = takePhone();
  await pair.startOutgoingCall("anna", "chat");
  await hear("call_accept", { screen: true });
  await hear("call_accept", { screen: true }); // the network brings it twice
  say("sdp", { peerId: "anna", type: "offer", sdp: VIDEO });
  say("sdp", { peerId: "mina", type: "offer", sdp: VIDEO }); // nobody of this call
  say("iceCandidate", { peerId: "anna", candidate: "candidate:1 typ host", sdpMid: "0", sdpMLineIndex: 0 });
  await hear("webrtc_answer", { answer });
  await hear("webrtc_answer", { answer });
  await hear("webrtc_ice_candidate", { candidate: { candidate: "candidate:2 typ host" } });
  expect(sent[1]).toMatchObject({ data: { to_user_id: "anna", offer: { type: "offer", sdp: VIDEO } } });
  expect(pair.getState()).toBe("connecting");
  say("peerState", { peerId: "anna", state: "connected" });
  say("peerState", { peerId: "anna", state: "disconnected" });
  // A disconnected link counts as down but doesn't end the call, since it may come back; a failed
  // one does end it, as the test of an incoming call shows.
  expect([pair.getState(), pair.devices.linkDown()]).toEqual(["active", true]);
  expect(words()).toEqual(["call_invite", "webrtc_offer", "webrtc_ice_candidate", "webrtc_media"]);

  pair.toggleMute();
  pair.endCall();
  // Removing a listener waits for the promise of its handle, so right after the end the plugin can
  // still be heard. Nothing may be sent for it.
  say("iceCandidate", { peerId: "anna", candidate: "late" });
  await settle();
  expect([words(), ended]).toEqual([["call_end"], ["ended"]]);
  // `getFeatures` stands here because this is the first test to open a call: the bridge keeps the
  // answer for as long as the module lives. The repeated accept and the repeated answer leave no
  // second entry, and "end" follows "closePeer" because the bridge waits for closing peers.
  expect(asked).toEqual([
    "start",
    "getFeatures",
    "createPeer anna",
    "createOffer anna",
    "setRemoteDescription anna answer",
    "addCandidate anna",
    "setMuted true",
    "closePeer anna",
    "end",
  ]);
  expect([...listeners.values()].every(({ size }) => size === 0)).toBe(true);
});

// The lists are the frames sent and the errors shown within twenty seconds. The fake `send` notes
// a frame whatever the line is, so a dead line shows itself by a second invitation, and one that
// is down by the error and the return to idle.
it.each([
  ["open", ["call_invite"], []],
  ["dead", ["call_invite", "call_invite"], []],
  ["down", ["call_invite"], ["Нет соединения с сервером"]],
] as const)(
  "is heard when it calls, or tells that it can't be: the connection is %s",
  async (state, ...told) => {
    const { pair, words, errors } = takePhone();
    line = state;
    vi.useFakeTimers();
    await pair.startOutgoingCall("anna", "chat");
    await vi.advanceTimersByTimeAsync(20_000);
    vi.useRealTimers();
    expect([words(), errors]).toEqual(told);
    expect(pair.getState()).toBe(state === "down" ? "idle" : "outgoing");
    pair.dispose();
  },
);

it("comes into a group's call also when its first word got lost in a dead connection", async () => {
  const { group, hear, words } = takePhone();
  line = "dead";
  group.notifyIncoming(ring);
  await group.accept();
  await settle();
  expect(words()).toEqual(["call_accept", "call_accept"]);
  // An empty list of peers means that nobody is left to talk to, so the group lets the call go.
  await hear("call_peers", { peers: [] });
  expect(group.getState()).toBe("idle");
});

it("is called: the peer's offer makes the plugin's own, but only once the call is taken", async () => {
  const { pair, hear, sent } = takePhone();
  pair.notifyIncomingCall(ring);
  await hear("webrtc_offer", { offer });
  // The first offer came while the phone was still ringing. The plugin must not be touched before
  // the user takes the call, as that would open the microphone.
  expect(asked).toEqual([]);
  await pair.acceptIncomingCall("c1", "anna");
  expect(sent).toMatchObject([{ type: "call_accept", data: { screen: true, screen_audio: true } }]);
  await hear("webrtc_offer", { offer });
  say("sdp", { peerId: "anna", type: "answer", sdp: VIDEO });
  // No "createPeer" comes before this, because the plugin makes the peer out of the offer.
  expect(asked.at(-1)).toBe("setRemoteDescription anna offer");
  expect(sent.at(-1)).toMatchObject({ type: "webrtc_answer", data: { to_user_id: "anna", answer } });
  say("peerState", { peerId: "anna", state: "failed" });
  expect(pair.getState()).toBe("idle");
  pair.dispose();
});

it("says until there is an offer that the call was taken: the caller's line may be broken", async () => {
  const { pair, hear, words } = takePhone();
  vi.useFakeTimers();
  pair.notifyIncomingCall(ring);
  const accepting = pair.acceptIncomingCall("c1", "anna");
  await vi.advanceTimersByTimeAsync(0);
  await accepting;
  vi.advanceTimersByTime(4000);
  expect(words()).toEqual(["call_accept", "call_accept"]);
  // Not awaited: `hear` ends with a timer, which is a fake one here and fires only when the next
  // line moves the clock. The signal itself is handled at once.
  void hear("webrtc_offer", { offer });
  vi.advanceTimersByTime(8000);
  vi.useRealTimers();
  expect(words()).toEqual([]);
  pair.dispose();
});

it("declines a call that was taken, but whose microphone is still asked for", async () => {
  const { pair, words } = takePhone();
  const allow = hold("start");
  pair.notifyIncomingCall(ring);
  const accepting = pair.acceptIncomingCall("c1", "anna");
  // The accept hasn't been sent yet, as it waits for the microphone. So the caller gets a
  // "call_reject" and neither "call_accept" nor "call_end".
  pair.endCall();
  await allow();
  await accepting;
  expect(words()).toEqual(["call_reject"]);
});

it("repeats an offer that got lost, with its ways, until there is an answer", async () => {
  const { pair, hear, words } = takePhone();
  await pair.startOutgoingCall("anna", "chat");
  await hear("call_accept");
  words();
  vi.useFakeTimers();
  say("sdp", { peerId: "anna", type: "offer", sdp: VIDEO });
  say("iceCandidate", { peerId: "anna", candidate: "candidate:1 typ host" });
  const offered = ["webrtc_offer", "webrtc_ice_candidate"];
  expect(words()).toEqual(offered);
  vi.advanceTimersByTime(8000);
  vi.useRealTimers();
  // Two rounds fit into the eight seconds, and in each the offer goes before its candidate, as a
  // candidate is of no use to a side that has no description yet.
  expect(words()).toEqual([...offered, ...offered]);
  await hear("webrtc_answer", { answer });
  expect(asked.at(-1)).toBe("setRemoteDescription anna answer");
  pair.dispose();
});

it("gives its camera up when the other side can't take video", async () => {
  const phone = takePhone();
  await phone.pair.startOutgoingCall("anna", "chat");
  await phone.pair.setVideo(true);
  await phone.hear("call_accept");
  say("sdp", { peerId: "anna", type: "offer", sdp: VIDEO });
  // The answer has no "m=video" section, which is how the phone learns that its picture can't be
  // received.
  await phone.hear("webrtc_answer", { answer: { type: "answer", sdp: NO_VIDEO } });
  expect(asked.at(-1)).toBe("setVideo false");
  expect(phone.pair.getMedia()).toMatchObject({ localOn: false, peerKnown: true, peerCanVideo: false });
  phone.pair.dispose();
});

it("makes no call of a microphone that comes too late, and lets it go", async () => {
  const { pair, hear, sent, errors } = takePhone();
  const allow = hold("start");
  pair.notifyIncomingCall(ring);
  const accepting = pair.acceptIncomingCall("c1", "anna");
  void pair.acceptIncomingCall("c1", "anna"); // pressed twice
  await hear("call_end");
  const calling = pair.startOutgoingCall("anna", "chat"); // its question waits for the first one
  await allow();
  await Promise.all([accepting, calling]);
  // The second call's "start" comes after the "end" of the first, since the bridge lets them
  // through one by one. `getFeatures` is left out because it is asked only once per loaded module,
  // so its presence depends on which tests ran before.
  expect(asked.filter((name) => name !== "getFeatures")).toEqual(["start", "end", "start"]);
  expect([sent.map(({ type }) => type), errors]).toEqual([["call_invite"], []]);
  pair.dispose();
});

it("says that there is no microphone, and stays free", async () => {
  const refuse = () => {
    throw new Error("denied");
  };
  answers.start = refuse;
  const { pair, group, sent, errors, ended } = takePhone();
  await pair.startOutgoingCall("anna", "chat");
  expect([pair.getState(), sent]).toEqual(["idle", []]);
  pair.notifyIncomingCall(ring);
  await pair.acceptIncomingCall("c1", "anna");
  // A pair call that can't be taken sends nothing, whereas the group below does tell the server
  // with "call_end".
  expect([pair.getState(), ended, sent]).toEqual(["idle", ["failed"], []]); // another device may answer
  group.notifyIncoming(ring);
  await group.accept();
  expect([group.getState(), sent.map(({ type }) => type)]).toEqual(["idle", ["call_end"]]);
  expect(errors).toEqual(Array(3).fill("Не удалось получить доступ к микрофону"));
  // `answers` outlives the test, and the calls of the later ones need a start that works.
  delete answers.start;
});

it("hands a running call over as it is: muted, and no peer closed", async () => {
  const { pair, group, hear, sent, words, peers } = await talkWithAnna();
  pair.toggleMute();
  const callId = pair.getCurrentCallId()!;
  group.adopt(pair.detach()!);
  expect([group.getState(), group.getCallId(), group.isMuted(), pair.isMuted()]).toEqual([
    "active",
    callId,
    true,
    false,
  ]);
  expect(sent.at(-1)).toMatchObject({
    type: "webrtc_media",
    data: { audio: false, rx_screen: true, app: true },
  });
  words();
  // of three, each pair's lower id offers
  await hear("call_peers", { peers: ["anna", "boris", "mina"], from_user_id: undefined });
  say("sdp", { peerId: "mina", type: "offer", sdp: VIDEO });
  say("iceCandidate", { peerId: "anna", candidate: "one more way" });
  expect(words()).toEqual(["webrtc_offer", "webrtc_ice_candidate"]);
  // Anna's link is taken over as it is, so she appears neither in a "createPeer" nor in a
  // "closePeer". Boris offers to Mina because "boris" sorts before "mina".
  expect(asked).toEqual(["setMuted true", "createPeer mina", "createOffer mina"]);
  expect(peers.at(-1)).toEqual(["anna", "mina"]);

  group.toggleMute();
  // One frame for each of the two peers.
  expect(words()).toEqual(["webrtc_media", "webrtc_media"]);
  expect(await group.getAudioLevels()).toEqual({ peers: { anna: 0.5 }, local: 0.7 });
  await hear("call_end");
  await hear("call_end", { from_user_id: "mina" });
  await settle();
  expect([group.getState(), asked.at(-1)]).toEqual(["idle", "end"]);
});

it("makes a broken link of a group anew, of two the lower id, and takes one that the other side made", async () => {
  const { group, hear } = takePhone();
  group.notifyIncoming(ring);
  await group.accept();
  await hear("call_peers", { peers: ["anna", "boris", "mina"], from_user_id: undefined });
  await hear("webrtc_offer", { offer });
  asked.splice(0);
  vi.useFakeTimers();
  for (const peerId of ["anna", "mina"]) say("peerState", { peerId, state: "failed" });
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  // Both links failed, but only Mina's is made anew from here. For Anna the phone waits, as "anna"
  // sorts before "boris" and the new offer is hers to make.
  expect(asked).toEqual(["closePeer mina", "createPeer mina", "createOffer mina"]);
  // Another session id in the "o=" line, 8 instead of 7, so this is the offer of a new peer and
  // not the first one repeated. The old peer has to be closed before it is taken.
  await hear("webrtc_offer", { offer: { type: "offer", sdp: VIDEO.replace("- 7", "- 8") } });
  expect(asked.slice(3)).toEqual(["closePeer anna", "setRemoteDescription anna offer"]);
  group.dispose();
});

it.each([
  ["without a socket as long as the server keeps a place", false, 20_000],
  ["with one as long as a link may come back", true, 45_000],
])("whoever lost everybody in a group waits %s", async (_, isOpen, patienceMs) => {
  const { group, hear } = takePhone();
  group.notifyIncoming(ring);
  await group.accept();
  await hear("call_peers", { peers: ["anna", "boris"], from_user_id: undefined });
  await hear("webrtc_offer", { offer });
  say("peerState", { peerId: "anna", state: "connected" });
  // The fake clock has to be in place before the link drops, or the waiting would run on a real
  // timer. One millisecond before the limit the group still stands, and at the limit it is gone.
  vi.useFakeTimers();
  line = isOpen ? "open" : "down";
  say("peerState", { peerId: "anna", state: "disconnected" });
  await vi.advanceTimersByTimeAsync(patienceMs - 1);
  expect(group.getState()).toBe("active");
  await vi.advanceTimersByTimeAsync(1);
  vi.useRealTimers();
  expect(group.getState()).toBe("idle");
});

it("a group that nobody answers isn't called for ever; until then the server hears of the caller", async () => {
  const { group, words } = takePhone();
  vi.useFakeTimers();
  const calling = group.start("chat");
  await vi.advanceTimersByTimeAsync(0);
  await calling;
  group.sendMedia(); // the socket has opened anew
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect([group.getState(), words()]).toEqual(["idle", ["call_invite", "webrtc_media", "call_end"]]);
});

it("a group that only rang ends nothing of the running call", async () => {
  const { pair, group } = await talkWithAnna();
  group.notifyIncoming({ ...ring, callId: "c2" });
  group.reject();
  await settle();
  // Both engines use the one plugin of the app. A call that only rang never started it, so
  // rejecting must not send an "end", which would silence the running call.
  expect([pair.getState(), asked]).toEqual(["active", []]);
  pair.dispose();
});

it("lets an old peer's last words and its closing pass before it calls the same person again", async () => {
  const { pair, hear } = await talkWithAnna();
  const closed = hold("closePeer");
  pair.endCall();
  const calling = pair.startOutgoingCall("anna", "chat");
  await settle();
  // While the old peer is closing, neither the "end" of the first call nor the "start" of the
  // second has reached the plugin: the end waits for the peer, and the start for the end.
  expect(asked).toEqual(["closePeer anna"]);
  await closed();
  await calling;
  await hear("call_accept");
  say("peerState", { peerId: "anna", state: "connected" });
  expect(pair.getState()).toBe("active");
  pair.dispose();
});

it("tells computers of screens only what the app can draw", async () => {
  features = { screen: false, screenAudio: false };
  // The bridge remembers the first answer about features, so the changed one is heard only by a
  // freshly loaded module.
  vi.resetModules();
  const fresh = await import(".");
  const sent: Array<{ type: string; data: object }> = [];
  const pair = new fresh.NativeCallService({
    wsService: { ...SOCKET, send: (frame) => void sent.push(frame) },
    userId: "boris",
    iceServers: [],
    onStateChange: () => {},
    onError: () => {},
    onMedia: () => {},
    onIncomingCall: () => {},
    onCallEnded: () => {},
  });
  pair.notifyIncomingCall(ring);
  await pair.acceptIncomingCall("c1", "anna");
  expect(Object.keys(sent[0]!.data)).not.toContain("screen");
  pair.dispose();
});
