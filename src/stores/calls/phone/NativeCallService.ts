import { PairEngine, type RunningCall } from "../pair";
import { ONLY_IN_PAGES, type OnlyInPages } from "./missing";
import type { NativeLink } from "./NativeLink";
import { NativeMedia } from "./NativeMedia";

/** What the call's screen shows of a call of two whose films the phone draws by itself, under the page. */
export interface NativeCallMedia extends OnlyInPages {
  native: true;
  localOn: boolean;
  remoteVideo: boolean;
  peerCanVideo: boolean;
  peerKnown: boolean;
  canFlip: boolean;
  front: boolean;
  noiseSuppression: true;
  canNoise: false;
  peerObs: boolean;
  remoteScreen: null;
  remoteScreenAudio: null;
  remoteScreenOn: boolean;
  peerNoMic: boolean;
}

export type NativeDetachedCall = RunningCall<NativeMedia, NativeLink>;

/** Calls of two that the phone's plugin carries. */
export class NativeCallService extends PairEngine<NativeMedia, NativeLink, NativeCallMedia> {
  getMedia(): NativeCallMedia {
    const { devices, link, peer } = this;
    return {
      ...ONLY_IN_PAGES,
      native: true,
      localOn: devices.isCameraOn,
      remoteVideo: peer.video === true,
      peerCanVideo: link?.canPeerVideo ?? false,
      peerKnown: link?.isPeerKnown ?? false,
      canFlip: devices.canFlip,
      front: devices.front,
      noiseSuppression: true,
      canNoise: false,
      peerObs: peer.obs === true,
      remoteScreen: null,
      remoteScreenAudio: null,
      remoteScreenOn: peer.screen === true,
      peerNoMic: peer.nomic === true,
    };
  }

  protected newDevices(): NativeMedia {
    return new NativeMedia(this.options.iceServers);
  }

  protected ownFlags() {
    return { video: this.devices.isCameraOn };
  }

  /** The plugin looks for other ways by itself: when it gives up, there is none. */
  protected lose(state: "disconnected" | "failed" | "closed"): void {
    if (state === "failed") this.finish("failed");
  }
}
