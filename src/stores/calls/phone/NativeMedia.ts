import { Cleanup } from "@/platform/cleanup";
import { type CallDevices, CallIsOver, type LinkEvents, type ScreenTakes } from "../link/CallLink";
import type { IceServer } from "../quality";
import { nativeCallBridge } from "./bridge";
import { NativeLink } from "./NativeLink";

/** The plugin says why in its message; the rest of the client asks for the names that browsers use. */
function cameraError(error: unknown): Error {
  const message = error instanceof Error ? error.message : String((error as { message?: string })?.message);
  const name = message.includes("denied")
    ? "NotAllowedError"
    : message.includes("no_camera")
      ? "NotFoundError"
      : "Error";
  return Object.assign(new Error(message), { name });
}

const ignore = () => {};

/** The phone's plugin in the hands of one call, from its first question for the microphone to its end. */
export class NativeMedia implements CallDevices<NativeLink> {
  onChange = () => {};
  receives: ScreenTakes = { screen: false, screenAudio: false };
  isOver = false;
  isCameraOn = false;
  front = true;
  canFlip = false;
  #isMuted = false;
  #isHeld = false;
  readonly #links = new Map<string, NativeLink>();
  readonly #volumes = new Map<string, number>();
  readonly #cleanup = new Cleanup();

  constructor(private readonly iceServers: readonly IceServer[]) {}

  async openVoice(): Promise<void> {
    this.#listen();
    this.#isHeld = true;
    await nativeCallBridge.start(this.iceServers);
    this.receives = await nativeCallBridge.features();
    if (this.isOver) throw new CallIsOver();
  }

  #listen(): void {
    const { onSdp, onIce, onPeerState } = nativeCallBridge;
    this.#cleanup.add(onSdp(({ peerId, type, sdp }) => this.#links.get(peerId)?.hearSdp(type, sdp)));
    this.#cleanup.add(
      onIce(({ peerId, candidate, sdpMid, sdpMLineIndex }) =>
        this.#links.get(peerId)?.hearCandidate({ candidate, sdpMid, sdpMLineIndex }),
      ),
    );
    this.#cleanup.add(
      onPeerState(({ peerId, state }) => {
        this.#links.get(peerId)?.hearState(state);
        // the plugin plays each new link at full loudness
        const volume = this.#volumes.get(peerId);
        if (state === "connected" && volume !== undefined) this.setPeerVolume(peerId, volume);
      }),
    );
  }

  /** Leaves the app's plugin alone when this call never held it: another one may be using it. */
  end(): void {
    if (this.isOver) return;
    this.isOver = true;
    this.#cleanup.run();
    if (this.#isHeld) nativeCallBridge.end();
  }

  // --- links

  link(peerId: string, events: LinkEvents): NativeLink {
    const link: NativeLink = new NativeLink(peerId, events, () => {
      if (this.#links.get(peerId) === link) this.#links.delete(peerId);
    });
    this.#links.set(peerId, link);
    return link;
  }

  linkDown = (): boolean =>
    [...this.#links.values()].some(({ state }) => state === "disconnected" || state === "failed");

  // --- sound

  isMuted = (): boolean => this.#isMuted;

  toggleMute(): boolean {
    this.#isMuted = !this.#isMuted;
    void nativeCallBridge.setMuted(this.#isMuted).catch(ignore);
    return this.#isMuted;
  }

  setPeerVolume(peerId: string, volume: number): void {
    this.#volumes.set(peerId, volume);
    if (this.#links.has(peerId)) void nativeCallBridge.setPeerVolume(peerId, volume).catch(ignore);
  }

  // --- camera

  async setVideo(isOn: boolean): Promise<void> {
    const { on, front, canFlip } = await nativeCallBridge.setVideo(isOn).catch((error) => {
      throw cameraError(error);
    });
    if (this.isOver) {
      // the call ended while the user was being asked for the camera
      if (on) void nativeCallBridge.setVideo(false).catch(ignore);
      throw new CallIsOver();
    }
    this.isCameraOn = on;
    this.front = front;
    this.canFlip = canFlip;
    this.onChange();
  }

  closeCamera(): void {
    this.isCameraOn = false;
    void nativeCallBridge.setVideo(false).catch(ignore);
  }

  async flipCamera(): Promise<void> {
    this.front = (await nativeCallBridge.flipCamera()).front;
  }
}
