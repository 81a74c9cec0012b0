/**
 * The phone's plugin for calls: it owns the microphone, the camera and the connections, draws films under the page and
 * plays the voices.
 */
import { type CallPluginEvents, type NativeVideoRect, type PhonePlugins, phonePlugin } from "@/platform/host";
import { getMicSettings } from "@/stores/recorder";
import type { ScreenTakes } from "../link/CallLink";
import type { IceServer } from "../quality";

function plugin(): PhonePlugins["NativeCall"] {
  const held = phonePlugin("NativeCall");
  if (!held) throw new Error("NativeCall: not in this app");
  return held;
}

let features: Promise<ScreenTakes> | null = null;

async function askFeatures(): Promise<ScreenTakes> {
  try {
    const { screen = false, screenAudio = false } = await plugin().getFeatures();
    return { screen, screenAudio: screen && screenAudio };
  } catch {
    return { screen: false, screenAudio: false }; // an older app
  }
}

/** Beginnings and ends one after another: an end that came late would silence the next call. */
let turn: Promise<unknown> = Promise.resolve();
/** Peers that are being closed: a new one for the same person has to wait. */
const closing = new Map<string, Promise<unknown>>();

const hear =
  <Event extends keyof CallPluginEvents>(event: Event) =>
  (listener: (heard: CallPluginEvents[Event]) => void): (() => void) => {
    // the plugin may give the handle only after the listener was removed
    const handle = plugin().addListener(event, listener);
    return () => void handle.then((held) => held.remove()).catch(() => {});
  };

export const nativeCallBridge = {
  /** Fails when the microphone can't be opened. */
  start(iceServers: readonly IceServer[]): Promise<void> {
    const started = turn.then(() => {
      const { noiseSuppression, echoCancellation, autoGainControl } = getMicSettings();
      return plugin().start({ iceServers, mic: { noiseSuppression, echoCancellation, autoGainControl } });
    });
    turn = started.catch(() => {});
    return started;
  },
  /** All that the plugin does for a call stops, once its peers are closed. */
  end(): void {
    turn = Promise.all([turn, ...closing.values()])
      .then(() => plugin().end())
      .catch(() => {});
  },
  /** What this app can show of the others' screens. */
  features: (): Promise<ScreenTakes> => (features ??= askFeatures()),

  createPeer: (peerId: string, video = false, screen = false, screenAudio = false): Promise<void> =>
    plugin().createPeer({ peerId, video, screen, screenAudio }),
  createOffer: (peerId: string): Promise<void> => plugin().createOffer({ peerId }),
  /** An offer makes the peer where there is none, and is answered. */
  setRemote: (peerId: string, type: "offer" | "answer", sdp: string, video: boolean): Promise<void> =>
    plugin().setRemoteDescription({ peerId, type, sdp, video }),
  addCandidate: (
    peerId: string,
    { candidate = "", sdpMid, sdpMLineIndex }: RTCIceCandidateInit,
  ): Promise<void> =>
    plugin().addCandidate({
      peerId,
      candidate,
      ...(typeof sdpMid === "string" && { sdpMid }),
      sdpMLineIndex: sdpMLineIndex ?? 0,
    }),
  closePeer(peerId: string): void {
    const closed = plugin()
      .closePeer({ peerId })
      .catch(() => {})
      .then(() => {
        if (closing.get(peerId) === closed) closing.delete(peerId);
      });
    closing.set(peerId, closed);
  },
  /** Resolves when no older peer of this person is left. */
  peerClosed: async (peerId: string): Promise<void> => void (await closing.get(peerId)),

  setMuted: (muted: boolean): Promise<void> => plugin().setMuted({ muted }),
  /** From 0 to 2. */
  setPeerVolume: (peerId: string, volume: number): Promise<void> =>
    plugin().setPeerVolume({ peerId, volume }),
  audioLevels: () => plugin().getAudioLevels(),
  setVideo: (on: boolean) => plugin().setVideo({ on }),
  flipCamera: () => plugin().flipCamera(),
  setVideoLayout: (remotes: readonly NativeVideoRect[], local: NativeVideoRect | null): Promise<void> =>
    plugin().setVideoLayout({ remotes, local }),
  /** The app's own page of the phone's settings. */
  openSettings: (): Promise<void> => plugin().openSettings(),

  onSdp: hear("sdp"),
  onIce: hear("iceCandidate"),
  onPeerState: hear("peerState"),
};
