/** What the engines ask of those who carry a call: the page itself, or the phone's plugin. */

/** What one side can receive of the other's screen. */
export interface ScreenTakes {
  screen: boolean;
  screenAudio: boolean;
}

/**
 * What this side gives to one call, by its links to the others. A device that opens only after `end` is stopped at
 * once.
 */
export interface CallDevices<Link extends CallLink = CallLink> {
  /**
   * Called when the camera, the screen or the microphone has changed and the others must be told. Set by the engine
   * that has the call: another one when a call of two becomes a group's.
   */
  onChange: () => void;
  readonly isOver: boolean;
  readonly receives: ScreenTakes;
  readonly isCameraOn: boolean;
  openVoice(): Promise<void>;
  /** A new way to somebody. */
  link(peerId: string, events: LinkEvents): Link;
  setVideo(isOn: boolean): Promise<void>;
  flipCamera(): Promise<void>;
  /** For a camera that nobody in the call can see. */
  closeCamera(): void;
  isMuted(): boolean;
  /** Gives whether the microphone is off now. */
  toggleMute(): boolean;
  end(): void;
}

/** The call ended while a device was being opened; the device has been stopped. */
export class CallIsOver extends Error {}

export type LinkWord = "call_accept" | "webrtc_offer" | "webrtc_answer" | "webrtc_ice_candidate";

/** What an engine hears of its link. Set anew when a call of two moves to the group engine. */
export interface LinkEvents {
  /** Sends a signal to the peer's end of the link. */
  say: (word: LinkWord, fields: Record<string, unknown>) => void;
  state: (state: RTCPeerConnectionState) => void;
  /** The peer's voice or camera, their screen, or the link's own readiness for more channels. */
  changed: (what: "streams" | "screens" | "channels") => void;
}

/** The way to one other person. */
export interface CallLink {
  events: LinkEvents;
  /** A description of the peer has been seen, and says that it takes video. */
  readonly isPeerKnown: boolean;
  readonly canPeerVideo: boolean;
  readonly state: RTCPeerConnectionState;
  /** The peer has answered, and the connection is being made. */
  readonly isConnecting: boolean;
  /** Makes an offer: the first signal between two. */
  offer(takes?: ScreenTakes): Promise<void>;
  answer(offer: RTCSessionDescriptionInit): Promise<void>;
  takeAnswer(answer: RTCSessionDescriptionInit): Promise<void>;
  addCandidate(candidate: RTCIceCandidateInit): Promise<void>;
  /** Whether the offer comes from the connection that this link belongs to, and not from a newer one of the peer's. */
  isFrom(offer: RTCSessionDescriptionInit): boolean;
  /** Makes room for screens in a link that has none; phones leave that to the other side. */
  openScreen?(withSound: boolean): Promise<void>;
  close(): void;
}

/** The connection that made a description. */
export const sessionOf = (sdp?: string): string | undefined => /^o=\S+ (\S+)/m.exec(sdp ?? "")?.[1];
