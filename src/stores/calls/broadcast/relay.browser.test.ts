import { afterEach, expect, it, vi } from "vitest";
import { Receiver } from "@/obs/Receiver";
import { ObsRelay } from "./ObsRelay";
import type { ObsSource } from "./sending";
import type { ObsSignal } from "./signals";

/**
 * Filled by the helpers while a test runs and emptied after it, so connections and audio contexts
 * don't live on into the next test.
 */
const undos: Array<() => void> = [];
afterEach(() => {
  for (const undo of undos.splice(0)) undo();
  vi.useRealTimers();
});

function makeVoice(): MediaStreamTrack {
  const context = new AudioContext();
  undos.push(() => void context.close());
  const sound = context.createOscillator();
  const output = context.createMediaStreamDestination();
  sound.connect(output);
  sound.start();
  return output.stream.getAudioTracks()[0]!;
}

function makeFilm(): MediaStreamTrack {
  const canvas = document.createElement("canvas");
  // The context has to exist before the capture: some browsers refuse to capture a canvas that has
  // none.
  canvas.getContext("2d")!.fillRect(0, 0, 9, 9);
  return canvas.captureStream(5).getVideoTracks()[0]!;
}

const person = (id: string, gives: Partial<ObsSource> = {}): ObsSource => ({
  id,
  name: id,
  track: makeVoice(),
  ...gives,
});

/** A client that broadcasts a call of these people, and what it says. */
function makeRelay(call: ObsSource[], tell: (signal: ObsSignal) => void = () => {}) {
  const said: ObsSignal[] = [];
  const relay = new ObsRelay({
    sources: () => call,
    iceServers: () => [],
    onPages: () => {},
    send(signal) {
      // Candidates are left out since their number and timing depend on the machine.
      if (signal.kind !== "ice") said.push(signal);
      tell(signal);
    },
  });
  undos.push(() => relay.stop());
  // Reading the kinds also empties the list, so each call gives just what was said since the last
  // one; `said` is that same array.
  return { relay, kinds: () => said.splice(0).map(({ kind }) => kind), said };
}

/** The same with a page, and the server between them. */
function connect(call: ObsSource[], wishes: Partial<ObsSignal>) {
  const streams = new Map<string, MediaStream>();
  // The JSON round trip drops undefined fields and shares no objects, as a real socket would; the
  // delay keeps either side from being called in the middle of its own send.
  const pass = (signal: ObsSignal, hear: (signal: ObsSignal) => void) =>
    void setTimeout(() => hear(JSON.parse(JSON.stringify(signal))), 5);
  // `page` is declared further down, which works because this runs from a timer after the relay
  // has spoken.
  const client = makeRelay(call, (signal) => pass(signal, (heard) => page.onSignal(heard)));
  const page = new Receiver("page", wishes, {
    send: (signal) => pass(signal, (heard) => client.relay.handle(heard)),
    attach: (stream) => streams.set(stream.id, stream),
    dropped: () => streams.clear(),
    changed: () => {},
  });
  undos.push(() => page.forget());
  const whenSettled = () =>
    vi.waitFor(() => {
      expect(page.state).toBe("connected");
      expect(page.roster.map(({ id }) => id)).toEqual(call.map(({ id }) => id));
    });
  return { ...client, page, streams, whenSettled };
}

it("a page follows the call, also one that said hello twice", async () => {
  const film = makeFilm();
  const call = [person("boris", { video: film, videoOn: true }), person("anna", { self: true })];
  const { relay, page, streams, kinds, whenSettled } = connect(call, { video: "cam", audio: true });
  relay.start();
  page.hello(); // it signs in just as the relay starts
  await whenSettled();
  // The roster names streams by id, and these must be the ids under which the tracks really
  // arrive.
  const ids = page.roster.map(({ stream }) => stream);
  await vi.waitFor(() => expect([...streams.keys()].sort()).toEqual([...ids].sort()));
  expect(
    streams
      .get(ids[0]!)
      ?.getTracks()
      .map(({ kind }) => kind)
      .sort(),
  ).toEqual(["audio", "video"]);

  kinds();
  Object.assign(call[0]!, { video: null, videoOn: false });
  relay.sync();
  relay.sync();
  Object.assign(call[0]!, { video: film, videoOn: true });
  relay.sync();
  // Three syncs, two messages: camera off changes the roster, the repeat changes nothing, camera
  // on changes it again. No offer is needed, as the "boris#cam" sender stays and merely swaps its
  // track.
  expect(kinds()).toEqual(["roster", "roster"]);

  call.push(person("lena"));
  relay.sync();
  await whenSettled();
  call.shift();
  relay.sync();
  await whenSettled();
  // A voice has no "#" in its key, so Lena's arrival adds a sender and Boris's departure removes
  // one, each with an offer of its own.
  expect(kinds()).toEqual(["offer", "offer"]);
  // Anna has moved from second to first place but keeps her stream, so the page doesn't take her
  // for somebody new.
  expect(page.roster[0]?.stream).toBe(ids[1]);

  relay.stop();
  await vi.waitFor(() => expect([page.hasOwner, streams.size]).toEqual([false, 0]));
});

it("whoever came with an offer that failed gets into the next one", async () => {
  const call = [person("anna")];
  const { relay, said, kinds } = makeRelay(call);
  relay.start();
  relay.handle({ kind: "hello", page: "p" });
  await vi.waitFor(() => expect(said).toHaveLength(2));
  const [ping, offer] = said;
  // Connections are numbered from 1, so a name ending in ".0" fits none and the relay drops this
  // answer.
  relay.handle({ kind: "answer", page: "p", to: `${ping?.from}.0`, sdp: "for an earlier connection" });
  relay.handle({ kind: "answer", page: "p", to: offer?.from, sdp: "nonsense" });
  await new Promise((resolve) => setTimeout(resolve, 50));
  // The failed answer alone brings no second offer; the wait above gives one time to show up.
  expect(kinds()).toEqual(["ping", "offer"]);
  // Nothing in the call has changed: the remembered failure alone makes this sync send an offer.
  relay.sync();
  await vi.waitFor(() => expect(kinds()).toEqual(["offer"]));
});

it("a page asks anew after an offer that it couldn't answer", async () => {
  // Just these two are faked, so the browser's connection work goes on in real time, while waitFor
  // moves the faked clock on by its interval with each check.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const said: string[] = [];
  const page = new Receiver(
    "p",
    {},
    {
      send: ({ kind }) => said.push(kind),
      attach: () => {},
      dropped: () => {},
      changed: () => {},
    },
  );
  undos.push(() => page.forget());
  page.onSignal({ kind: "offer", page: "p", from: "r.1", sdp: "nonsense" });
  await vi.waitFor(() => expect(said).toEqual(["hello"]), { interval: 1000, timeout: 10_000 });
});
