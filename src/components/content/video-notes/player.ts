import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { renewedMediaUrl } from "@/server/media";
import { getPlayerState, subscribePlayer } from "@/stores/player";
import { IDLE, player, type VideoNote, type VideoNotePlayerState } from "./state";

/** A jump to the very end would end the note. */
const END_MARGIN_SECONDS = 0.05;

const publish = (fields: Partial<VideoNotePlayerState>) => player.set((state) => ({ ...state, ...fields }));

/** Whether the user wants the note to play: the element also pauses by itself when it is moved on the page. */
let wantsPlaying = false;
/** The current note's message is on screen. */
let isNoteVisible = false;
let video: HTMLVideoElement | null = null;
let parking: HTMLElement | null = null;

/** Whether the element shows something; emptying it raises errors of its own. */
const isLoaded = () => video?.hasAttribute("src") === true;

const durationOf = (element: HTMLVideoElement): number =>
  // recorded files often don't know their length
  Number.isFinite(element.duration) && element.duration > 0 ? element.duration : 0;

const play = () => void video?.play().catch(() => {});

/** Where the element waits while no box shows it: a player that leaves the page stops. */
function park(element: HTMLVideoElement): void {
  if (!parking) {
    parking = document.createElement("div");
    parking.ariaHidden = "true";
    parking.style.cssText =
      "position:fixed;top:0;left:0;width:0;height:0;overflow:hidden;opacity:0;pointer-events:none";
  }
  if (!parking.isConnected) document.body.append(parking);
  parking.append(element);
}

/** The address may expire, or a local file be released with its window: goes on from a new address, or ends. */
async function mendOrStop(element: HTMLVideoElement): Promise<void> {
  const { note, time } = player.get();
  if (!note || !isLoaded()) return;
  const src = note.raw ? await renewedMediaUrl(note.raw, note.src) : "";
  if (player.get().note !== note) return;
  if (!src) {
    stopVideoNote();
    return;
  }
  publish({ note: { ...note, src } });
  element.src = src;
  element.currentTime = time;
  if (wantsPlaying) play();
}

/** Pauses the note when a voice message, music or another video starts. */
function yieldToOthers(): void {
  let wasPlaying = getPlayerState().playing;
  subscribePlayer(() => {
    const { playing } = getPlayerState();
    if (playing && !wasPlaying) pauseVideoNote();
    wasPlaying = playing;
  });
  const yieldTo = ({ target }: Event) => {
    const isOther = target instanceof HTMLVideoElement && target !== video;
    if (isOther && !target.muted && !target.srcObject) pauseVideoNote();
  };
  // it doesn't bubble
  listen(document, "play", yieldTo, { capture: true });
}

/** The one element that plays every note. */
export function sharedNoteVideo(): HTMLVideoElement {
  if (video) return video;
  const element = document.createElement("video");
  element.playsInline = true;
  element.setAttribute("webkit-playsinline", "");
  element.preload = "auto";
  element.style.cssText = "display:block;width:100%;height:100%";
  element.addEventListener("timeupdate", () => isLoaded() && publish({ time: element.currentTime }));
  element.addEventListener("loadedmetadata", () =>
    publish({ duration: durationOf(element) || player.get().note?.seconds || 0 }),
  );
  element.addEventListener("durationchange", () => {
    if (durationOf(element)) publish({ duration: durationOf(element) });
  });
  element.addEventListener("play", () => publish({ playing: true }));
  element.addEventListener("pause", () => publish({ playing: false }));
  element.addEventListener("ended", () => stopVideoNote());
  element.addEventListener("error", () => void mendOrStop(element));
  video = element;
  park(element);
  yieldToOthers();
  return element;
}

/** Call it within the tap, or the browser refuses the sound. */
export function startVideoNote(note: VideoNote): void {
  const element = sharedNoteVideo();
  const { rate } = player.get();
  wantsPlaying = true;
  isNoteVisible = true;
  publish({ note, mode: "big", playing: false, time: 0, duration: note.seconds });
  if (element.src !== note.src) element.src = note.src;
  if (note.poster) element.poster = note.poster;
  else element.removeAttribute("poster");
  element.muted = false;
  element.defaultPlaybackRate = rate;
  element.playbackRate = rate;
  element.currentTime = 0;
  play();
  // the same file again, from another message: the element plays on and raises no event
  if (!element.paused) publish({ playing: true });
}

export function toggleVideoNote(): void {
  if (!video || !player.get().note) return;
  wantsPlaying = video.paused;
  if (wantsPlaying) play();
  else video.pause();
}

/** For whatever else is heard or recorded now: one can go on after it. */
export function pauseVideoNote(): void {
  if (video && !video.paused) toggleVideoNote();
}

export function stopVideoNote(): void {
  wantsPlaying = false;
  publish(IDLE);
  if (!video) return;
  video.pause();
  video.removeAttribute("src");
  video.load();
  park(video);
}

export function setVideoNoteRate(rate: number): void {
  publish({ rate });
  if (!video) return;
  video.defaultPlaybackRate = rate;
  video.playbackRate = rate;
}

export function seekVideoNote(seconds: number): void {
  const { note, duration } = player.get();
  if (!video || !note) return;
  const limit = duration || durationOf(video);
  const time = Math.max(0, Math.min(seconds, limit > 0 ? limit - END_MARGIN_SECONDS : seconds));
  video.currentTime = time;
  publish({ time });
}

// a deleted message takes its note along, also out of the floating window
on("velk:gone", ({ ids }) => {
  const { note } = player.get();
  if (note && ids.includes(note.id)) stopVideoNote();
});

on("velk:call-begins", pauseVideoNote);

/** A message says whether it is on screen; its note goes on beside the screens when it isn't. */
export function reportVideoNoteVisible(id: string, visible: boolean): void {
  const { note, mode } = player.get();
  if (note?.id !== id) return;
  isNoteVisible = visible;
  if (visible && mode === "float") publish({ mode: "inline" });
  else if (!visible && mode !== "float") publish({ mode: "float" });
}

export function enlargeVideoNote(): void {
  if (player.get().note && isNoteVisible) publish({ mode: "big" });
}

/** The message's file is uploaded by now: its own reference is kept for when the local file goes. */
export function followVideoNote(id: string, raw: string): void {
  const { note } = player.get();
  if (note?.id === id && note.raw !== raw) publish({ note: { ...note, raw } });
}

export interface HostLook {
  fit: "cover" | "contain";
  /** For `clip-path`. */
  clip?: string;
}

/** Takes the element into a box; it goes on playing. */
export function hostNoteVideo(box: HTMLElement, { fit, clip }: HostLook): () => void {
  const element = sharedNoteVideo();
  if (element.parentElement !== box) box.append(element);
  element.style.objectFit = fit;
  element.style.clipPath = clip ?? "";
  element.style.transform = player.get().note?.mirror ? "scaleX(-1)" : "";
  if (wantsPlaying && player.get().note && element.paused) play();
  return () => {
    // another box may have taken it already
    if (element.parentElement === box) park(element);
  };
}

const two = (value: number) => String(value).padStart(2, "0");

/** "01:05". */
export function formatNoteTime(seconds: number | null | undefined): string {
  const whole = Math.max(0, Math.floor(seconds || 0));
  return `${two(Math.floor(whole / 60))}:${two(whole % 60)}`;
}
