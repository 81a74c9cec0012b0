import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import {
  effectiveNavAnimation,
  FEED_READY_WAIT_MS,
  NAV_ANIMATION_PARAMS,
  type NavAnimationParams,
  type PaneState,
  RESTING_PANE,
} from "@/platform/motion";
import { createStore } from "@/platform/store";

/** Some animations never end, as in a hidden page: this long after their time they count as over. */
const SETTLE_GRACE_MS = 200;

interface PaneStage {
  /** The open chat's pane covers the list, which needn't be drawn. */
  isSettled: boolean;
  /** The chat that was closed, while its pane is still sliding away. */
  closingId: string | null;
}

/** How one element moves. If it is moving already, it goes on from where it is. */
interface Way {
  element: HTMLElement | null | undefined;
  from: PaneState;
  to: PaneState;
}
const reverse = (ways: readonly Way[]): Way[] =>
  ways.map(({ element, from, to }) => ({ element, from: to, to: from }));
type Pace = Pick<NavAnimationParams, "ms" | "ease">;

/** The chosen animation's numbers; none where panes take the ordinary transition of screens, or no motion. */
export function paneAnimation(): NavAnimationParams | undefined {
  const mode = effectiveNavAnimation();
  return mode === "classic" || mode === "off" ? undefined : NAV_ANIMATION_PARAMS[mode];
}

/** The same properties at their resting values. */
const restOf = (state: PaneState): PaneState => ({
  ...(state.transform && { transform: RESTING_PANE.transform }),
  ...(state.opacity !== undefined && { opacity: RESTING_PANE.opacity }),
});

function currentState(element: HTMLElement, like: PaneState): PaneState {
  const { transform, opacity } = getComputedStyle(element);
  return {
    ...(like.transform && { transform }),
    ...(like.opacity !== undefined && { opacity: Number(opacity) }),
  };
}

/** How chats come over the list and leave it on narrow screens: the elements, what runs, and what to draw meanwhile. */
export class PaneMotion {
  readonly stage = createStore<PaneStage>({ isSettled: false, closingId: null });
  /** Darkens what lies behind. */
  dim: HTMLElement | null = null;

  #panes = new Map<string, HTMLElement>();
  #behind = new Set<HTMLElement>();
  #openId: string | null;
  #running: Animation[] = [];
  /** Timers and listeners of the current movement. */
  #waiting = new Cleanup();
  /** Chats whose feed has been shown: as long as their window is kept, they can slide in without waiting. */
  #ready = new Set<string>();
  #isSwiping = false;
  #isSwipedAway = false;

  constructor(openId: string | null) {
    this.#openId = openId;
    this.stage.set({ isSettled: openId !== null, closingId: null });
  }

  /** For what lies behind the panes and moves as one: the list, and the bar over it. A ref. */
  readonly holdBehind = (element: HTMLElement | null) => {
    if (!element) return;
    this.#behind.add(element);
    return () => void this.#behind.delete(element);
  };

  holdPane(id: string, element: HTMLElement | null) {
    if (!element) return;
    this.#panes.set(id, element);
    return () => void this.#panes.delete(id);
  }

  paneOf = (id: string): HTMLElement | undefined => this.#panes.get(id);
  isBehind = (element: Element | null): boolean => [...this.#behind].some((layer) => layer.contains(element));

  /** Listens until undone, which also ends whatever moves. */
  start(): () => void {
    const stopListening = on("velk:feed-ready", ({ chatId }) => this.#ready.add(String(chatId)));
    return () => {
      stopListening();
      this.#cancel();
    };
  }

  /** The page shows another chat, or none; `keptIds` are the chats whose windows stay mounted. */
  follow(openId: string | null, keptIds: readonly string[]): void {
    for (const id of this.#ready) if (!keptIds.includes(id)) this.#ready.delete(id);
    const previousId = this.#openId;
    if (openId === previousId) return;
    this.#openId = openId;
    if (openId === null) this.#close(previousId!);
    else if (previousId === null) this.#open(openId);
    else this.#settle();
  }

  #open(id: string): void {
    const params = paneAnimation();
    if (!params) {
      this.#settle();
      return;
    }
    const play = this.#prepare(this.#ways(id, params), params, () => this.#settle());
    this.stage.set({ isSettled: false, closingId: null });
    const begin = () => {
      this.#stopWaiting();
      play();
      this.#waiting.add(after(params.ms + SETTLE_GRACE_MS, () => !this.#isSwiping && this.#settle()));
    };
    if (this.#ready.has(id)) begin();
    else this.#whenFeedReady(id, () => this.#afterFrames(1, begin));
  }

  #close(id: string): void {
    const params = paneAnimation();
    const isOut = this.#isSwipedAway || !params;
    this.#isSwiping = false;
    this.#isSwipedAway = false;
    this.stage.set({ isSettled: false, closingId: isOut ? null : id });
    if (isOut) {
      this.#stopWaiting();
      this.#cancelSoon();
      return;
    }
    const play = this.#prepare(reverse(this.#ways(id, params)), { ...params, ...params.close }, () => {
      this.stage.set({ isSettled: false, closingId: null });
      this.#cancelSoon();
    });
    // the list must be drawn before it moves
    this.#afterFrames(2, play);
  }

  /** From the list to the open chat. */
  #ways(id: string, { chat, list, dim }: NavAnimationParams): Way[] {
    return [
      { element: this.#panes.get(id), from: chat, to: restOf(chat) },
      ...[...this.#behind].map((element) => ({ element, from: restOf(list), to: list })),
      { element: this.dim, from: { opacity: 0 }, to: { opacity: dim } },
    ];
  }

  /** A finger draws the open chat aside; false when none is open. */
  startSwipe(): boolean {
    const params = paneAnimation();
    if (!params || !this.#openId) return false;
    this.#cancel();
    this.#isSwiping = true;
    this.#prepare(reverse(this.#ways(this.#openId, params)), { ms: 1, ease: "linear" });
    this.stage.set({ isSettled: false, closingId: null });
    return true;
  }

  /** `share` of the way out, 0 to 1. */
  swipeTo(share: number): void {
    for (const animation of this.#running) animation.currentTime = share;
  }

  /** The finger lets go: the pane goes on out, or back to its place. */
  endSwipe(isClosing: boolean, ms: number, close: () => void): void {
    const params = paneAnimation();
    if (!params || !this.#openId || !this.#isSwiping) return;
    const ways = this.#ways(this.#openId, params);
    const play = this.#prepare(isClosing ? reverse(ways) : ways, { ms, ease: params.ease }, () => {
      this.#isSwiping = false;
      this.#isSwipedAway = isClosing;
      if (isClosing) close();
      else this.#settle();
    });
    play();
  }

  #settle(): void {
    this.#isSwiping = false;
    this.stage.set({ isSettled: this.#openId !== null, closingId: null });
    this.#cancel();
  }

  /** Creates the animations at their first frame; gives what starts them. */
  #prepare(ways: readonly Way[], { ms, ease }: Pace, onEnd?: () => void): () => void {
    const moving = new Set(this.#running.map(({ effect }) => (effect as KeyframeEffect).target));
    const frames = ways.flatMap(({ element, from, to }) => {
      if (!element || Object.keys(to).length === 0) return [];
      return [{ element, frames: [moving.has(element) ? currentState(element, to) : from, to] }];
    });
    this.#cancel();
    this.#running = frames.map(({ element, frames }) => {
      const animation = element.animate(frames as Keyframe[], { duration: ms, easing: ease, fill: "both" });
      animation.pause();
      return animation;
    });
    const [first] = this.#running;
    if (first && onEnd) first.onfinish = onEnd;
    return () => {
      for (const animation of this.#running) animation.play();
    };
  }

  #whenFeedReady(id: string, act: () => void): void {
    const actOnce = () => {
      this.#stopWaiting();
      act();
    };
    this.#waiting.add(on("velk:feed-ready", ({ chatId }) => String(chatId) === id && actOnce()));
    this.#waiting.add(after(FEED_READY_WAIT_MS, actOnce));
  }

  #afterFrames(count: number, act: () => void): void {
    const request = requestAnimationFrame(() => (count > 1 ? this.#afterFrames(count - 1, act) : act()));
    this.#waiting.add(() => cancelAnimationFrame(request));
  }

  /** Cancels the finished animations, which still hold their elements in place, once the page is drawn without them. */
  #cancelSoon(): void {
    this.#afterFrames(2, () => this.#cancel());
  }

  #stopWaiting(): void {
    this.#waiting.run();
  }

  #cancel(): void {
    this.#stopWaiting();
    for (const animation of this.#running.splice(0)) animation.cancel();
  }
}
