/*
 * Carries a group call in the page: it gives the shared engine its `OwnMedia` devices and turns
 * the engine's people and links into what the screen shows. The engine keeps the talk and the map
 * of people, and calls back here for new devices, for the flags it sends to peers and when remote
 * streams change. State is read from `devices` and `people` at each call, because the engine
 * replaces the devices whenever a call is cleaned up.
 */
import { onMicSettings } from "@/stores/recorder";
import { autotuneOutput } from "../autotune";
import { screenShareSupported } from "../capture";
import { OwnMedia } from "../capture/OwnMedia";
import type { MediaLink } from "../link/MediaLink";
import { type CallQuality, CallQualityMeter } from "../quality";
import { GroupEngine, type GroupOptions } from "./GroupEngine";
import { type AudioLevels, readLevels } from "./levels";
import type { PeerMedia } from "./Participant";

export interface PeerStream {
  peerId: string;
  stream: MediaStream;
}

/** What the call's screen shows of a group's call. */
export interface GroupCallMedia {
  native?: false;
  localVideo: MediaStream | null;
  localOn: boolean;
  front: boolean;
  canFlip: boolean;
  peers: Record<string, PeerMedia>;
  screenOn: boolean;
  screenAudioOn: boolean;
  canScreen: boolean;
  /** Nobody here can receive one. */
  screenUnavailable: boolean;
  micMissing: boolean;
  micMissingReason?: string;
}

export interface GroupCallOptions extends GroupOptions<GroupCallMedia> {
  onStreams: (streams: PeerStream[]) => void;
  onScreens: (streams: PeerStream[]) => void;
}

/** Calls of many that the page itself carries. */
export class GroupCall extends GroupEngine<OwnMedia, MediaLink, GroupCallMedia> {
  readonly #quality = new CallQualityMeter();
  readonly #stopFollowing: () => void;

  constructor(protected override readonly options: GroupCallOptions) {
    super(options);
    // Reads `this.devices` when the settings change, so the devices of a later call are reached
    // too. A failed change is swallowed, or it would surface as an unhandled rejection.
    this.#stopFollowing = onMicSettings(() => void this.devices.applyMicSettings().catch(() => {}));
  }

  override dispose(): void {
    // Comes first because the cleanup in `super.dispose` puts new devices in place, which a later
    // settings change would otherwise still reach.
    this.#stopFollowing();
    super.dispose();
  }

  getLocalStream = (): MediaStream | null => this.devices.voice;
  getScreenStream = (): MediaStream | null => this.devices.screen;

  getMedia(): GroupCallMedia {
    const { devices } = this;
    const people = [...this.people.values()];
    const isSupported = screenShareSupported();
    // One able receiver is enough. With two connected people who both lack `rxScreen`,
    // `screenUnavailable` is true; while one of them is still connecting, it stays false.
    const canAnybodySee = people.some((person) => person.media.rxScreen);
    return {
      localVideo: devices.camera,
      localOn: devices.isCameraOn,
      front: devices.front,
      canFlip: devices.canFlip,
      peers: this.peerMedia(),
      screenOn: devices.screen !== null,
      screenAudioOn:
        Boolean(devices.screen?.getAudioTracks().length) && people.some(({ link }) => link.screenAudio),
      canScreen: isSupported && canAnybodySee,
      screenUnavailable:
        isSupported &&
        people.length > 0 &&
        !canAnybodySee &&
        people.every((person) => person.media.connected),
      micMissing: devices.micMissing,
      micMissingReason: devices.micMissingReason,
    };
  }

  // --- own media

  async setScreen(isOn: boolean): Promise<void> {
    if (this.getState() !== "idle") await this.devices.setScreen(isOn);
  }

  setBroadcasting = (isOn: boolean): void => this.devices.setBroadcasting(isOn);
  setAutotune = (isOn: boolean): Promise<void> => this.devices.setAutotune(isOn);

  sampleQuality = async (): Promise<CallQuality | null> => {
    if (this.getState() !== "active") return null;
    // An ICE state of "disconnected" can recover by itself, so such a connection stays in the
    // sample.
    const isUp = ({ connectionState, iceConnectionState }: RTCPeerConnection) =>
      connectionState === "connected" || iceConnectionState === "disconnected";
    return this.#quality.sample(this.devices.connections().filter(isUp));
  };

  getAudioLevels = (): Promise<AudioLevels> => {
    const [track] = this.devices.voice?.getAudioTracks() ?? [];
    // Without a voice track, or while muted, null stands for the own side and only the others have
    // a source.
    return readLevels([...this.people.values()], track && !this.isMuted() ? autotuneOutput(track) : null);
  };

  // --- how the page carries a call

  protected newDevices(): OwnMedia {
    return new OwnMedia(this.options.iceServers);
  }

  /**
   * Sent with every `webrtc_media`. The first `rx_screen` makes a receiving `GroupEngine` send its
   * own media again and open the screen channels.
   */
  protected ownFlags() {
    const { isCameraOn, isBroadcasting, screen } = this.devices;
    return {
      video: isCameraOn,
      obs: isBroadcasting,
      screen: screen !== null,
      rx_screen: true,
      rx_screen_audio: true,
    };
  }

  /**
   * Hands over the whole list each time, not a change: after a cleanup it is empty.
   */
  protected override hearLinks(what: "streams" | "screens"): void {
    const people = [...this.people.values()];
    if (what === "streams") {
      this.options.onStreams(streamsOf(people, ({ link }) => link.remoteStream));
      return;
    }
    const showing = people.filter(({ media }) => media.screen);
    this.options.onScreens(streamsOf(showing, ({ link }) => link.screenStream));
  }
}

/**
 * Keeps the order and leaves out people without a stream: of three people whose second has null,
 * two entries remain.
 */
function streamsOf<Person extends { id: string }>(
  people: readonly Person[],
  pick: (person: Person) => MediaStream | null,
): PeerStream[] {
  return people.flatMap((person) => {
    const stream = pick(person);
    return stream ? [{ peerId: person.id, stream }] : [];
  });
}
