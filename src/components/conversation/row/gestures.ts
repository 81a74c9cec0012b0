import { after, Cleanup, listen } from "@/platform/cleanup";

const HOLD_MS = 450;
/** The next tap on the same row counts as a further one. */
const TAP_MS = 320;
/** Phones tell of a long press twice. */
const MENU_PAUSE_MS = 1000;
/** Touches that begin here go back to the list. */
const EDGE_PX = 32;
const FARTHEST_PX = 90;
const REPLY_PX = 45;
const FLICK = { px: 28, pxPerMs: 0.5 };
/** After a swipe the browser still reports a click. */
const CLICK_PAUSE_MS = 350;

/** One row under the finger. */
export interface PressedRow {
  key: string;
  /** Sent already: it can take a reaction. */
  isSent: boolean;
  /** Follows the finger, and goes back at 0. */
  shift(dx: number): void;
  /** Keeps the finger's moves for the row, wherever it goes. */
  capture(pointerId: number): void;
  openMenu(): void;
  reply(): void;
  react(): void;
  copy(): void;
}

export interface Press {
  pointerId: number;
  pointerType: string;
  isPrimary: boolean;
  clientX: number;
  clientY: number;
  /** Ms. */
  timeStamp: number;
}

interface Hold {
  row: PressedRow;
  start: Press;
  /** "none": whatever it becomes, it isn't one of ours. */
  swipe: "none" | "possible" | "running";
}

const NO_TAPS = { key: "", at: 0, count: 0 };

/** What fingers and pens do to rows: hold, tap twice or three times, draw aside. There is one at a time. */
export class RowGestures {
  /** Menus open in another form for fingers. */
  isTouch = false;
  #held: Hold | null = null;
  #stopWaiting = () => {};
  #taps = NO_TAPS;
  #swipedAt = Number.NEGATIVE_INFINITY;
  #menuAt = Number.NEGATIVE_INFINITY;

  down(row: PressedRow, press: Press, isOnControl = false): void {
    this.isTouch = press.pointerType !== "mouse";
    if (!this.isTouch) return;
    if (!press.isPrimary) {
      // two fingers mean something else
      this.cancel();
      return;
    }
    this.#held = { row, start: press, swipe: press.clientX < EDGE_PX ? "none" : "possible" };
    const { key, at, count } = this.#taps;
    const isFurther = !isOnControl && key === row.key && press.timeStamp - at < TAP_MS;
    this.#taps = isOnControl
      ? NO_TAPS
      : { key: row.key, at: press.timeStamp, count: isFurther ? count + 1 : 1 };
    this.#stopWaiting();
    if (!isFurther) this.#stopWaiting = after(HOLD_MS, () => this.#hold(row, press.timeStamp + HOLD_MS));
    else if (count === 1) {
      if (row.isSent) row.react();
    } else {
      row.copy();
      this.#taps = NO_TAPS;
    }
  }

  move({ pointerId, clientX, clientY }: Press): void {
    const held = this.#held;
    if (held?.start.pointerId !== pointerId) return;
    const dx = clientX - held.start.clientX;
    const [across, along] = [Math.abs(dx), Math.abs(clientY - held.start.clientY)];
    if (held.swipe !== "running") {
      const isAcross = across > 8 && across >= 0.8 * along;
      if ((along > 10 && along > 1.25 * across) || (isAcross && held.swipe === "none")) this.cancel();
      if (!isAcross || this.#held !== held) return;
      held.swipe = "running";
      this.#stopWaiting();
      this.#taps = NO_TAPS;
      held.row.capture(pointerId);
    }
    held.row.shift(Math.max(-FARTHEST_PX, Math.min(FARTHEST_PX, dx)));
  }

  up({ pointerId, clientX, timeStamp }: Press): void {
    this.#stopWaiting();
    const held = this.#held;
    if (held?.start.pointerId !== pointerId) return;
    this.#held = null;
    if (held.swipe !== "running") return;
    const { row, start } = held;
    const distance = Math.abs(clientX - start.clientX);
    const speed = distance / Math.max(1, timeStamp - start.timeStamp);
    this.#swipedAt = timeStamp;
    row.shift(0);
    if (distance > REPLY_PX || (distance > FLICK.px && speed > FLICK.pxPerMs)) row.reply();
  }

  cancel = (): void => {
    this.#stopWaiting();
    if (this.#held?.swipe === "running") this.#held.row.shift(0);
    this.#held = null;
    // two quick scrolls are no double tap
    this.#taps = NO_TAPS;
  };

  hasJustSwiped = (timeStamp: number): boolean => timeStamp - this.#swipedAt < CLICK_PAUSE_MS;

  /** Whether a wish for the menu is the one that a long press has answered already. */
  isRepeated = (timeStamp: number): boolean => timeStamp - this.#menuAt < MENU_PAUSE_MS;

  #hold(row: PressedRow, at: number): void {
    this.#menuAt = at;
    this.#taps = NO_TAPS;
    this.#held = null;
    swallowClick();
    row.openMenu();
  }
}

/** After a long press: lifting the finger must not press what lies under it by then. */
export function swallowClick(): void {
  if (typeof window === "undefined") return;
  const stop = listen(
    window,
    "click",
    (event) => {
      event.preventDefault();
      event.stopPropagation();
    },
    { capture: true },
  );
  const lifted = new Cleanup();
  const end = () => {
    lifted.run();
    after(50, stop);
  };
  for (const type of ["pointerup", "pointercancel"]) lifted.add(listen(window, type, end, { capture: true }));
}

/** Shared by all rows: a tap on one ends the count of another's. */
export const gestures = new RowGestures();
