import { micConstraints, micSettingsKey } from "@/stores/recorder";
import { autotuneOutput, setAutotune } from "../autotune";
import { type CallDevices, CallIsOver, type LinkEvents } from "../link/CallLink";
import { MediaLink } from "../link/MediaLink";
import type { IceServer } from "../quality";
import { type CameraOpenResult, openCameraStream } from "./camera";
import { openMicrophone } from "./microphone";
import { restartMicTrack } from "./restart-mic";
import { openScreenCapture } from "./screen";

const stop = (stream: MediaStream | null): void => {
  for (const track of stream?.getTracks() ?? []) track.stop();
};

/**
 * What one's own side gives to one call: voice, camera, screen. Opening a device can take minutes, since somebody is
 * asked; whatever comes after the call has ended is stopped at once, and nothing can outlive `end`.
 */
export class OwnMedia implements CallDevices<MediaLink> {
  onChange = () => {};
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

  readonly #links = new Set<MediaLink>();
  readonly #life = new AbortController();
  #deviceIdx = 0;
  #isFlipping = false;
  #openedWith = "";
  /** Changes of the microphone run one after another; never fails. */
  #turn: Promise<void> = Promise.resolve();

  constructor(readonly iceServers: IceServer[]) {}

  get isOver(): boolean {
    return this.#life.signal.aborted;
  }

  get isCameraOn(): boolean {
    return this.camera !== null;
  }

  /** Waits for a device; when the call has ended meanwhile, stops the device and fails. */
  async #hold<Result>(opening: Promise<Result>, streamOf: (result: Result) => MediaStream): Promise<Result> {
    const result = await opening;
    if (!this.isOver) return result;
    stop(streamOf(result));
    throw new CallIsOver();
  }

  /**
   * Unplugged, forbidden, or ended in the browser's own bar: not when the client itself stops the track. Browsers keep
   * tracks for long after the call, and with them whatever still listens.
   */
  #onLost(track: MediaStreamTrack | undefined, act: () => void): void {
    track?.addEventListener("ended", act, { signal: this.#life.signal });
  }

  end(): void {
    this.#life.abort();
    for (const stream of [this.voice, this.camera, this.screen]) stop(stream);
    this.voice = null;
    this.camera = null;
    this.screen = null;
  }

  setBroadcasting(isOn: boolean): void {
    if (isOn === this.isBroadcasting) return;
    this.isBroadcasting = isOn;
    this.onChange();
  }

  // --- links

  link(peerId: string, events: LinkEvents): MediaLink {
    const link: MediaLink = new MediaLink(this, peerId, events, () => this.#links.delete(link));
    this.#links.add(link);
    return link;
  }

  connections = (): RTCPeerConnection[] => [...this.#links].map(({ pc }) => pc);

  /** Fails only when it fails for everybody: the link of somebody who is leaving may fail alone. */
  async #showAll(show: (link: MediaLink) => Promise<void>): Promise<void> {
    const shown = await Promise.allSettled([...this.#links].map(show));
    const [failure] = shown.filter(({ status }) => status === "rejected") as PromiseRejectedResult[];
    if (failure && shown.every(({ status }) => status === "rejected")) throw failure.reason;
  }

  // --- voice

  async openVoice(): Promise<void> {
    if (this.voice) return;
    this.#openedWith = micSettingsKey();
    const opened = await this.#hold(openMicrophone(micConstraints()), ({ stream }) => stream);
    this.voice = opened.stream;
    this.micMissing = opened.missing;
    this.micMissingReason = opened.reason;
    this.#watch(opened.stream);
  }

  /** When the microphone is unplugged, another one takes its place. */
  #watch(voice: MediaStream): void {
    const [track] = voice.getAudioTracks();
    this.#onLost(track, () => {
      void this.#inTurn(async () => {
        // changed settings may have replaced it already
        if (voice.getAudioTracks()[0] === track) await this.#reopenVoice(voice);
      }).catch(() => {});
    });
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

  /** Opens the microphone anew when its saved settings have changed. */
  applyMicSettings(): Promise<void> {
    const { voice } = this;
    const key = micSettingsKey();
    if (!voice || this.micMissing || key === this.#openedWith) return this.#turn;
    this.#openedWith = key;
    return this.#inTurn(() => this.#reopenVoice(voice));
  }

  async #reopenVoice(voice: MediaStream): Promise<void> {
    try {
      await restartMicTrack(voice, this.connections, this.#life.signal);
      this.#watch(voice);
    } catch (error) {
      if (this.isOver) return;
      this.micMissing = true;
      this.micMissingReason = error instanceof Error ? error.name : "Error";
      this.onChange();
      throw error;
    }
  }

  setAutotune = (isOn: boolean): Promise<void> =>
    this.#inTurn(() => setAutotune(isOn, this.voice, this.connections, this.#life.signal));

  #inTurn(act: () => Promise<void>): Promise<void> {
    const done = this.#turn.then(act);
    this.#turn = done.catch(() => {});
    return done;
  }

  // --- camera

  #openCamera(front: boolean, deviceIdx: number) {
    return this.#hold(openCameraStream({ front, deviceIdx }), ({ stream }) => stream);
  }

  cameraTrack = (): MediaStreamTrack | null => this.camera?.getVideoTracks()[0] ?? null;

  #showCamera = (track: MediaStreamTrack | null): Promise<void> =>
    this.#showAll((link) => link.showCamera(track));

  async setVideo(isOn: boolean): Promise<void> {
    if (!isOn) this.closeCamera();
    else if (!this.camera) {
      const opened = await this.#openCamera(this.front, this.#deviceIdx);
      stop(this.camera); // opened twice at once
      this.#take(opened);
      await this.#showCamera(this.cameraTrack()).catch((error) => {
        this.closeCamera();
        throw error;
      });
    }
    this.onChange();
  }

  #take({ stream, front, canFlip }: CameraOpenResult): void {
    this.camera = stream;
    this.front = front;
    this.canFlip = canFlip;
    this.#onLost(stream.getVideoTracks()[0], () => {
      if (this.camera !== stream || this.#isFlipping) return;
      this.closeCamera();
      this.onChange();
    });
  }

  closeCamera(): void {
    stop(this.camera);
    this.camera = null;
    void this.#showCamera(null);
  }

  /** The old camera runs until the next one is shown, where the device can open both. */
  async flipCamera(): Promise<void> {
    const old = this.camera;
    if (!old || this.#isFlipping) return;
    this.#isFlipping = true;
    try {
      const opened = await this.#openOtherCamera(old);
      if (this.camera === old) await this.#replaceCamera(old, opened);
      else stop(opened.stream); // switched off meanwhile
    } catch (error) {
      if (this.camera === old && old.getVideoTracks()[0]?.readyState === "ended") {
        this.closeCamera();
        await this.setVideo(true).catch(this.onChange);
      }
      throw error;
    } finally {
      this.#isFlipping = false;
    }
  }

  async #openOtherCamera(old: MediaStream): Promise<CameraOpenResult> {
    const open = () => this.#openCamera(!this.front, this.#deviceIdx + 1);
    try {
      return await open();
    } catch (error) {
      if ((error as Error).name !== "NotReadableError") throw error;
      // most phones open only one camera at a time
      stop(old);
      return open();
    }
  }

  async #replaceCamera(old: MediaStream, opened: CameraOpenResult): Promise<void> {
    try {
      await this.#showCamera(opened.stream.getVideoTracks()[0] ?? null);
    } catch (error) {
      stop(opened.stream);
      throw error;
    }
    if (this.camera === old) {
      this.#deviceIdx += 1;
      this.#take(opened);
      stop(old);
      return;
    }
    // switched off meanwhile
    stop(opened.stream);
    void this.#showCamera(this.cameraTrack());
  }

  // --- screen

  #showScreen = (): Promise<void> => this.#showAll((link) => link.showScreen(this.screen));

  async setScreen(isOn: boolean): Promise<void> {
    if (isOn === (this.screen !== null)) return;
    if (isOn) {
      const stream = await this.#hold(openScreenCapture(), (opened) => opened);
      stop(this.screen);
      this.screen = stream;
      this.#onLost(stream.getVideoTracks()[0], () => {
        if (this.screen === stream) void this.setScreen(false);
      });
      await this.#showScreen().catch((error) => {
        this.#closeScreen();
        throw error;
      });
    } else this.#closeScreen();
    this.onChange();
  }

  #closeScreen(): void {
    stop(this.screen);
    this.screen = null;
    void this.#showScreen();
  }
}
