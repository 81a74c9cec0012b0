/** What the client that broadcasts a call and its pages in broadcast software say to each other. */

/** One person in the call, as pages show them. */
export interface ObsRosterEntry {
  id: string;
  name: string;
  /** An absolute address. */
  avatar: string | null;
  /** The media stream with their voice and camera. */
  stream: string;
  /** Whoever broadcasts. */
  self: boolean;
  /** The camera is on: its track goes on when it isn't. */
  video: boolean;
  /** The media stream with their shared screen and its sound. */
  screen: string | null;
}

export type ObsVideo = "cam" | "screen";

export interface ObsSignal {
  kind: "ping" | "hello" | "offer" | "answer" | "ice" | "roster" | "stop" | "bye";
  /** The page that this is about; all of them in a "ping". */
  page?: string;
  /** Which connection of which client speaks. */
  from?: string;
  /** Whom a page answers. */
  to?: string;
  /** The one person that a page shows; null for everybody. */
  want?: string | null;
  video?: ObsVideo;
  audio?: boolean;
  screen_audio?: boolean;
  sdp?: string;
  roster?: ObsRosterEntry[];
  candidate?: RTCIceCandidateInit;
}
