import { after } from "@/platform/cleanup";
import type { LottieRenderer } from "@/platform/lottie";
import { firstFrame, giveUpCanvasPlayer, loadPlayer, readyToStart, usesCanvasPlayer } from "./choice";
import { type Playing, pixelRatio } from "./players";
import { findPoster, findStoredPoster, makePoster, makePosterLater } from "./posters";
import { isAnyWaiting, joinQueue, leaveLive, leaveQueue, type Queued, runSlotQueue } from "./queue";
import { loadTgs, StickerUnreached } from "./tgs";

/** An element starts this far outside the view. */
const MARGIN = "60px";
const UNMEASURED_PX = 64;
const POSTER_PATIENCE_MS = 3000;
/** The second player takes that much longer for a frame. */
const SLOW_WEIGHT = 5;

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
  // inside a scrolling area only `scrollMargin` counts
  { rootMargin: MARGIN, scrollMargin: MARGIN } as IntersectionObserverInit,
);

export interface SlotOptions {
  loop?: boolean;
  renderer?: LottieRenderer;
  /** The animation can't be shown; later it may, where only its way here was interrupted. */
  onError: (mayCome: boolean) => void;
}

/** One animated element: plays when it is seen and its turn has come, and shows a still picture until then. */
export class LottieSlot implements Queued {
  weight = 0;
  private state: "idle" | "waiting" | "live" | "done" = "idle";
  private text: string | undefined;
  private playing: Playing | undefined;
  private isVisible = false;
  private disposed = false;
  private isLoading = false;
  /** A player has drawn here already. */
  private hasDrawn = false;
  private posterTried = false;
  private posterJob: Promise<void> | undefined;
  /** Settles when the poster is painted. */
  private posterShown: Promise<unknown> | undefined;
  private readonly loop: boolean;
  private readonly renderer: LottieRenderer;
  private readonly onError: SlotOptions["onError"];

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

  /** In device pixels. */
  private get width(): number {
    return Math.round((this.element.clientWidth || UNMEASURED_PX) * pixelRatio());
  }

  setVisible(isVisible: boolean): void {
    if (this.disposed || isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    if (isVisible) void this.want();
    else this.unwant();
  }

  private async want(): Promise<void> {
    if (this.state !== "idle" || this.isLoading) return;
    const poster = this.renderer === "canvas" && findPoster(this.url, this.width);
    if (poster) this.showPoster(poster.url);
    else if (this.renderer === "canvas") void this.showStoredPoster();
    this.isLoading = true;
    try {
      const [text] = await Promise.all([loadTgs(this.url), loadPlayer(this.renderer)]);
      this.isLoading = false;
      if (this.disposed || !this.isVisible || this.state !== "idle") return;
      this.text = text;
      this.weight = text.length * (usesCanvasPlayer(this.renderer) ? 1 : SLOW_WEIGHT);
      this.enqueue();
    } catch (error) {
      this.isLoading = false;
      if (!this.disposed) this.onError(error instanceof StickerUnreached);
    }
  }

  private async showStoredPoster(): Promise<void> {
    const poster = await findStoredPoster(this.url, this.width);
    // not after a player has drawn: the poster would show through its transparent parts
    const isBlank = !this.hasDrawn && !this.disposed && !this.element.style.backgroundImage;
    if (poster && isBlank && this.isVisible) this.showPoster(poster.url);
  }

  private enqueue(): void {
    this.state = "waiting";
    joinQueue(this);
  }

  private unwant(): void {
    if (this.state === "waiting") {
      leaveQueue(this);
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
    const isPossible = this.renderer === "canvas" && !this.posterTried && this.text !== undefined;
    return isPossible && !findPoster(this.url, this.width);
  }

  drawPoster(): Promise<void> {
    this.posterTried = true;
    const { text } = this;
    if (this.state !== "waiting" || text === undefined) return Promise.resolve();
    const job = this.drawFirstFrame(text).catch(() => {});
    this.posterJob = job;
    return job.then(() => {
      if (this.posterJob === job) this.posterJob = undefined;
    });
  }

  private async drawFirstFrame(text: string): Promise<void> {
    const start = await readyToStart(this.renderer);
    // it plays by now, or has left the view
    if (this.state !== "waiting") return;
    const drawing = await firstFrame(POSTER_PATIENCE_MS, (heard) =>
      start(this.element, text, { loop: false, autoplay: false, ...heard }),
    );
    // this slot may have been ended, and the element reused
    if (drawing.isShown && !this.disposed) this.snapshot();
    drawing.playing.destroy(this.posterShown);
  }

  start(): void {
    this.state = "live";
    if (this.hold(false)) return; // it was only paused
    void Promise.resolve(this.posterJob).then(() => this.play());
  }

  private async play(): Promise<void> {
    try {
      const start = await readyToStart(this.renderer);
      if (this.state !== "live" || this.playing || this.text === undefined) return;
      const playing = start(this.element, this.text, {
        loop: this.loop,
        autoplay: true,
        onFrame: () => this.hidePoster(),
        // a turn later: these destroy the player, which is still sending its event
        onEnd: () => after(0, () => this.playing === playing && this.cycled()),
        onSlow: () => after(0, () => this.playing === playing && this.rest()),
        onFailed: () => after(0, () => this.playing === playing && this.canvasPlayerFailed()),
      });
      this.playing = playing;
    } catch {
      if (this.state === "live") this.giveUp();
    }
  }

  private canvasPlayerFailed(): void {
    this.endPlaying();
    if (giveUpCanvasPlayer()) void this.play();
    else this.giveUp();
  }

  private giveUp(): void {
    this.stopLive();
    this.state = "done";
    this.onError(false);
    runSlotQueue();
  }

  /** After each round: what doesn't loop ends here, a loop makes room if others wait. */
  private cycled(): void {
    if (this.state !== "live" || this.disposed) return;
    if (!this.loop) {
      this.rest();
      return;
    }
    if (!isAnyWaiting()) return;
    const seam = findPoster(this.url, this.width);
    this.standStill(seam?.isSeam ? seam.url : undefined);
    this.enqueue();
  }

  /** Ends on the current frame, for good. */
  private rest(): void {
    this.standStill();
    this.state = "done";
    runSlotQueue();
  }

  /** Gives up the player, whose last frame stays as a picture. */
  private standStill(poster?: string): void {
    if (this.renderer === "svg") {
      // shapes have no poster: their player stays
      this.hold(true);
    } else {
      if (poster) this.showPoster(poster);
      else this.snapshot("now");
      this.endPlaying(this.posterShown);
    }
    leaveLive(this);
  }

  private endPlaying(replacement?: Promise<unknown>): void {
    const { playing } = this;
    this.playing = undefined;
    playing?.destroy(replacement);
  }

  private stopLive(): void {
    this.endPlaying();
    leaveLive(this);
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
    this.hasDrawn = true;
    this.element.style.backgroundImage = "";
  }

  dispose(): void {
    this.disposed = true;
    slots.delete(this.element);
    observer.unobserve(this.element);
    const wasQueued = leaveQueue(this);
    const wasLive = this.state === "live";
    this.stopLive();
    this.state = "idle";
    this.text = undefined;
    this.hidePoster();
    if (wasLive || wasQueued) runSlotQueue();
  }
}
