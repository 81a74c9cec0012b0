import { readStored } from "@/platform/storage";
import { createStore, useStore } from "@/platform/store";

/** One item of the queue. */
export interface PlayerTrack {
  /** The message's id where `source` is "message", else the track's. */
  id: string;
  /** The media reference: a storage key, a path of the server or an address. */
  raw: string;
  title: string;
  artist?: string;
  /** An attachment, a track of somebody else's playlist or of a station, or a track of an own playlist. */
  source: "message" | "track" | "mine";
  /** Spoken, not music. */
  kind?: "voice";
  rate?: number;
  /** Seconds; shown as long as the media itself doesn't tell. */
  duration?: number;
  /** Where a voice message belongs. */
  chatId?: string;
  /** Of the link that shares the track's playlist. */
  token?: string;
}

/** Where a queue comes from. */
export interface PlaySource {
  playlistId: string;
  token?: string;
}

export interface LiveInfo {
  stationId: string;
  name: string;
}

type RepeatMode = "off" | "all" | "one";

export interface PlayerState {
  queue: readonly PlayerTrack[];
  /** The current item; -1 when nothing plays. */
  index: number;
  playing: boolean;
  /** Seconds. */
  time: number;
  /** Seconds; 0 until it is known. */
  duration: number;
  shuffle: boolean;
  repeat: RepeatMode;
  /** 0 to 1. */
  volume: number;
  live: LiveInfo | null;
  /** The station runs on without sound. */
  liveMuted: boolean;
  /** The chat that the chat window shows. */
  openChat: string | null;
}

export const VOLUME_KEY = "velk:volume";

function storedVolume(): number {
  const volume = Number.parseFloat(readStored(VOLUME_KEY) ?? "");
  return volume >= 0 && volume <= 1 ? volume : 1;
}

export const IDLE = {
  queue: [],
  index: -1,
  playing: false,
  time: 0,
  duration: 0,
  live: null,
  liveMuted: false,
} satisfies Partial<PlayerState>;

const player = createStore<PlayerState>({
  ...IDLE,
  shuffle: false,
  repeat: "off",
  volume: storedVolume(),
  openChat: null,
});

/** Changes fields and tells everybody at once. */
export const publish = (fields: Partial<PlayerState>): void => player.set({ ...player.get(), ...fields });

export const getPlayerState = player.get;
/** Runs after every change, several times a second while something plays. */
export const subscribePlayer = player.subscribe;
export const usePlayerState = (): PlayerState => useStore(player);
/** Re-renders only when the selected value changes: select a field, don't build an object. */
export const usePlayerSelector = <Part>(select: (state: PlayerState) => Part): Part =>
  useStore(player, select);

/** The current item, now or in the given state. */
export const currentTrack = ({ queue, index } = player.get()): PlayerTrack | null => queue[index] ?? null;
export const isCurrentTrack = (id: string): boolean => currentTrack()?.id === id;

/** Minutes and seconds, "1:05"; an hour is 60 minutes. */
export function formatTime(seconds: number | null | undefined): string {
  const whole = Math.max(0, Math.trunc(seconds || 0));
  return `${Math.trunc(whole / 60)}:${String(whole % 60).padStart(2, "0")}`;
}
