/*
 * Carries a call of two over the browser's own WebRTC connection by filling in the steps that
 * PairEngine leaves open. Signals and call state stay with the engine; the code here passes link
 * events to the page, hands losses to the link watch and builds what the screen shows. That
 * snapshot is read anew on each request from the own devices, the link and the peer's last flags,
 * which the engine replaces or empties when a call ends.
 */
import { appLog } from "@/platform/log";
import { getMicSettings, onMicSettings, saveMicSettings } from "@/stores/recorder";
import { screenShareSupported } from "../capture";
import { OwnMedia } from "../capture/OwnMedia";
import type { MediaLink } from "../link/MediaLink";
import { type CallQuality, CallQualityMeter } from "../quality";
import { PairEngine, type PairOptions, type RunningCall } from "./PairEngine";

export interface CallServiceOptions extends PairOptions<CallMedia> {
  onRemoteStream: (stream: MediaStream) => void;
}

/** What the call's screen shows of a call of two. */
export interface CallMedia {
  native?: false;
  localVideo: MediaStream | null;
  remoteVideo: boolean;
  peerCanVideo: boolean;
  peerKnown: boolean;
  canFlip: boolean;
  front: boolean;
  noiseSuppression: boolean;
  localOn: boolean;
  canNoise: true;
  peerObs: boolean;
  screenOn: boolean;
  canScreen: boolean;
  /** The peer can't receive one. */
  screenUnavailable: boolean;
  remoteScreen: MediaStream | null;
  remoteScreenAudio: MediaStream | null;
  screenAudioOn: boolean;
  micMissing: boolean;
  micMissingReason?: string;
  peerNoMic: boolean;
}

export type DetachedCall = RunningCall<OwnMedia, MediaLink>;

/** Calls of two that the page itself carries. */
export class CallService extends PairEngine<OwnMedia, MediaLink, CallMedia> {
  readonly #quality = new CallQualityMeter();
  readonly #stopFollowing: () => void;

  constructor(protected override readonly options: CallServiceOptions) {
    super(options);
    // The subscription lasts as long as the service, not one call, so the devices are looked up at
    // each change. The screen is refreshed without waiting for the microphone.
    this.#stopFollowing = onMicSettings(() => {
      void this.devices.applyMicSettings().catch(() => {});
      this.emitMedia();
    });
  }

  /**
   * Unsubscribes first: the engine's dispose puts new devices in place, and a later change of
   * settings would still reach them.
   */
  override dispose(): void {
    this.#stopFollowing();
    super.dispose();
  }

  getLocalStream = (): MediaStream | null => this.devices.voice;
  getScreenStream = (): MediaStream | null => this.devices.screen;

  getMedia(): CallMedia {
    const { devices, link, peer } = this;
    // The peer's last flags decide: a screen stream that the link still holds is hidden once they
    // say `screen: false`.
    const isShowing = peer.screen === true;
    const isSupported = screenShareSupported();
    return {
      localVideo: devices.camera,
      remoteVideo: peer.video === true,
      peerCanVideo: link?.canPeerVideo ?? false,
      peerKnown: link?.isPeerKnown ?? false,
      canFlip: devices.canFlip,
      front: devices.front,
      noiseSuppression: getMicSettings().noiseSuppression,
      localOn: devices.isCameraOn,
      canNoise: true,
      peerObs: peer.obs === true,
      screenOn: devices.screen !== null,
      canScreen: isSupported && Boolean(link?.screen),
      screenUnavailable: isSupported && Boolean(link?.isPeerKnown) && !link?.screen,
      remoteScreen: (isShowing && link?.remoteScreen) || null,
      remoteScreenAudio: (isShowing && link?.remoteScreenAudio) || null,
      screenAudioOn: Boolean(devices.screen?.getAudioTracks().length && link?.screenAudio),
      micMissing: devices.micMissing,
      micMissingReason: devices.micMissingReason,
      peerNoMic: peer.nomic === true,
    };
  }

  /** Ends the shared screens of both sides: the group engine shows a screen only when it is started anew. */
  override detach(): DetachedCall | null {
    const running = super.detach();
    if (!running) return null;
    // The engine has new devices by now, so the own screen has to be stopped through the ones
    // handed over.
    void running.devices.setScreen(false);
    return { ...running, peer: { ...running.peer, screen: false } };
  }

  // --- own media

  async setScreen(isOn: boolean): Promise<void> {
    if (this.link?.screen) await this.devices.setScreen(isOn);
  }

  async setNoiseSuppression(noiseSuppression: boolean): Promise<void> {
    // Saved before it is applied, since `applyMicSettings` is given no value.
    saveMicSettings({ noiseSuppression });
    await this.devices.applyMicSettings();
    this.emitMedia();
  }

  setBroadcasting = (isOn: boolean): void => this.devices.setBroadcasting(isOn);
  setAutotune = (isOn: boolean): Promise<void> => this.devices.setAutotune(isOn);

  sampleQuality = async (): Promise<CallQuality | null> =>
    this.getState() === "active" && this.link ? this.#quality.sample([this.link.pc]) : null;

  // --- how the page carries a call

  protected newDevices(): OwnMedia {
    return new OwnMedia(this.options.iceServers);
  }

  /**
   * Sent to the peer as `webrtc_media`, where `getMedia` reads the same keys: `nomic: true` here
   * becomes `peerNoMic: true` there.
   */
  protected ownFlags() {
    const { isCameraOn, isBroadcasting, screen, micMissing } = this.devices;
    return { video: isCameraOn, obs: isBroadcasting, screen: screen !== null, nomic: micMissing };
  }

  protected override hearLink(what: "streams" | "screens" | "channels"): void {
    const stream = this.link?.remoteStream;
    if (what === "streams" && stream) this.options.onRemoteStream(stream);
    if (what === "screens") this.emitMedia();
  }

  /**
   * A closed connection can't come back, so the call ends at once. Otherwise the watch gives it 15
   * seconds from the first report, and the caller's side tries a restart: immediately after
   * `failed`, after 3 seconds when `disconnected`.
   */
  protected lose(state: "disconnected" | "failed" | "closed"): void {
    if (state !== "closed") {
      this.watch.down(state);
      return;
    }
    appLog.error("❌ [CallService] Соединение закрыто");
    this.finish("failed");
  }

  protected override async restart(): Promise<void> {
    // The watch doesn't wait for this promise, so a failed try is caught here and doesn't end the
    // call by itself.
    await this.link?.restart().catch((error) => {
      appLog.error(`❌ [CallService] ICE-рестарт не удался: ${error}`);
    });
  }
}
