import { micConstraints, micSettingsKey } from "@/stores/recorder";
import { autotuneOutput, setAutotune } from "../autotune";
import { type CallDevices, CallIsOver } from "../link/CallLink";
import { openCameraStream } from "./camera";
import { openMicrophone } from "./microphone";
import { restartMicTrack } from "./restart-mic";
import { openScreenCapture } from "./screen";

const stop = (stream: MediaStream | null): void => {
  for (const track of stream?.getTracks() ?? []) track.stop();
};

/** Who uses the devices now: it changes hands when a call of two becomes a group's. */
export interface MediaUser {
  connections(): RTCPeerConnection[];
  /** Something here is other than before. */
  changed(): void;
}

/**
 * What one's own side gives to one call: voice, camera, screen. Opening a device can take minutes, since somebody is
 * asked; whatever comes after the call has ended is stopped at once, and nothing can outlive `end`.
 */
export class OwnMedia implements CallDevices {
  readonly receives = { screen: true, screenAudio: true };
  voice: MediaStream | null = null;
  micMissing = false;
  micMissingReason: string | undefined;
  camera: MediaStream | null = null;
  front = true;
  canFlip = false;
  screen: MediaStream | null = null;
  /** The call is passed on to broadcast software. */
  isBroadcasting = false;

  readonly #life = new AbortController();
  #deviceIdx = 0;
  #openedWith = "";
  /** One reopening after another. */
  #chain: Promise<void> = Promise.resolve();

  constructor(public user: MediaUser) {}

  get isOver(): boolean {
    return this.#life.signal.aborted;
  }

  get isCameraOn(): boolean {
    return this.camera !== null;
  }

  /** Gives back what a device gave, unless the call has ended meanwhile. */
  async #hold<Result>(opening: Promise<Result>, streamOf: (result: Result) => MediaStream): Promise<Result> {
    const result = await opening;
    if (!this.isOver) return result;
    stop(streamOf(result));
    throw new CallIsOver();
  }

  end(): void {
    this.#life.abort();
    for (const stream of [this.voice, this.camera, this.screen]) stop(stream);
    this.voice = null;
    this.camera = null;
    this.screen = null;
  }

  // --- voice

  async openVoice(): Promise<void> {
    if (this.voice) return;
    this.#openedWith = micSettingsKey();
    const opened = await this.#hold(openMicrophone(micConstraints()), ({ stream }) => stream);
    this.voice = opened.stream;
    this.micMissing = opened.missing;
    this.micMissingReason = opened.reason;
    this.user.changed();
  }

  /** The voice as the others hear it. */
  addVoiceTo(connection: RTCPeerConnection): void {
    for (const track of this.voice?.getAudioTracks() ?? []) {
      connection.addTrack(autotuneOutput(track), this.voice!);
    }
  }

  isMuted(): boolean {
    if (this.micMissing) return true;
    const [track] = this.voice?.getAudioTracks() ?? [];
    return track ? !track.enabled : false;
  }

  /** Gives whether the microphone is off now. */
  toggleMute(): boolean {
    const isMuted = this.isMuted();
    if (this.micMissing) return true;
    const tracks = this.voice?.getAudioTracks() ?? [];
    for (const track of tracks) track.enabled = isMuted;
    return tracks.length > 0 && !isMuted;
  }

  /** Other settings need the microphone anew. */
  applyMicSettings(): Promise<void> {
    const { voice } = this;
    const key = micSettingsKey();
    if (!voice || this.micMissing || key === this.#openedWith) return this.#chain;
    this.#openedWith = key;
    this.#chain = this.#chain
      .catch(() => {})
      .then(() => restartMicTrack(voice, this.user.connections(), this.#life.signal))
      .catch((error) => {
        if (this.isOver) return;
        this.micMissing = true;
        this.micMissingReason = error instanceof Error ? error.name : "Error";
        this.user.changed();
        throw error;
      });
    return this.#chain;
  }

  async setAutotune(isOn: boolean): Promise<void> {
    await this.#chain.catch(() => {});
    await setAutotune(isOn, this.voice, this.user.connections(), this.#life.signal);
  }

  // --- camera

  #openCamera(front: boolean, deviceIdx: number) {
    return this.#hold(openCameraStream({ front, deviceIdx }), ({ stream }) => stream);
  }

  cameraTrack = (): MediaStreamTrack | null => this.camera?.getVideoTracks()[0] ?? null;

  async openCamera(): Promise<void> {
    if (this.camera) return;
    const { stream, front, canFlip } = await this.#openCamera(this.front, this.#deviceIdx);
    stop(this.camera); // opened twice at once
    this.camera = stream;
    this.front = front;
    this.canFlip = canFlip;
  }

  closeCamera(): void {
    stop(this.camera);
    this.camera = null;
  }

  /** Changes to the next camera; `show` puts its picture in place of the old one, which runs until then. */
  async flipCamera(show: (track: MediaStreamTrack | null) => Promise<unknown>): Promise<void> {
    const old = this.camera;
    if (!old) return;
    const opened = await this.#openCamera(!this.front, this.#deviceIdx + 1);
    try {
      await show(opened.stream.getVideoTracks()[0] ?? null);
    } catch (error) {
      stop(opened.stream);
      throw error;
    }
    // switched off meanwhile
    if (this.camera !== old) {
      stop(opened.stream);
      return;
    }
    this.#deviceIdx += 1;
    this.front = opened.front;
    this.canFlip = opened.canFlip;
    this.camera = opened.stream;
    stop(old);
  }

  // --- screen

  /** `onEnded` comes when the user stops it by the system's own control. */
  async openScreen(onEnded: () => void): Promise<void> {
    if (this.screen) return;
    const stream = await this.#hold(openScreenCapture(), (opened) => opened);
    stop(this.screen);
    this.screen = stream;
    stream.getVideoTracks()[0]?.addEventListener("ended", () => {
      if (this.screen === stream) onEnded();
    });
  }

  closeScreen(): void {
    stop(this.screen);
    this.screen = null;
  }
}
