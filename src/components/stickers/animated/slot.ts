import { after } from "@/platform/cleanup";
import { type LottieRenderer, loadLottiePlayer } from "@/platform/lottie";
import {
  loadCanvasPlayer,
  type Playing,
  type PlayOptions,
  pixelRatio,
  playInCanvas,
  playWithLottie,
} from "./players";
import { findPoster, makePoster, makePosterLater } from "./posters";
import { loadTgs } from "./tgs";

/** An element starts this far outside the view. */
const MARGIN = "60px";
const UNMEASURED_PX = 64;
const POSTER_DELAY_MS = 16;
const POSTER_PATIENCE_MS = 3000;
const OFFSCREEN_PATIENCE_MS = 4000;
/** The second player takes that much longer for a frame. */
const SLOW_WEIGHT = 5;

export interface Limits {
  slots: number;
  /** Sum of the playing animations' weights, in characters of their texts. */
  weight: number;
}
const isTouch = globalThis.matchMedia?.("(pointer: coarse)").matches ?? false;
const LIMITS: Limits = isTouch ? { slots: 16, weight: 10_000_000 } : { slots: 40, weight: 20_000_000 };

/** Whether one more may play. The first always may, however heavy. */
export const mayStart = (live: Limits, weight: number, limits: Limits): boolean =>
  live.slots === 0 || (live.slots < limits.slots && live.weight + weight <= limits.weight);

/** Whether the fast player draws on this machine: known after its first frame or its first failure. */
let canvasPlayerState: "untested" | "works" | "unavailable" =
  typeof WebAssembly === "object" ? "untested" : "unavailable";

const waitingSlots: LottieSlot[] = [];
const liveSlots = new Set<LottieSlot>();
const heldSlots = new Set<LottieSlot>();
let liveWeight = 0;
let isDrawingPoster = false;

const POSTER_STYLE = {
  backgroundSize: "contain",
  backgroundPosition: "center",
  backgroundRepeat: "no-repeat",
};
const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

const slots = new Map<Element, LottieSlot>();
const observer = new IntersectionObserver(
  (reports) => {
    for (const { target, isIntersecting } of reports) slots.get(target)?.setVisible(isIntersecting);
  },
  // inside a scrolling area only the second one counts
  { rootMargin: MARGIN, scrollMargin: MARGIN } as IntersectionObserverInit,
);

export interface SlotOptions {
  loop?: boolean;
  renderer?: LottieRenderer;
  /** The animation can't be shown. */
  onError: () => void;
}

/** One animated element: plays when it is seen and its turn has come, and shows a still picture until then. */
export class LottieSlot {
  state: "idle" | "waiting" | "live" | "done" = "idle";
  /** What it costs while it plays. */
  weight = 0;
  text: string | undefined;
  private playing: Playing | undefined;
  private isVisible = false;
  private isDisposed = false;
  private isLoading = false;
  private wasPosterTried = false;
  private posterJob: Promise<void> | undefined;
  /** When the poster is really to be seen. */
  private posterShown: Promise<unknown> | undefined;
  private readonly loop: boolean;
  private readonly renderer: LottieRenderer;
  private readonly onError: () => void;

  constructor(
    private readonly element: HTMLElement,
    private readonly url: string,
    { loop = true, renderer = "canvas", onError }: SlotOptions,
  ) {
    this.loop = loop;
    this.renderer = renderer;
    this.onError = onError;
    slots.set(element, this);
    observer.observe(element);
  }

  get usesCanvasPlayer(): boolean {
    return this.renderer === "canvas" && canvasPlayerState !== "unavailable";
  }

  /** In device pixels. */
  get width(): number {
    return Math.round((this.element.clientWidth || UNMEASURED_PX) * pixelRatio());
  }

  setVisible(isVisible: boolean): void {
    if (this.isDisposed || isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    if (isVisible) void this.want();
    else this.unwant();
  }

  private async want(): Promise<void> {
    if (this.state !== "idle" || this.isLoading) return;
    const poster = this.renderer === "canvas" && findPoster(this.url, this.width);
    if (poster) this.showPoster(poster.url);
    this.isLoading = true;
    try {
      const [text] = await Promise.all([loadTgs(this.url), this.readyPlayer()]);
      this.isLoading = false;
      if (this.isDisposed || !this.isVisible || this.state !== "idle") return;
      this.text = text;
      this.weight = text.length * (this.usesCanvasPlayer ? 1 : SLOW_WEIGHT);
      this.enqueue();
    } catch {
      this.isLoading = false;
      if (!this.isDisposed) this.onError();
    }
  }

  private async readyPlayer(): Promise<void> {
    if (this.usesCanvasPlayer) {
      try {
        await loadCanvasPlayer();
        return;
      } catch {
        canvasPlayerState = "unavailable";
      }
    }
    await loadLottiePlayer(this.renderer);
  }

  private enqueue(): void {
    this.state = "waiting";
    waitingSlots.push(this);
    runSlotQueue();
  }

  private unwant(): void {
    if (this.state === "waiting") {
      this.leaveQueue();
      this.endPlaying();
      this.state = "idle";
    } else if (this.state === "live") {
      this.snapshot("later");
      this.stopLive();
      this.state = "idle";
      runSlotQueue();
    }
    if (this.state === "idle") this.text = undefined;
  }

  private leaveQueue(): boolean {
    const at = waitingSlots.indexOf(this);
    if (at >= 0) waitingSlots.splice(at, 1);
    return at >= 0;
  }

  /** Whether there was something to hold or to let go. */
  hold(isHeld: boolean): boolean {
    if (!this.playing) return false;
    try {
      if (isHeld) this.playing.pause();
      else this.playing.resume();
    } catch {
      // it stops by itself
    }
    return true;
  }

  get needsPoster(): boolean {
    const isPossible = this.renderer === "canvas" && !this.wasPosterTried && this.text !== undefined;
    return isPossible && !findPoster(this.url, this.width);
  }

  drawPoster(): Promise<void> {
    this.wasPosterTried = true;
    const { text } = this;
    if (this.state !== "waiting" || text === undefined) return Promise.resolve();
    const job = this.drawFirstFrame(text).catch(() => {});
    this.posterJob = job;
    return job.then(() => {
      if (this.posterJob === job) this.posterJob = undefined;
    });
  }

  private async drawFirstFrame(text: string): Promise<void> {
    const start = await this.readyStarter();
    // its turn came meanwhile, or nobody looks any more
    if (this.state !== "waiting") return;
    const drawing = await firstFrame(POSTER_PATIENCE_MS, (heard) =>
      start(text, { loop: false, autoplay: false, ...heard }),
    );
    // the element may be somebody else's by now
    if (drawing.isShown && !this.isDisposed) this.snapshot();
    drawing.playing.destroy(this.posterShown);
  }

  /** What starts the player of this slot: without waiting in between, the element stays this slot's own. */
  private async readyStarter(): Promise<(text: string, options: PlayOptions) => Playing> {
    if (this.usesCanvasPlayer) {
      const Player = await loadCanvasPlayer();
      return (text, options) =>
        playInCanvas(Player, this.element, text, {
          ...options,
          onFrame: () => {
            canvasPlayerState = "works";
            options.onFrame();
          },
        });
    }
    const lottie = await loadLottiePlayer(this.renderer);
    return (text, options) => playWithLottie(lottie, this.renderer, this.element, text, options);
  }

  /** Called when its turn has come. */
  async start(): Promise<void> {
    this.state = "live";
    liveSlots.add(this);
    liveWeight += this.weight;
    if (this.hold(false)) return; // it only stood still
    await this.posterJob;
    await this.play();
  }

  private async play(): Promise<void> {
    try {
      const start = await this.readyStarter();
      if (this.state !== "live" || this.playing || this.text === undefined) return;
      const playing = start(this.text, {
        loop: this.loop,
        autoplay: true,
        onFrame: () => this.hidePoster(),
        // both end the player: not while it is speaking
        onEnd: () => after(0, () => this.playing === playing && this.cycled()),
        onFailed: () => after(0, () => this.playing === playing && this.canvasPlayerFailed()),
      });
      this.playing = playing;
    } catch {
      if (this.state === "live") this.giveUp();
    }
  }

  private canvasPlayerFailed(): void {
    this.endPlaying();
    if (canvasPlayerState !== "untested") {
      this.giveUp();
      return;
    }
    canvasPlayerState = "unavailable";
    void this.play();
  }

  private giveUp(): void {
    this.stopLive();
    this.state = "done";
    this.onError();
    runSlotQueue();
  }

  /** Played once. A loop makes room while others wait. */
  private cycled(): void {
    if (this.state !== "live" || this.isDisposed) return;
    if (this.loop && waitingSlots.length === 0) return;
    if (this.renderer === "svg") {
      // shapes have no poster: their player stands still in its place
      this.hold(true);
      this.leaveLive();
    } else {
      const seam = this.loop ? findPoster(this.url, this.width) : undefined;
      if (seam?.isSeam) this.showPoster(seam.url);
      else this.snapshot("now");
      this.endPlaying(this.posterShown);
      this.leaveLive();
    }
    if (this.loop) {
      this.enqueue();
      return;
    }
    this.state = "done";
    runSlotQueue();
  }

  private endPlaying(replacement?: Promise<unknown>): void {
    const { playing } = this;
    this.playing = undefined;
    playing?.destroy(replacement);
  }

  private stopLive(): void {
    this.endPlaying();
    this.leaveLive();
  }

  private leaveLive(): void {
    heldSlots.delete(this);
    if (liveSlots.delete(this)) liveWeight -= this.weight;
  }

  private snapshot(when: "now" | "later" = "now"): void {
    const canvas =
      this.renderer === "canvas" && this.element.querySelector<HTMLCanvasElement>("canvas:last-of-type");
    if (!canvas || canvas.width === 0) return;
    if (when === "later") {
      makePosterLater(this.url, canvas);
      return;
    }
    const poster = makePoster(this.url, canvas, true);
    if (poster) this.showPoster(poster.url);
  }

  private showPoster(url: string): void {
    Object.assign(this.element.style, { ...POSTER_STYLE, backgroundImage: `url("${url}")` });
    const picture = new Image();
    picture.src = url;
    this.posterShown = picture.decode().then(nextFrame, () => {});
  }

  private hidePoster(): void {
    this.element.style.backgroundImage = "";
  }

  dispose(): void {
    this.isDisposed = true;
    slots.delete(this.element);
    observer.unobserve(this.element);
    const wasQueued = this.leaveQueue();
    const wasLive = this.state === "live";
    this.stopLive();
    this.state = "idle";
    this.text = undefined;
    this.hidePoster();
    if (wasLive || wasQueued) runSlotQueue();
  }
}

/** Starts those who have waited longest, as far as there is room. Lighter ones don't overtake. */
function runSlotQueue(): void {
  for (let head = waitingSlots[0]; head; head = waitingSlots[0]) {
    if (!mayStart({ slots: liveSlots.size, weight: liveWeight }, head.weight, LIMITS)) break;
    waitingSlots.shift();
    void head.start();
  }
  drawNextPoster();
}

function drawNextPoster(): void {
  if (isDrawingPoster || heldSlots.size > 0) return;
  const next = waitingSlots.find((slot) => slot.needsPoster);
  if (!next) return;
  isDrawingPoster = true;
  after(POSTER_DELAY_MS, () => {
    void next.drawPoster().then(() => {
      isDrawingPoster = false;
      drawNextPoster();
    });
  });
}

/** Stops every animation where it is, for as long as something covers the screen. */
export function holdAnimatedStickers(isHeld: boolean): void {
  if (isHeld) {
    for (const slot of liveSlots) if (slot.hold(true)) heldSlots.add(slot);
    return;
  }
  for (const slot of heldSlots) slot.hold(false);
  heldSlots.clear();
  drawNextPoster();
}

export interface OffscreenLottie {
  el: HTMLElement;
  canvas: HTMLCanvasElement;
  destroy(): void;
}

/** Plays an animation where nobody sees it, for whoever copies its frames or moves its box into view. */
export async function renderLottieOffscreen(url: string, size: number): Promise<OffscreenLottie> {
  const text = await loadTgs(url);
  const el = document.createElement("div");
  el.style.cssText = `position:fixed;left:-10000px;top:0;width:${size}px;height:${size}px;pointer-events:none`;
  document.body.append(el);
  const finish = (playing: Playing): OffscreenLottie => ({
    el,
    canvas: el.querySelector("canvas")!,
    destroy() {
      playing.destroy();
      el.remove();
    },
  });
  if (canvasPlayerState !== "unavailable") {
    const playing = await playOffscreen(el, text).catch(() => undefined);
    if (playing) {
      canvasPlayerState = "works";
      return finish(playing);
    }
    if (canvasPlayerState === "untested") canvasPlayerState = "unavailable";
  }
  try {
    const lottie = await loadLottiePlayer("canvas");
    const options = { loop: true, autoplay: true, onFrame: () => {}, onFailed: () => {} };
    return finish(playWithLottie(lottie, "canvas", el, text, options));
  } catch (error) {
    el.remove();
    throw error;
  }
}

async function playOffscreen(el: HTMLElement, text: string): Promise<Playing | undefined> {
  const Player = await loadCanvasPlayer();
  const { isShown, playing } = await firstFrame(OFFSCREEN_PATIENCE_MS, (heard) =>
    playInCanvas(Player, el, text, { loop: true, autoplay: true, ...heard }),
  );
  if (isShown) return playing;
  playing.destroy();
  return undefined;
}

/** Starts a player and waits for its first frame, its failure or the end of all patience. */
async function firstFrame(
  patienceMs: number,
  start: (heard: Pick<PlayOptions, "onFrame" | "onFailed">) => Playing,
): Promise<{ isShown: boolean; playing: Playing }> {
  let settle = (_isShown: boolean) => {};
  const settled = new Promise<boolean>((resolve) => {
    settle = resolve;
  });
  const playing = start({ onFrame: () => settle(true), onFailed: () => settle(false) });
  const stopWaiting = after(patienceMs, () => settle(false));
  const isShown = await settled;
  stopWaiting();
  return { isShown, playing };
}
