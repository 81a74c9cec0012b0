import { type AudioLevels, GroupEngine, type PeerMedia } from "../group";
import { nativeCallBridge } from "./bridge";
import { ONLY_IN_PAGES, type OnlyInPages } from "./missing";
import type { NativeLink } from "./NativeLink";
import { NativeMedia } from "./NativeMedia";

/** What the call's screen shows of a group's call whose films the phone draws by itself, under the page. */
export interface NativeGroupCallMedia extends OnlyInPages {
  native: true;
  localOn: boolean;
  front: boolean;
  canFlip: boolean;
  peers: Record<string, PeerMedia>;
}

/** Calls of many that the phone's plugin carries. */
export class NativeGroupCall extends GroupEngine<NativeMedia, NativeLink, NativeGroupCallMedia> {
  getMedia(): NativeGroupCallMedia {
    const { isCameraOn: localOn, front, canFlip } = this.devices;
    return { ...ONLY_IN_PAGES, native: true, localOn, front, canFlip, peers: this.peerMedia() };
  }

  getAudioLevels = async (): Promise<AudioLevels> => {
    const { peers = {}, local = 0 } = await nativeCallBridge.audioLevels();
    return { peers, local: this.isMuted() ? 0 : local };
  };

  protected newDevices(): NativeMedia {
    return new NativeMedia(this.options.iceServers);
  }

  /** Computers open a channel for their screen only to apps that say they can draw one. */
  protected ownFlags() {
    const { isCameraOn, receives } = this.devices;
    return {
      video: isCameraOn,
      ...(receives.screen && { rx_screen: true, app: true }),
      ...(receives.screenAudio && { rx_screen_audio: true }),
    };
  }
}
