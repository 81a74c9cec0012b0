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

/** Set while an item loads. A newer item replaces it, and the older one's answer is dropped. */
let loading: Loading | null = null;
/** Where the current item begins, until it has: a try that fails must not forget it. */
let awaitedStart: (() => number) | undefined;
/** Stops waiting for the current media's length, which the start position needs. */
let dropStart = () => {};
/** Whether the output holds the current item: an address that couldn't be had leaves it without. */
let isLoaded = false;

export const getAudio = (): HTMLAudioElement | null => audio;

/** Seconds into the current item. Until its media is there, the output still stands in the last one. */
export const currentSeconds = (): number => (isLoaded && audio ? audio.currentTime : 0);

/** Whether the current item's media couldn't be had, or was lost on the way. */
export const hasFailed = (): boolean => !loading && !isLoaded && currentTrack() !== null;

/** Plays, heard or not, or will as soon as it can. Browsers don't call an output paused whose media was lost. */
export const isRunning = (): boolean => (loading ? loading.plays : isLoaded && audio?.paused === false);

/** The last position that can be jumped to; a length of 0 is an unknown one. */
export const clampToEnd = (seconds: number, duration: number, margin = 0): number =>
  Math.max(0, duration > 0 ? Math.min(seconds, duration - margin) : seconds);

export const clampLive = (seconds: number, duration: number): number =>
  clampToEnd(seconds, duration, END_MARGIN_SECONDS);

/** Copies the output's events into the state; not while an item loads, when they are still about the last one. */
function bindAudioElement(element: HTMLAudioElement, onEnded: () => void): void {
  const mirror = (events: string[], read: () => Partial<PlayerState>) => {
    for (const event of events) {
      element.addEventListener(event, () => {
        if (!loading) publish(read());
      });
    }
  };
  mirror(["timeupdate"], () => {
    if (element.currentTime > 0) awaitedStart = undefined;
    return { time: element.currentTime };
  });
  mirror(["loadedmetadata", "durationchange"], () => ({ duration: durationOf(element) }));
  mirror(["play", "pause"], () => {
    const { live, liveMuted } = getPlayerState();
    // at the end of an item the next one follows at once: the buttons would only flicker
    const plays = !element.paused || (element.ended && !live);
    return { playing: plays && !liveMuted };
  });
  mirror(["error"], () => {
    // the address may just have run out: the next play asks for a new one
    isLoaded = false;
    return { playing: false, ...(awaitedStart && { time: awaitedStart() }) };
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
/** Sets what happens when an item has played to its end. */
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

/** Plays; when the browser or the file refuses, the item is shown as paused, and the next tap tries again. */
export async function play(element: HTMLAudioElement): Promise<void> {
  const source = element.src;
  try {
    await element.play();
  } catch {
    // not when another item has taken over: that is why this one was refused
    if (!loading && element.src === source && element.paused) publish({ playing: false });
  }
}

interface LoadOptions {
  /** Asked when the media's length is known. */
  startAt?: () => number;
  plays?: boolean;
  /** Published together with the index: a new queue with the old index would show the wrong item. */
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
  // a station tries again by itself every few seconds: saying it once is enough
  const isTold = also?.live != null && hasFailed();
  const load: Loading = { plays };
  loading = load;
  isLoaded = false;
  awaitedStart = startAt;
  dropStart();
  // the old item must not sound on under the new one's name
  audio?.pause();
  publish({ ...also, index, time: 0, duration: 0 });

  let address: string;
  try {
    address = track.raw.startsWith("s3://") ? await api.signMedia(track.raw) : mediaUrl(track.raw);
  } catch (error) {
    if (loading !== load) return;
    loading = null;
    publish({ playing: false, time: startAt?.() ?? 0 });
    appLog.warn(`player: no address — ${describeLogValue(error)}`);
    const text = translate("Не удалось включить «{title}»", { title: track.title });
    if (!isTold) toast.error(text, { id: "player" });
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

/** Plays or pauses. While an item loads, decides whether it begins to play. */
export async function runOutput(plays: boolean): Promise<void> {
  const { index, time, live, liveMuted } = getPlayerState();
  if (index < 0) return;
  if (loading) {
    loading.plays = plays;
    publish({ playing: plays && !(live && liveMuted) });
  } else if (!plays) audio?.pause();
  else if (!isLoaded) await playQueueIndex(index, { startAt: () => time });
  else if (audio?.paused) await play(audio);
}

/** Plays or pauses, whichever the button on the screen shows. */
export const toggleOutput = (): Promise<void> =>
  runOutput(loading ? !getPlayerState().playing : !isLoaded || audio?.paused === true);

/** Stops and unloads the item: nothing is left to resume. */
export function emptyOutput(): void {
  loading = null;
  isLoaded = false;
  dropStart();
  if (!audio) return;
  audio.pause();
  audio.removeAttribute("src");
  audio.load();
}
