import { on } from "@/platform/events";
import { writeStored } from "@/platform/storage";
import {
  clampLive,
  clampToEnd,
  currentSeconds,
  emptyOutput,
  getAudio,
  hasFailed,
  isRunning,
  onItemEnd,
  playQueueIndex,
  runOutput,
  toggleOutput,
} from "./engine";
import { nextQueueIndex, played } from "./order";
import { showOutside } from "./outside";
import {
  currentTrack,
  getPlayerState,
  IDLE,
  type LiveInfo,
  type PlayerState,
  type PlayerTrack,
  type PlaySource,
  publish,
  VOLUME_KEY,
} from "./state";
import { watchSurroundings } from "./surroundings";

/** What the live station's session wants to hear of the player. */
interface LiveHandlers {
  /** The station's item has played to its end. */
  ended?: () => void;
  /** The listener switched the sound on again. */
  resumed?: () => void;
  /** Something else plays now, or nothing. */
  left?: () => void;
}

export interface PlayOptions {
  source?: PlaySource;
  /** Where the first item starts, seconds. */
  at?: number;
}

interface Interrupted extends Pick<PlayerState, "queue" | "index" | "time" | "playing"> {
  source: PlaySource | null;
}

let playSource: PlaySource | null = null;
/** Music interrupted by a voice message. It goes on after the last one. */
let interrupted: Interrupted | null = null;
let liveHandlers: LiveHandlers = {};

/** Where the current queue comes from. */
export const getPlaySource = (): PlaySource | null => playSource;

export const setLiveHandlers = (handlers: LiveHandlers): void => {
  liveHandlers = handlers;
};

const isSpoken = (queue: readonly PlayerTrack[]) => queue.every(({ kind }) => kind === "voice");

/** Plays a list from one of its items. Asked for the item that is current already, it pauses or resumes it. */
export async function playQueue(
  items: readonly PlayerTrack[],
  index: number,
  { source, at = 0 }: PlayOptions = {},
): Promise<void> {
  const wanted = items[index];
  if (!wanted) return;
  const before = getPlayerState();
  const current = currentTrack();
  if (!isSpoken(items)) {
    interrupted = null;
    played.clear();
  } else if (!before.live && current && current.kind !== "voice") {
    interrupted = { ...before, source: playSource };
  }
  playSource = source ?? null;

  const also = { queue: items, live: null, liveMuted: false };
  if (current?.id === wanted.id) {
    publish({ ...also, index });
    leaveLive(before);
    // the station runs on even when muted: hearing it again is all that the press asked for
    if (before.live && isRunning()) publish({ playing: true });
    else await toggleOutput();
    return;
  }
  const isStarting = playQueueIndex(index, { startAt: at > 1 ? () => at : undefined, also });
  leaveLive(before);
  await isStarting;
}

/** Tells the station's session that the listener has left, once the player's state says so too. */
function leaveLive(before: PlayerState): void {
  if (!before.live) return;
  const audio = getAudio();
  if (audio) audio.muted = false;
  liveHandlers.left?.();
}

export async function togglePlayback(): Promise<void> {
  const { live, liveMuted } = getPlayerState();
  if (!live) return toggleOutput();
  const wasRunning = isRunning();
  // muting doesn't stop a station, so that the listener stays in step with the others
  const isMuted = wasRunning && !liveMuted;
  muteLive(isMuted);
  if (isMuted) return;
  if (!wasRunning) await toggleOutput();
  liveHandlers.resumed?.();
}

function muteLive(liveMuted: boolean): void {
  const audio = getAudio();
  if (audio) audio.muted = liveMuted;
  publish({ liveMuted, playing: isRunning() && !liveMuted });
}

/** Also what is only about to sound: an item that loads, or a station that its owner has paused. */
function silence(): void {
  if (getPlayerState().live) muteLive(true);
  else void runOutput(false);
}

/** `fromEnded` when the item has played to its end and nobody asked for another. */
export async function playNext(fromEnded = false): Promise<void> {
  const state = getPlayerState();
  if (state.live) return;
  const isRepeated = fromEnded && state.repeat === "one" && !isSpoken(state.queue);
  const next = isRepeated ? state.index : nextQueueIndex(state);
  if (next !== null) await playQueueIndex(next);
  else if (interrupted) await resumeInterrupted(interrupted);
  else stopPlayer();
}

async function resumeInterrupted({ queue, index, time, playing, source }: Interrupted): Promise<void> {
  interrupted = null;
  playSource = source;
  await playQueueIndex(index, { startAt: () => time, plays: playing, also: { queue } });
}

/** Further than this into an item, "previous" means its beginning. */
const RESTART_AFTER_SECONDS = 3;

export async function playPrevious(): Promise<void> {
  const { live, index } = getPlayerState();
  if (live) return;
  if (currentSeconds() > RESTART_AFTER_SECONDS) seekTo(0);
  else if (index > 0) await playQueueIndex(index - 1);
}

function moveTo(seconds: number, clamp: (seconds: number, duration: number) => number): void {
  const audio = getAudio();
  if (!audio || !Number.isFinite(seconds)) return;
  const time = clamp(seconds, getPlayerState().duration);
  // media that was lost on the way can't move; the next try begins where the player stands
  if (hasFailed()) publish({ time });
  else audio.currentTime = time;
}

export function seekTo(seconds: number): void {
  if (!getPlayerState().live) moveTo(seconds, clampToEnd);
}

export function setVolume(value: number): void {
  const volume = Math.min(1, Math.max(0, value));
  const audio = getAudio();
  if (audio) audio.volume = volume;
  writeStored(VOLUME_KEY, String(volume), "device");
  publish({ volume });
}

export function toggleShuffle(): void {
  const { live, shuffle, index } = getPlayerState();
  if (live) return;
  played.clear();
  played.add(index);
  publish({ shuffle: !shuffle });
}

const NEXT_REPEAT = { off: "all", all: "one", one: "off" } as const;

export function cycleRepeat(): void {
  const { live, repeat } = getPlayerState();
  if (!live) publish({ repeat: NEXT_REPEAT[repeat] });
}

/** How fast people speak; music keeps its pace. */
export function setVoiceRate(rate: number): void {
  for (const track of getPlayerState().queue) if (track.kind === "voice") track.rate = rate;
  const audio = getAudio();
  if (!audio || currentTrack()?.kind !== "voice") return;
  audio.defaultPlaybackRate = rate;
  audio.playbackRate = rate;
}

/** Tells which chat is open: its voice messages play there, without the player's own bar. */
export function setOpenChat(chatId: string | null): void {
  if (getPlayerState().openChat !== chatId) publish({ openChat: chatId });
}

/** Stops messages that were deleted, and takes them out of the queue. */
function dropMessages(ids: readonly string[]): void {
  const isLeft = ({ source, id }: PlayerTrack) => source !== "message" || !ids.includes(id);
  const { queue, index, live, playing } = getPlayerState();
  if (interrupted) interrupted = without(interrupted, isLeft);
  if (live || queue.every(isLeft)) return;
  const current = currentTrack();
  const rest = queue.filter(isLeft);
  played.clear();
  if (!current || isLeft(current)) {
    publish({ queue: rest, index: current ? rest.indexOf(current) : -1 });
    return;
  }
  const next = current.kind === "voice" ? undefined : queue.slice(index).find(isLeft);
  if (next) void playQueueIndex(rest.indexOf(next), { plays: playing, also: { queue: rest } });
  else if (interrupted) void resumeInterrupted(interrupted);
  else stopPlayer();
}

/** The interrupted music without its deleted items; null when the current one was deleted. */
function without(music: Interrupted, isLeft: (track: PlayerTrack) => boolean): Interrupted | null {
  const current = music.queue[music.index];
  if (!current || !isLeft(current)) return null;
  const queue = music.queue.filter(isLeft);
  return { ...music, queue, index: queue.indexOf(current) };
}

export function stopPlayer(): void {
  const before = getPlayerState();
  interrupted = null;
  playSource = null;
  played.clear();
  emptyOutput();
  publish(IDLE);
  leaveLive(before);
}

// --- for the live station's session

/**
 * Plays a station's item, or holds it ready where the station is paused. `startAt` is asked when its length is known,
 * since the station runs on meanwhile.
 */
export async function playLive(
  track: PlayerTrack,
  startAt: () => number,
  live: LiveInfo,
  plays = true,
): Promise<void> {
  playSource = null;
  played.clear();
  await playQueueIndex(0, { startAt, plays, also: { queue: [track], live } });
}

export const seekLive = (seconds: number): void => moveTo(seconds, clampLive);

/** Seconds into the item at this very moment; the state is told of them only a few times a second. */
export const readPosition = (): number => getAudio()?.currentTime ?? 0;

/** The playing speed of a station until the next item; 1 is normal. */
export function setLivePace(rate: number): void {
  const audio = getAudio();
  if (audio && getPlayerState().live) audio.playbackRate = rate;
}

export { hasFailed };

/** While an item loads, the last of these two calls decides whether it begins to play. */
export const pausePlayback = (): void => void runOutput(false);
export const resumePlayback = (): Promise<void> => runOutput(true);

onItemEnd(() => {
  if (getPlayerState().live) liveHandlers.ended?.();
  else void playNext(true);
});

on("velk:gone", ({ ids }) => dropMessages(ids));

// called here: the build would leave out modules that are only imported
watchSurroundings({ togglePlayback, playNext: () => playNext(), playPrevious, silence });
showOutside({ togglePlayback, playNext: () => playNext(), playPrevious, stopPlayer, seekTo });
