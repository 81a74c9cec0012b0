import { on, raise } from "@/platform/events";
// a file of its own: the page's policy lets no worklet come from an address made of text
import processorUrl from "./processor?worker&url";

interface AutotuneGraph {
  context: AudioContext;
  node: AudioWorkletNode;
  source: MediaStreamAudioSourceNode;
  /** The microphone's own track, and what is made of it. */
  input: MediaStreamTrack;
  output: MediaStreamTrack;
}

/** One is enough: there is only one call at a time. */
let graph: AutotuneGraph | null = null;

export const isAutotuneOn = (): boolean => graph !== null;
export const onAutotuneChange = (callback: (isOn: boolean) => void): (() => void) =>
  on("velk:autotune", () => callback(isAutotuneOn()));

export const autotuneSupported = (): boolean =>
  typeof AudioContext !== "undefined" &&
  typeof AudioWorkletNode !== "undefined" &&
  typeof MediaStreamAudioDestinationNode !== "undefined";

/** What others should hear of this track: the sung voice while there is one. */
export const autotuneOutput = (track: MediaStreamTrack): MediaStreamTrack =>
  graph?.input === track ? graph.output : track;

const close = (context: AudioContext): void => void context.close().catch(() => {});

async function build(input: MediaStreamTrack): Promise<AutotuneGraph> {
  const context = new AudioContext({ latencyHint: "interactive" });
  try {
    await context.audioWorklet.addModule(processorUrl);
    const node = new AudioWorkletNode(context, "velk-autotune", {
      numberOfInputs: 1,
      numberOfOutputs: 1,
      outputChannelCount: [1],
    });
    const source = context.createMediaStreamSource(new MediaStream([input]));
    const destination = context.createMediaStreamDestination();
    source.connect(node).connect(destination);
    await context.resume();
    return { context, node, source, input, output: destination.stream.getAudioTracks()[0]! };
  } catch (error) {
    close(context);
    throw error;
  }
}

const swap = (
  connections: readonly RTCPeerConnection[],
  from: MediaStreamTrack,
  to: MediaStreamTrack,
): Promise<unknown> =>
  Promise.all(
    connections.map((connection) =>
      connection
        .getSenders()
        .find(({ track }) => track === from)
        ?.replaceTrack(to),
    ),
  );

function tell(): void {
  raise("velk:autotune");
  raise("velk:mic-track");
}

async function start(
  stream: MediaStream | null,
  connections: () => readonly RTCPeerConnection[],
  signal: AbortSignal,
): Promise<void> {
  const [input] = stream?.getAudioTracks() ?? [];
  if (!input) throw new Error("no_mic");
  const built = await build(input);
  if (signal.aborted || graph) {
    close(built.context);
    return;
  }
  graph = built;
  try {
    // asked for only now: people may have joined while the effect was built
    await swap(connections(), input, built.output);
  } catch (error) {
    if (graph === built) graph = null;
    await swap(connections(), built.output, input).catch(() => {});
    close(built.context);
    throw error;
  }
  if (graph === built) tell();
}

async function stop(connections: readonly RTCPeerConnection[]): Promise<void> {
  if (!graph) return;
  const { context, input, output } = graph;
  graph = null;
  await swap(connections, output, input).catch(() => {});
  output.stop();
  close(context);
  tell();
}

/** Begins or ends the effect for everybody in the call; `signal` says when the call is over. */
export const setAutotune = (
  isWanted: boolean,
  stream: MediaStream | null,
  connections: () => readonly RTCPeerConnection[],
  signal: AbortSignal,
): Promise<void> => {
  if (isWanted === isAutotuneOn()) return Promise.resolve();
  return isWanted ? start(stream, connections, signal) : stop(connections());
};

/** No call is up any more: nothing listens. */
export const stopAutotune = (): void => void stop([]);

/** The microphone was opened anew: the effect goes on with it. Gives whether it did. */
export function feedAutotune(old: MediaStreamTrack, next: MediaStreamTrack): boolean {
  if (graph?.input !== old) return false;
  graph.source.disconnect();
  graph.source = graph.context.createMediaStreamSource(new MediaStream([next]));
  graph.source.connect(graph.node);
  graph.input = next;
  return true;
}
