/*
 * Lets the engines for two people and for groups call each other in a real browser, with real peer
 * connections and a pretended service between them. A `Person` owns both engines of one client.
 * What they send reaches the shared `Line` as a copy, and the `Line` hands it to `hear` of the
 * other person, which picks the engine. Flags on the `Line` lose, double or hold up frames while a
 * test runs. Microphones and cameras come from a mocked `getUserMedia`, and the tests look at the
 * tracks it gave to see what was closed.
 */
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { saveMicSettings } from "@/stores/recorder";
import { GroupCall, type GroupCallMedia } from "./group";
import { type CallMedia, CallService } from "./pair";
import { setCallPatience } from "./patience";
import type { IncomingCallInfo, SignalData, SignalType } from "./signals";

/** What the service does with the frames of one call, as far as the engines need it. */
class Line {
  readonly people = new Map<string, Person>();
  /**
   * Stands for one single call: call ids aren't looked at here. The order of joining is the order
   * of the names in "call_peers".
   */
  readonly joined = new Set<string>();
  /** The network brings every frame a second time. */
  isTwice = false;
  /** Nothing gets through between the two. */
  isBroken = false;
  /** The socket looks open, and notices only when it is asked that nothing gets through. */
  isDead = false;
  /** Frames of this kind don't get through. */
  lost: SignalType | null = null;

  hear(
    from: string,
    type: SignalType,
    data: SignalData & { to_user_id?: string; user_ids?: string[] },
  ): void {
    // The flags are read when a frame is passed on, so a frame that gets lost has still changed
    // `joined`. Frames to somebody unknown vanish.
    const pass = (to: string) => {
      if (this.isBroken || this.isDead || type === this.lost) return;
      for (let times = this.isTwice ? 2 : 1; times > 0; times--) {
        this.people.get(to)?.hear(type, { ...data, from_user_id: from });
      }
    };
    if (type === "call_invite") this.joined.add(from);
    if (type === "call_accept") this.joined.add(from);
    // Comes before the passing on below: whoever hangs up doesn't hear their own "call_end", while
    // those who remain do.
    if (type === "call_end") this.joined.delete(from);
    // A "call_accept" that names a receiver belongs to a call of two and goes to that person; one
    // without a receiver takes a group's call, and the list of peers is the reply.
    if (type === "call_add" || (type === "call_accept" && !data.to_user_id)) this.tellPeers(data.call_id!);
    if (data.to_user_id) pass(data.to_user_id);
    else if (type === "call_end") for (const id of this.joined) pass(id);
  }

  /**
   * Goes past `pass`, so the list arrives whatever the flags say. It also names the person who
   * gets it.
   */
  tellPeers(call_id: string): void {
    const peers = [...this.joined];
    for (const id of peers) this.people.get(id)?.hear("call_peers", { call_id, peers });
  }
}

class Person {
  readonly pair: CallService;
  readonly group: GroupCall;
  ringing: IncomingCallInfo | null = null;
  pairMedia: CallMedia | null = null;
  groupMedia: GroupCallMedia | null = null;
  others: string[] = [];
  ended: string[] = [];
  readonly errors: string[] = [];
  players: HTMLAudioElement[] = [];

  constructor(
    readonly id: string,
    readonly line: Line,
  ) {
    line.people.set(id, this);
    // The two faults differ here: a broken line is reported as not connected, a dead one still as
    // connected. A dead line comes back to life when `measureRtt` is called, so an engine that
    // doesn't ask stays cut off.
    const wsService = {
      isConnected: () => !line.isBroken,
      measureRtt: async () => {
        line.isDead = false;
        return 0;
      },
      // Resolves after half a second on a broken line without looking whether it has healed.
      waitOpen: () => new Promise<void>((done) => setTimeout(done, line.isBroken ? 500 : 0)),
      // The microtask lets `send` return before the other side reacts, as a network would. The
      // trip through JSON drops undefined fields and keeps the two sides from sharing objects.
      send: ({ type, data }: { type: string; data: object }) =>
        void queueMicrotask(() => line.hear(id, type as SignalType, JSON.parse(JSON.stringify(data)))),
    };
    // Without ICE servers the connections have just the machine's own addresses, which is enough
    // within one page.
    const own = {
      wsService,
      userId: id,
      iceServers: [],
      onError: (text: string) => void this.errors.push(text),
    };
    this.pair = new CallService({
      ...own,
      onStateChange: () => {},
      onIncomingCall: (info) => {
        this.ringing = info;
      },
      onRemoteStream: () => {},
      onCallEnded: (reason) => void this.ended.push(reason),
      onMedia: (media) => {
        this.pairMedia = media;
      },
    });
    this.group = new GroupCall({
      ...own,
      onStateChange: () => {},
      onIncoming: () => {},
      onPeers: (peers) => {
        this.others = peers;
      },
      onStreams: (streams) => {
        // a voice that nobody plays has no loudness
        this.players = streams.map(({ stream }) => Object.assign(new Audio(), { srcObject: stream }));
        for (const player of this.players) void player.play().catch(() => {});
      },
      onScreens: () => {},
      onMedia: (media) => {
        this.groupMedia = media;
      },
    });
  }

  hear(type: SignalType, data: SignalData): void {
    // Lists of peers go to the group's engine even when it has no call yet; other frames go there
    // when they carry the id of its call.
    const isGroups = type === "call_peers" || this.group.getCallId() === data.call_id;
    // A list of peers for a call that the pair's engine holds turns it into a group's call. The
    // running call must change hands before `handleSignal` below, so that the group's engine has
    // it when it reads the list.
    if (type === "call_peers" && this.pair.getCurrentCallId() === data.call_id) {
      const running = this.pair.detach();
      if (running) this.group.adopt(running);
    }
    const { call_id: callId = "", chat_id: chatId = "", from_user_id: fromUserId = "" } = data;
    // Invitations ring at the pair's engine. For a group's call the tests ring by hand with
    // `group.notifyIncoming`.
    if (type === "call_invite") {
      this.pair.notifyIncomingCall({ callId, chatId, fromUserId, fromUsername: "", callType: "audio" });
    } else if (isGroups) this.group.handleSignal(type, data);
    else this.pair.handleSignal(type, data);
  }

  async answer(): Promise<void> {
    // The invitation comes some microtasks after the caller has sent it, so `ringing` may still be
    // null here.
    await vi.waitFor(() => expect(this.ringing).not.toBeNull());
    await this.pair.acceptIncomingCall(this.ringing!.callId, this.ringing!.fromUserId);
  }
}

/** Cameras that film an empty picture; phones open only one of them at a time. */
function giveCameras(isPhone = false): MediaStreamTrack[] {
  const opened: MediaStreamTrack[] = [];
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementation(async () => {
    // A camera counts as taken until its track is stopped; after that the next one opens. This
    // leads `OwnMedia` into the branch that stops the old camera first.
    if (isPhone && opened.some(({ readyState }) => readyState === "live")) {
      throw new DOMException("in use", "NotReadableError");
    }
    const picture = document.createElement("canvas");
    // Some browsers refuse to capture a canvas that has no context yet.
    picture.getContext("2d");
    const stream = picture.captureStream();
    opened.push(...stream.getTracks());
    return stream;
  });
  // The same array goes on growing with later openings, so a test can hold on to it and find
  // tracks by their order.
  return opened;
}

/** As browsers end the track of a device that is gone. */
function unplug(track: MediaStreamTrack): void {
  // `stop` by itself fires no "ended" event, and that event is what `OwnMedia` listens for.
  track.stop();
  track.dispatchEvent(new Event("ended"));
}

/** The voice of an oscillator: no device, no question. */
function giveMicrophones(): MediaStreamTrack[] {
  const opened: MediaStreamTrack[] = [];
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementation(async () => {
    const context = new AudioContext();
    const microphone = context.createMediaStreamDestination();
    const { stream } = microphone;
    const voice = new OscillatorNode(context);
    voice.connect(microphone);
    voice.start();
    opened.push(...stream.getTracks());
    return stream;
  });
  return opened;
}

/**
 * The caller opens a microphone first: in the tests that use `talk`, `opened[0]` is Anna's and
 * `opened[1]` is Boris's.
 */
async function talk(anna: Person, boris: Person): Promise<void> {
  await anna.pair.startOutgoingCall(boris.id, "chat");
  await boris.answer();
  await vi.waitFor(() => expect(states(anna, boris)).toEqual(["active", "active"]));
}

const meet = (...ids: string[]) => {
  const line = new Line();
  return ids.map((id) => new Person(id, line));
};
/** The question for the device stands until the result is called. */
function holdDevice() {
  const allow = vi.fn<() => void>();
  const ask = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  // Holds the first question alone; later ones go straight through. Once allowed, the held one
  // gets its device from the mock that was set up before.
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementationOnce(async (constraints) => {
    // Until the question has been asked, `allow` has no implementation and calling it does
    // nothing. A test has to be sure that the question stands before it allows it.
    await new Promise<void>((done) => allow.mockImplementation(done));
    return ask(constraints);
  });
  return allow;
}
const states = (...people: Person[]) => people.map(({ pair }) => pair.getState());

// Saved settings and patience outlive a test, so what single tests change is put back here along
// with the mocks.
afterEach(() => {
  vi.restoreAllMocks();
  saveMicSettings({ noiseSuppression: true });
  setCallPatience({ linkMs: 15_000 });
});

test.each([
  ["once", false],
  ["twice", true],
])("two people talk, one hangs up, and no microphone stays open: frames come %s", async (_, isTwice) => {
  const opened = giveMicrophones();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  anna.line.isTwice = isTwice;
  await anna.pair.startOutgoingCall("boris", "chat");
  await boris.answer();
  await vi.waitFor(() => expect(states(anna, boris)).toEqual(["active", "active"]));
  await vi.waitFor(() => expect(anna.pairMedia).toMatchObject({ peerKnown: true, peerCanVideo: true }));
  expect(boris.pairMedia).toMatchObject({ canScreen: true, peerNoMic: false });

  boris.pair.endCall();
  await vi.waitFor(() => expect(states(anna, boris)).toEqual(["idle", "idle"]));
  // One reason for each of them: a doubled "call_end" doesn't end the call twice.
  expect([anna.ended, boris.ended]).toEqual([["ended"], ["ended"]]);
  expect(opened.map(({ readyState }) => readyState)).toEqual(["ended", "ended"]);
});

test("an offer that got lost is made again", async () => {
  giveMicrophones();
  // Set before the call starts, since an interval made with the real clock couldn't be moved on
  // below. `setTimeout` stays real for the wait of 300 ms and for `waitOpen`.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  await anna.pair.startOutgoingCall("boris", "chat");
  await boris.answer();
  await vi.waitFor(() => expect(anna.pair.getState()).toBe("connecting"));
  anna.line.isBroken = true;
  await new Promise((done) => setTimeout(done, 300));
  anna.line.isBroken = false;
  // Runs what the engines repeat within four seconds, now that the line carries frames again.
  vi.advanceTimersByTime(4000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(states(anna, boris)).toEqual(["active", "active"]));
  anna.pair.endCall();
});

test("a call connects also when the network paths that both named got lost", async () => {
  giveMicrophones();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  anna.line.lost = "webrtc_ice_candidate";
  await anna.pair.startOutgoingCall("boris", "chat");
  await boris.answer();
  await vi.waitFor(() => expect(anna.pairMedia?.peerKnown).toBe(true));
  // Waits until no more paths are being found. If the line were whole sooner, a late candidate
  // could get through and connect the two without a second try.
  await vi.waitFor(() => expect(anna.pair.devices.connections()[0]?.iceGatheringState).toBe("complete"));
  anna.line.lost = null;
  // Ten seconds of the engines' patience pass at once; then the real clock returns for the
  // connection itself.
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(anna.pair.devices.connections()[0]?.connectionState).toBe("connected"));
  expect(states(anna, boris)).toEqual(["active", "active"]);
  anna.pair.endCall();
});

test("a call outlives a change of networks, which breaks its link and the connection to the server", async () => {
  giveMicrophones();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  await talk(anna, boris);
  anna.line.isDead = true;
  const link = anna.pair.devices.connections()[0]!;
  // Kept for comparison: a different description later shows that the link is being negotiated
  // anew.
  const before = link.localDescription?.sdp;
  // The link itself is sound. `connectionState` can't be set, so its getter is replaced and the
  // event is fired by hand.
  const state = vi.spyOn(link, "connectionState", "get").mockReturnValue("failed");
  link.dispatchEvent(new Event("connectionstatechange"));
  await vi.waitFor(() => expect(link.localDescription?.sdp).not.toBe(before));
  // Stable again means that the answer has come back, which it can't do over a dead line: the
  // engine must have asked the socket first.
  await vi.waitFor(() => expect(link.signalingState).toBe("stable"));
  state.mockRestore();
  anna.pair.endCall();
});

test("a microphone that comes after the call has ended is closed at once", async () => {
  const opened = giveMicrophones();
  const allow = holdDevice();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  const calling = anna.pair.startOutgoingCall("boris", "chat");
  void anna.pair.startOutgoingCall("boris", "chat"); // pressed twice
  // Boris gets his microphone at once, since the one question that is held is Anna's.
  await boris.pair.startOutgoingCall("anna", "chat");
  await vi.waitFor(() => expect(anna.ringing).not.toBeNull());
  boris.pair.endCall();
  await vi.waitFor(() => expect(states(anna, boris)).toEqual(["idle", "idle"]));
  allow();
  // The late microphone has to be dealt with before the tracks are looked at; until `allow` hers
  // didn't exist.
  await calling;
  expect(states(anna, boris)).toEqual(["idle", "idle"]);
  expect(opened.every(({ readyState }) => readyState === "ended")).toBe(true);
});

test("a group's call that was over when it was taken ends at once", async () => {
  const opened = giveMicrophones();
  const [anna] = meet("anna") as [Person];
  const ring = { callId: "over", chatId: "chat", fromUserId: "boris", fromUsername: "", callType: "audio" };
  anna.group.notifyIncoming(ring);
  await anna.group.accept(); // the line then names nobody but her
  await vi.waitFor(() => expect(anna.group.getState()).toBe("idle"));
  expect(opened.map(({ readyState }) => readyState)).toEqual(["ended"]);
});

test("whoever takes a group's call comes in, though its ringing ends before the microphone is there", async () => {
  giveMicrophones();
  const allow = holdDevice();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  // Boris is put into the call by hand, without an engine of his that takes part, so that the list
  // of peers has somebody to name besides Anna.
  boris.line.joined.add("boris");
  const ring = { callId: "c", chatId: "chat", fromUserId: "boris", fromUsername: "", callType: "audio" };
  anna.group.notifyIncoming(ring);
  const accepting = anna.group.accept();
  // The ringing must end while the question stands: sooner, it would be an ordinary dismissal, and
  // `allow` would have nothing to release.
  await vi.waitFor(() => expect(navigator.mediaDevices.getUserMedia).toHaveBeenCalled());
  anna.group.dismissIncoming();
  allow();
  await accepting;
  await vi.waitFor(() => expect([anna.group.getState(), anna.others]).toEqual(["active", ["boris"]]));
  anna.group.leave();
});

test("two people in a group's call find each other also when their first words got lost", async () => {
  giveMicrophones();
  // Shortened before the call starts, so that the first try, which can't succeed without
  // candidates, is given up after a second.
  setCallPatience({ linkMs: 1000 });
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  anna.line.lost = "webrtc_ice_candidate";
  await anna.group.start("chat");
  const callId = anna.group.getCallId()!;
  boris.group.notifyIncoming({
    callId,
    chatId: "chat",
    fromUserId: "anna",
    fromUsername: "",
    callType: "audio",
  });
  await boris.group.accept();
  // Known but not connected: other frames have come through, and just the network paths are
  // missing. From here on they may pass.
  await vi.waitFor(() => expect(anna.groupMedia?.peers.boris?.known).toBe(true));
  anna.line.lost = null;
  setCallPatience({ linkMs: 15_000 }); // the next try takes as long as the machine needs
  await vi.waitFor(() => expect(boris.groupMedia?.peers.anna?.connected).toBe(true));
  anna.group.leave();
});

test.each<[string, (microphone: MediaStreamTrack) => void]>([
  ["it can't be opened anew", () => saveMicSettings({ noiseSuppression: false })],
  ["it is unplugged", unplug],
])("whoever loses the microphone in the middle of a call says so: %s", async (_, lose) => {
  const opened = giveMicrophones();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  await talk(anna, boris);
  const busy = new DOMException("in use", "NotReadableError");
  // Refuses for good, not once: `restartMicTrack` tries a second time with plain `audio: true`,
  // and that has to fail too before the microphone counts as missing.
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockRejectedValue(busy);
  lose(opened[0]!);
  await vi.waitFor(() =>
    expect([anna.pairMedia?.micMissing, boris.pairMedia?.peerNoMic]).toEqual([true, true]),
  );
  expect(anna.pairMedia).toMatchObject({ micMissing: true, micMissingReason: "NotReadableError" });
  anna.pair.endCall();
});

test("a call goes on with another microphone when one is unplugged, muted as before", async () => {
  const opened = giveMicrophones();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  await talk(anna, boris);
  anna.pair.toggleMute();
  unplug(opened[0]!);
  // Read anew at each look, since `replaceTrack` changes the track while the sender stays. The
  // first sender carries the voice.
  const voice = () => anna.pair.devices.connections()[0]?.getSenders()[0]?.track;
  // The old track has ended, so a live one is the replacement; `enabled: false` shows that the
  // mute was carried over to it.
  await vi.waitFor(() => expect(voice()).toMatchObject({ readyState: "live", enabled: false }));
  expect(anna.pairMedia?.micMissing).toBe(false);
  // `opened` now holds Anna's, Boris's and the replacement. Unplugging the replacement shows that
  // it is watched as well, and the fourth, `opened[3]`, takes over.
  unplug(opened.at(-1)!);
  await vi.waitFor(() => expect(voice()).toBe(opened[3]));
  anna.pair.endCall();
});

test.each([
  ["a computer", false],
  ["a phone", true],
])("the other camera takes over, and none stays on once it is off: on %s", async (_, isPhone) => {
  giveMicrophones();
  const [anna, boris] = meet("anna", "boris") as [Person, Person];
  await talk(anna, boris);
  // Comes after `talk`, because from here on `getUserMedia` gives pictures instead of voices.
  const opened = giveCameras(isPhone);
  const films = () => opened.map(({ readyState }) => readyState);
  const sent = () => anna.pair.devices.connections()[0]?.getSenders()[1]?.track;
  await anna.pair.setVideo(true);
  await anna.pair.flipCamera();
  // Both ways end alike. A computer opens the second camera and then stops the first; on a phone
  // the second is refused with "NotReadableError", the first is stopped, and the second try
  // succeeds.
  expect([films(), sent(), anna.pairMedia?.front]).toEqual([["ended", "live"], opened[1], false]);

  const busy = new DOMException("in use", "NotReadableError");
  // Enough refusals to use up both tries of the flip. By then the running camera has been stopped,
  // so `flipCamera` has to open one again before it passes the error on.
  for (let tries = 0; tries < 4; tries++) {
    vi.spyOn(navigator.mediaDevices, "getUserMedia").mockRejectedValueOnce(busy);
  }
  await expect(anna.pair.flipCamera()).rejects.toThrow("in use");
  // A new track is live and sent, and `front` is still false: the failed flip hasn't changed the
  // side, and the camera is opened again on that side.
  expect([films().at(-1), sent(), anna.pairMedia?.front]).toEqual(["live", opened.at(-1), false]);

  const allow = holdDevice();
  const flipping = anna.pair.flipCamera();
  // The flip lists the cameras before it asks for one, so `allow` may not be ready yet.
  await vi.waitFor(() => expect(allow.getMockImplementation()).toBeDefined());
  await anna.pair.setVideo(false);
  allow();
  await flipping;
  // The set has one member when no track is live: switching off stopped the old camera, and the
  // new one was stopped on arrival, since `camera` was no longer the old stream.
  expect([new Set(films()), sent()]).toEqual([new Set(["ended"]), null]);

  await anna.pair.setVideo(true);
  await vi.waitFor(() => expect(boris.pairMedia?.remoteVideo).toBe(true));
  unplug(opened.at(-1)!);
  await vi.waitFor(() => expect(boris.pairMedia?.remoteVideo).toBe(false));
  // Nobody pressed anything here: the "ended" event alone closes the camera and tells both sides.
  expect([sent(), anna.pairMedia?.localOn]).toEqual([null, false]);
  anna.pair.endCall();
});

test("a call of two takes in a third without a gap, and goes on when one leaves", async () => {
  await userEvent.click(document.body); // else the page may make no sound
  const opened = giveMicrophones();
  const [anna, boris, mina] = meet("anna", "boris", "mina") as [Person, Person, Person];
  await talk(anna, boris);
  // Anna's microphone is being opened anew while the third one comes
  const allow = holdDevice();
  saveMicSettings({ noiseSuppression: false });
  // The settings are shared by the whole page, so Boris's microphone is opened anew too. His is
  // the third track, while Anna's question is held.
  await vi.waitFor(() => expect(opened).toHaveLength(3));

  const callId = anna.pair.getCurrentCallId()!;
  // Sent by hand in Anna's name. The line replies with a list of the two who have joined, and both
  // move their call to the group's engine; Mina joins it when she accepts.
  anna.line.hear("anna", "call_add", { call_id: callId, user_ids: ["mina"] });
  mina.group.notifyIncoming({
    callId,
    chatId: "chat",
    fromUserId: "anna",
    fromUsername: "",
    callType: "audio",
  });
  await mina.group.accept();
  const everybody = [anna, boris, mina];
  const linksOf = ({ groupMedia }: Person) =>
    Object.values(groupMedia?.peers ?? {}).map(({ connected, canVideo, rxScreen }) => [
      connected,
      canVideo,
      rxScreen,
    ]);
  const whole = [true, true, true];
  // Three people with two links each, and on each link it is connected, can carry video and takes
  // a screen.
  await vi.waitFor(() => expect(everybody.map(linksOf)).toEqual([1, 2, 3].map(() => [whole, whole])));
  expect(everybody.map(({ group }) => group.getMedia().canScreen)).toEqual([true, true, true]);
  // Anna is heard although her new microphone is still held: the old track runs until the new one
  // is open. A level that isn't there yet counts as zero.
  await vi.waitFor(async () => {
    const { peers, local } = await anna.group.getAudioLevels();
    const isLoud = (level = 0) => level > 0.1;
    expect([peers.boris, peers.mina, local].map(isLoud)).toEqual([true, true, true]);
  });

  allow();
  const voices = () =>
    anna.group.devices.connections().map((connection) => connection.getSenders()[0]?.track?.readyState);
  // Two from the start, Boris's second, Mina's, and now Anna's second make five.
  await vi.waitFor(() => expect(opened).toHaveLength(5));
  // Her reopening began in the call of two, yet both links of the group must get the new track.
  // One left with the old track would show "ended", since that is stopped at the end.
  await vi.waitFor(() => expect(voices()).toEqual(["live", "live"]));

  boris.group.leave();
  await vi.waitFor(() => expect([anna.others, mina.others]).toEqual([["mina"], ["anna"]]));
  anna.group.leave();
  // Mina is the last one left, and her call ends by itself.
  await vi.waitFor(() => expect(mina.group.getState()).toBe("idle"));
  await vi.waitFor(() => expect(opened.filter(({ readyState }) => readyState === "live")).toEqual([]));
  expect(everybody.flatMap(({ errors }) => errors)).toEqual([]);
});
