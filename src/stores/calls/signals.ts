/** The frames by which clients set up, change and end a call. */
export type SignalType =
  | "call_invite"
  | "call_accept"
  | "call_reject"
  | "call_end"
  | "call_add"
  | "call_peers"
  | "call_handled_elsewhere"
  | "webrtc_offer"
  | "webrtc_answer"
  | "webrtc_ice_candidate"
  | "webrtc_media";

/** What a signal carries; the server adds who sent it. Everything may be missing. */
export interface SignalData {
  call_id?: string;
  chat_id?: string;
  from_user_id?: string;
  from_username?: string;
  from_user_avatar?: string | null;
  chat_name?: string;
  call_type?: string;
  status?: string;
  peers?: string[];
  offer?: RTCSessionDescriptionInit;
  answer?: RTCSessionDescriptionInit;
  candidate?: RTCIceCandidateInit;
  screen?: boolean;
  screen_audio?: boolean;
  video?: boolean;
  audio?: boolean;
  obs?: boolean;
  nomic?: boolean;
  rx_screen?: boolean;
  rx_screen_audio?: boolean;
  app?: boolean;
}

export interface CallSignal {
  type: SignalType;
  data: SignalData;
}

/** A call that rings here. */
export interface IncomingCallInfo {
  callId: string;
  chatId: string;
  fromUserId: string;
  fromUsername: string;
  fromUserAvatar?: string | null;
  callType: string;
  /** Of a group. */
  chatName?: string;
}

/** The socket, as far as calls need it. */
export interface SignalSink {
  send(frame: { type: string; data: Record<string, unknown> }): void;
  isConnected(): boolean;
  /** Resolves when the socket is open, or after this time. */
  waitOpen(ms: number): Promise<void>;
  /** Null when the server doesn't answer within this time. */
  measureRtt(timeoutMs: number): Promise<number | null>;
}

export const makeCallId = (): string =>
  globalThis.crypto?.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`;
