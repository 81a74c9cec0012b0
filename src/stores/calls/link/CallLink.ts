/** What the engines ask of those who carry a call: the page itself, or the phone's plugin. */

/** What one side can receive of the other's screen. */
export interface ScreenTakes {
  screen: boolean;
  screenAudio: boolean;
}

/**
 * What one's own side gives to one call, by its links to the others. Nothing of it outlives `end`, however late it
 * comes.
 */
export interface CallDevices<Link extends CallLink = CallLink> {
  /**
   * Something is other than before, and the others have to hear of it. Set by the engine that has the call: it changes
   * hands when a call of two becomes a group's.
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
  /** Nobody can see it. */
  closeCamera(): void;
  isMuted(): boolean;
  /** Gives whether the microphone is off now. */
  toggleMute(): boolean;
  end(): void;
}

/** The call that asked for a device has ended: what it gave has been let go again. */
export class CallIsOver extends Error {}

export type LinkWord = "call_accept" | "webrtc_offer" | "webrtc_answer" | "webrtc_ice_candidate";

/** What an engine hears of its link. They change hands with it, when a call of two becomes a group's. */
export interface LinkEvents {
  /** For the peer's end of the link. */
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
  /** They have answered, and the two sides look for a way. */
  readonly isConnecting: boolean;
  /** The first word between two. */
  offer(takes?: ScreenTakes): Promise<void>;
  answer(offer: RTCSessionDescriptionInit): Promise<void>;
  takeAnswer(answer: RTCSessionDescriptionInit): Promise<void>;
  addCandidate(candidate: RTCIceCandidateInit): Promise<void>;
  /** Whether the offer comes from the connection at the other end, and not from one that took its place. */
  isFrom(offer: RTCSessionDescriptionInit): boolean;
  /** Makes room for screens in a link that has none; phones leave that to the other side. */
  openScreen?(withSound: boolean): Promise<void>;
  close(): void;
}

/** The connection that made a description. */
export const sessionOf = (sdp?: string): string | undefined => /^o=\S+ (\S+)/m.exec(sdp ?? "")?.[1];
