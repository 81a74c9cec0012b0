/** The state of the player of video notes. Apart from the player, which the first download needn't contain. */
import { createStore, useStore } from "@/platform/store";

export interface VideoNote {
  /** Stays the same while its message settles: the message's key on screen, or the address of one without. */
  id: string;
  /** An address that can be loaded. */
  src: string;
  /** The media reference: it outlives addresses, also those of files on this device. */
  raw?: string;
  poster?: string;
  mirror: boolean;
  /** The triangle points down. */
  flip: boolean;
  seconds: number;
  chatId?: string;
  sender?: { id: string; username?: string; avatar_url?: string | null } | null;
  /** When it was sent. */
  at?: string;
}

/** "big" and "inline" play in the message, "float" beside every screen. */
type VideoNoteMode = "inline" | "big" | "float";

export interface VideoNotePlayerState {
  note: VideoNote | null;
  mode: VideoNoteMode;
  playing: boolean;
  /** Seconds. */
  time: number;
  duration: number;
  rate: number;
}

export const IDLE = { note: null, mode: "inline", playing: false, time: 0, duration: 0 } as const;

/** Only the player writes it. */
export const player = createStore<VideoNotePlayerState>({ ...IDLE, rate: 1 });

export const useVideoNotePlayer = (): VideoNotePlayerState => useStore(player);
/** Re-renders only when the selected value changes: select a field, don't build an object. */
export const useVideoNoteSelector = <Part>(select: (state: VideoNotePlayerState) => Part): Part =>
  useStore(player, select);
