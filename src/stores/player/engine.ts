import { translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { api, mediaUrl } from "@/server/api";
import { currentTrack, getPlayerState, type PlayerState, publish } from "./state";

/** Lower start positions aren't worth a jump, and one at the very end would only end the item. */
const MIN_START_SECONDS = 0.3;
const END_MARGIN_SECONDS = 0.2;

/** The one output of the client: created with the first item, used for every other. */
let audio: HTMLAudioElement | null = null;

interface Loading {
  /** What the user wants once the item is there; they may change their mind meanwhile. */
  plays: boolean;
}

/** Set from the moment an item is asked for until the output has it. A newer one makes it void. */
let loading: Loading | null = null;
/** Forgets the start position that waits for the current media's length. */
let dropStart = () => {};
/** Whether the output holds the current item: an address that couldn't be had leaves it without. */
let isLoaded = false;

export const getAudio = (): HTMLAudioElement | null => audio;

/** Plays, heard or not, or will as soon as it can. */
export const isRunning = (): boolean => (loading ? loading.plays : audio?.paused === false);

/** The last position that can be jumped to; a length of 0 is an unknown one. */
export const clampToEnd = (seconds: number, duration: number, margin = 0): number =>
  Math.max(0, duration > 0 ? Math.min(seconds, duration - margin) : seconds);

export const clampLive = (seconds: number, duration: number): number =>
  clampToEnd(seconds, duration, END_MARGIN_SECONDS);

/** Mirrors the output's events into the state. What it still says of the last item while the next one loads is void. */
function bindAudioElement(element: HTMLAudioElement, onEnded: () => void): void {
  const mirror = (events: string[], read: () => Partial<PlayerState>) => {
    for (const event of events) {
      element.addEventListener(event, () => {
        if (!loading) publish(read());
      });
    }
  };
  mirror(["timeupdate"], () => ({ time: element.currentTime }));
  mirror(["loadedmetadata", "durationchange"], () => ({ duration: durationOf(element) }));
  mirror(["play", "pause"], () => {
    const { live, liveMuted } = getPlayerState();
    // an item at its end gives way to the next one in a moment: the buttons needn't flicker
    const plays = !element.paused || (element.ended && !live);
    return { playing: plays && !liveMuted };
  });
  mirror(["error"], () => {
    // the element gives up on this address for good; a signature may simply have run out
    isLoaded = false;
    return { playing: false };
  });
  element.addEventListener("ended", () => {
    if (!loading && element.ended) onEnded();
  });
}

function durationOf(element: HTMLAudioElement): number {
  const { duration } = element;
  return Number.isFinite(duration) && duration > 0 ? duration : (currentTrack()?.duration ?? 0);
}

let handleEnd = () => {};
/** Says what happens when an item has played to its end. */
export const onItemEnd = (handler: () => void): void => {
  handleEnd = handler;
};

function openAudio(): HTMLAudioElement {
  if (!audio) {
    audio = new Audio();
    audio.volume = getPlayerState().volume;
    bindAudioElement(audio, () => handleEnd());
  }
  return audio;
}

/** Plays, or leaves the item standing where the browser or the media refuses: the next tap tries again. */
export async function play(element: HTMLAudioElement): Promise<void> {
  const source = element.src;
  try {
    await element.play();
  } catch {
    // a refusal that only says that another item took over changes nothing
    if (!loading && element.src === source && element.paused) publish({ playing: false });
  }
}

interface LoadOptions {
  /** Asked when the media's length is known. */
  startAt?: () => number;
  plays?: boolean;
  /** Changes in the same moment, so that nobody sees a new queue with the old index. */
  also?: Partial<PlayerState>;
}

/** Loads an item of the queue and plays it. */
export async function playQueueIndex(
  index: number,
  { startAt, plays = true, also }: LoadOptions = {},
): Promise<void> {
  const queue = also?.queue ?? getPlayerState().queue;
  const track = queue[index];
  if (!track) return;
  const load: Loading = { plays };
  loading = load;
  isLoaded = false;
  dropStart();
  // the screen names the new item already
  audio?.pause();
  publish({ ...also, index, time: 0, duration: 0 });

  let address: string;
  try {
    address = track.raw.startsWith("s3://") ? await api.signMedia(track.raw) : mediaUrl(track.raw);
  } catch (error) {
    if (loading !== load) return;
    loading = null;
    publish({ playing: false });
    appLog.warn(`player: no address — ${describeLogValue(error)}`);
    toast.error(translate("Не удалось включить «{title}»", { title: track.title }), { id: "player" });
    return;
  }
  if (loading !== load) return;

  const element = openAudio();
  const { live, liveMuted } = getPlayerState();
  element.muted = live !== null && liveMuted;
  element.src = address;
  element.defaultPlaybackRate = track.rate ?? 1;
  element.playbackRate = track.rate ?? 1;
  if (startAt) startWhenKnown(element, startAt);
  loading = null;
  isLoaded = true;
  if (load.plays) await play(element);
  else publish({ playing: false });
}

function startWhenKnown(element: HTMLAudioElement, startAt: () => number): void {
  const jump = () => {
    dropStart();
    const seconds = startAt();
    if (Number.isFinite(seconds) && seconds > MIN_START_SECONDS) {
      element.currentTime = clampLive(seconds, Number.isFinite(element.duration) ? element.duration : 0);
    }
  };
  element.addEventListener("loadedmetadata", jump);
  dropStart = () => element.removeEventListener("loadedmetadata", jump);
}

/** Turns playing into pausing and back; while an item loads, this decides how it begins. */
export async function toggleOutput(): Promise<void> {
  const { index, playing, time } = getPlayerState();
  if (index < 0) return;
  if (loading) {
    loading.plays = !playing;
    publish({ playing: !playing });
  } else if (!isLoaded) await playQueueIndex(index, { startAt: () => time });
  else if (audio?.paused) await play(audio);
  else audio?.pause();
}

/** Silence, and nothing left to resume. */
export function emptyOutput(): void {
  loading = null;
  isLoaded = false;
  dropStart();
  if (!audio) return;
  audio.pause();
  audio.removeAttribute("src");
  audio.load();
}
