import { Cleanup, every, listen } from "@/platform/cleanup";
import { messageOf } from "@/platform/errors";
import { isIos } from "@/platform/host";
import { appLog, markBusy, setKeepAwake } from "@/platform/log";
import { createStore } from "@/platform/store";
import { askBeforeClosing } from "@/stores/outgoing";
import {
  type CameraFacing,
  cameraConstraints,
  cameraIdOf,
  listCameras,
  openOtherCamera,
  openUserMedia,
  stopTracks,
} from "./capture";
import { chooseContainer, extensionOf, type RecordingKind } from "./containers";
import { micConstraints } from "./microphone";
import { MIC_PROBE_MS, probeMicrophone } from "./probe";
import { type Reencoder, reencodeCameraStream } from "./reencoder";

export const MAX_VOICE_SECONDS = 90;
const MAX_VIDEO_SECONDS = 60;
const TICK_MS = 250;
/** A voice message is kept in parts of this length: at most one is lost with its page. */
const PART_MS = 5000;
/** A smaller file is an empty container. */
const MIN_BYTES = 1200;
const BIT_RATES: Record<RecordingKind, MediaRecorderOptions> = {
  video: { videoBitsPerSecond: 700_000, audioBitsPerSecond: 64_000 },
  audio: { audioBitsPerSecond: 48_000 },
};
const REASON = "record";

/** A finished voice message or video note. */
export interface Recording {
  file: File;
  seconds: number;
  kind: RecordingKind;
  /** The picture is to be shown as in a mirror: it began with the front camera. */
  mirror: boolean;
}

export interface RecorderState {
  recording: boolean;
  seconds: number;
  /** What the camera sees; null for voice and when idle. */
  stream: MediaStream | null;
  facing: CameraFacing;
  /** There is another camera, and it can take over now. */
  canSwitch: boolean;
}

type Receiver = (recording: Recording | null) => void;

/** One recording, from its start until the browser has handed over the result. */
interface Take {
  kind: RecordingKind;
  recorder: MediaRecorder;
  reencoder: Reencoder | null;
  source: MediaStream;
  /** The camera's stream since the last switch. */
  switched: MediaStream | null;
  firstFacing: CameraFacing;
  isSwitching: boolean;
  isCancelled: boolean;
  /** Takes the result after `stop`; a recording that ends by itself gives it to `onDone`. */
  answer: Receiver | null;
  onDone: Receiver | null;
  cleanup: Cleanup;
}

const IDLE = {
  recording: false,
  seconds: 0,
  stream: null,
  canSwitch: false,
} satisfies Partial<RecorderState>;

function createRecorder(kind: RecordingKind, stream: MediaStream): MediaRecorder {
  const mimeType = chooseContainer(kind);
  const container = mimeType ? { mimeType } : undefined;
  try {
    return new MediaRecorder(stream, { ...BIT_RATES[kind], ...container });
  } catch {
    return new MediaRecorder(stream, container);
  }
}

function recordingOf({ kind, recorder, firstFacing }: Take, chunks: Blob[], seconds: number): Recording {
  const type = recorder.mimeType || `${kind}/webm`;
  const name = `${kind === "video" ? "video" : "voice"}.${extensionOf(kind, type)}`;
  const file = new File(chunks, name, { type });
  return { file, seconds, kind, mirror: kind === "video" && firstFacing === "user" };
}

async function awaitSound(stream: MediaStream): Promise<void> {
  const ms = await probeMicrophone(stream);
  // not shown to users
  const verdict =
    ms < 0
      ? "без проверки"
      : ms >= MIC_PROBE_MS
        ? `звука нет и через ${ms} мс — пишем как есть`
        : `звук через ${ms} мс`;
  const label = stream.getAudioTracks()[0]?.label.slice(0, 40) || "?";
  appLog.info(`rec mic «${label}» ${verdict}`);
}

/** Turns microphone and camera into one file. Belongs to a screen, which releases it when it goes. */
export class Recorder {
  readonly state = createStore<RecorderState>({ ...IDLE, facing: "user" });
  /** A voice message as far as it is recorded, to be kept in case the page ends. */
  readonly soFar = createStore<{ recording: Recording | null }>({ recording: null });
  #take: Take | null = null;
  /** Changes with `release`: a recording that was still starting then must not begin any more. */
  #life = 0;

  #publish(fields: Partial<RecorderState>): void {
    this.state.set((state) => ({ ...state, ...fields }));
  }

  /** Resolves to whether it records. `onDone` gets the result when the recording reaches its greatest length. */
  start = async (
    kind: RecordingKind = "audio",
    facing: CameraFacing = "user",
    onDone: Receiver | null = null,
  ): Promise<boolean> => {
    if (this.#take) return false;
    const life = this.#life;
    const cleanup = new Cleanup();
    // the question for the device can take long: by then the screen may be gone
    const requireOwner = () => {
      if (this.#life !== life || this.#take) throw new Error("released");
    };
    try {
      const audio = micConstraints();
      const source = await openUserMedia(
        kind === "video" ? { audio, video: cameraConstraints(facing) } : { audio },
      );
      cleanup.add(() => stopTracks(source));
      requireOwner();
      if (!isIos()) await awaitSound(source);
      requireOwner();
      let reencoder = kind === "video" ? await reencodeCameraStream(source).catch(() => null) : null;
      cleanup.add(() => reencoder?.stop());
      requireOwner();

      let recorder: MediaRecorder;
      try {
        recorder = createRecorder(kind, reencoder?.stream ?? source);
      } catch (error) {
        if (!reencoder) throw error;
        reencoder.stop();
        reencoder = null;
        recorder = createRecorder(kind, source);
      }
      const take: Take = {
        kind,
        recorder,
        reencoder,
        source,
        switched: null,
        firstFacing: facing,
        isSwitching: false,
        isCancelled: false,
        answer: null,
        onDone,
        cleanup,
      };
      cleanup.add(() => stopTracks(take.switched));
      this.#run(take);
      return true;
    } catch (error) {
      cleanup.run();
      appLog.warn(`recorder: not started — ${messageOf(error)}`);
      return false;
    }
  };

  #run(take: Take): void {
    const { kind, recorder, source, cleanup } = take;
    const startedAt = Date.now();
    const elapsedSeconds = () => Math.round((Date.now() - startedAt) / 1000);
    const chunks: Blob[] = [];
    recorder.ondataavailable = ({ data }) => {
      if (data.size > 0) chunks.push(data);
      const isGoingOn = this.#take === take && recorder.state === "recording";
      if (isGoingOn) this.soFar.set({ recording: recordingOf(take, chunks, elapsedSeconds()) });
    };
    recorder.onstop = () => this.#finish(take, chunks, Math.max(1, elapsedSeconds()));
    recorder.start();

    this.#take = take;
    markBusy(REASON, true);
    setKeepAwake(REASON, true);
    askBeforeClosing(REASON, true);
    // only this container can be played when it is cut off anywhere
    if (recorder.mimeType.startsWith("audio/webm")) {
      const tell = () => recorder.state === "recording" && recorder.requestData();
      cleanup.add(every(PART_MS, tell));
      // the page may end: most often there is still time to store the rest
      cleanup.add(listen(window, "beforeunload", tell));
      cleanup.add(listen(document, "visibilitychange", tell));
    }
    cleanup.add(() => {
      this.soFar.set({ recording: null });
      markBusy(REASON, false);
      setKeepAwake(REASON, false);
      askBeforeClosing(REASON, false);
    });
    this.#publish({
      recording: true,
      seconds: 0,
      stream: kind === "video" ? source : null,
      facing: take.firstFacing,
      canSwitch: false,
    });
    if (take.reencoder) {
      const offerSwitch = (cameras: MediaDeviceInfo[]) => {
        if (this.#take === take) this.#publish({ canSwitch: cameras.length > 1 });
      };
      listCameras().then(offerSwitch, () => {});
    }
    const limit = kind === "video" ? MAX_VIDEO_SECONDS : MAX_VOICE_SECONDS;
    cleanup.add(
      every(TICK_MS, () => {
        const seconds = elapsedSeconds();
        if (seconds !== this.state.get().seconds) this.#publish({ seconds });
        if (seconds >= limit && recorder.state !== "inactive") recorder.stop();
      }),
    );
  }

  #finish(take: Take, chunks: Blob[], seconds: number): void {
    const receive = take.answer ?? take.onDone;
    this.#letGo(take);
    const recording = recordingOf(take, chunks, seconds);
    receive?.(take.isCancelled || recording.file.size < MIN_BYTES ? null : recording);
  }

  #letGo(take: Take): void {
    take.cleanup.run();
    if (this.#take !== take) return;
    this.#take = null;
    this.#publish(IDLE);
  }

  /** Ends the recording and gives it; null when there is none, or too little of it. */
  stop = (cancel = false): Promise<Recording | null> => {
    const take = this.#take;
    if (!take) return Promise.resolve(null);
    take.isCancelled = cancel;
    return new Promise((resolve) => {
      const others = take.answer;
      take.answer = (recording) => {
        others?.(recording);
        resolve(recording);
      };
      try {
        // at its greatest length it has stopped by itself, and the result is on its way
        if (take.recorder.state !== "inactive") take.recorder.stop();
      } catch {
        this.#letGo(take);
        resolve(null);
      }
    });
  };

  /** Goes on with the other camera. Gives the one that films now, or null when nothing has changed. */
  switchCamera = async (): Promise<CameraFacing | null> => {
    const take = this.#take;
    if (!take?.reencoder || take.isSwitching) return null;
    take.isSwitching = true;
    const { facing } = this.state.get();
    const target = facing === "user" ? "environment" : "user";
    const current = cameraIdOf(take.switched ?? take.source);
    // phones open only one camera at a time; the microphone goes on
    stopTracks(take.source, "video");
    stopTracks(take.switched);
    try {
      return this.#film(take, await openOtherCamera(target, current), target) ? target : null;
    } catch {
      if (this.#take !== take) return null;
      const back = await openUserMedia({ video: cameraConstraints(facing) }).catch(() => null);
      if (back) this.#film(take, back, facing);
      return null;
    } finally {
      take.isSwitching = false;
    }
  };

  /** Records from this camera. False when the recording has ended meanwhile, and the camera is switched off. */
  #film(take: Take, stream: MediaStream, facing: CameraFacing): boolean {
    if (this.#take !== take) {
      stopTracks(stream);
      return false;
    }
    take.switched = stream;
    // players mirror the whole file or nothing of it, by the first camera: another one is drawn the other way round
    take.reencoder?.setSource(stream, facing !== take.firstFacing);
    this.#publish({ facing, stream });
    return true;
  }

  /** For a screen that closes: drops the recording, unless `stop` was called and waits for its result. */
  release = (): void => {
    this.#life++;
    const take = this.#take;
    if (!take || take.answer) return;
    take.onDone = null;
    this.#letGo(take);
  };
}
