/** What the client that broadcasts a call and its pages in broadcast software say to each other. */

/** One person in the call, as pages show them. */
export interface ObsRosterEntry {
  id: string;
  name: string;
  /** An absolute address. */
  avatar: string | null;
  /** The media stream with their voice and camera. */
  stream: string;
  /** The user who broadcasts the call. */
  self: boolean;
  /** Whether the camera is on: its track stays when it is switched off. */
  video: boolean;
  /** The media stream with their shared screen and its sound. */
  screen: string | null;
}

export type ObsVideo = "cam" | "screen";

export interface ObsSignal {
  kind: "ping" | "hello" | "offer" | "answer" | "ice" | "roster" | "stop" | "bye";
  /** The page that this is about; all of them in a "ping". */
  page?: string;
  /** The client's connection that speaks. */
  from?: string;
  /** The client's connection that a page answers: the `from` of its offer. */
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
