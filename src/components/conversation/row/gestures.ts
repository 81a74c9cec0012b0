import { after, Cleanup, listen } from "@/platform/cleanup";

const HOLD_MS = 450;
/** The next tap on the same row counts as a further one. */
const TAP_MS = 320;
/** The longest time between the presses of a double click, as systems count it. */
const DOUBLE_CLICK_MS = 600;
/** Phones also raise `contextmenu` for a long press that has opened the menu already. */
const MENU_PAUSE_MS = 1000;
/** A touch that begins this close to the left edge swipes back to the chat list. */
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
  /** "none": this press can't become a swipe. */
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
  #clicks = NO_TAPS;
  #swipedAt = Number.NEGATIVE_INFINITY;
  #menuAt = Number.NEGATIVE_INFINITY;

  /** A control in the row can be held and drawn aside like the rest of it, but its taps are its own. */
  down(row: PressedRow, press: Press, isOnControl = false): void {
    this.isTouch = press.pointerType !== "mouse";
    if (!this.isTouch) {
      this.#clicks = this.#count(this.#clicks, DOUBLE_CLICK_MS, row.key, press.timeStamp, isOnControl);
      return;
    }
    if (!press.isPrimary) {
      // two fingers mean something else
      this.cancel();
      return;
    }
    this.#held = { row, start: press, swipe: press.clientX < EDGE_PX ? "none" : "possible" };
    this.#taps = this.#count(this.#taps, TAP_MS, row.key, press.timeStamp, isOnControl);
    const { count } = this.#taps;
    this.#stopWaiting();
    if (count < 2) this.#stopWaiting = after(HOLD_MS, () => this.#hold(row, press.timeStamp + HOLD_MS));
    else if (count === 2) {
      if (row.isSent) row.react();
    } else {
      row.copy();
      this.#taps = NO_TAPS;
    }
  }

  #count({ key, at, count }: typeof NO_TAPS, mostMs: number, row: string, now: number, isOnControl: boolean) {
    if (isOnControl) return NO_TAPS;
    return { key: row, at: now, count: key === row && now - at < mostMs ? count + 1 : 1 };
  }

  /** A browser's double click also counts a first click on something that has gone since. */
  isDoubleClick = (key: string): boolean => this.#clicks.key === key && this.#clicks.count > 1;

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

  /** Whether this `contextmenu` event belongs to a long press that has opened the menu already. */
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
  const swallowing = new Cleanup();
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  swallowing.add(listen(window, "click", swallow, { capture: true }));
  const lifted = new Cleanup();
  const end = () => {
    lifted.run();
    swallowing.add(after(50, () => swallowing.run()));
    // the click of a new press is meant
    swallowing.add(listen(window, "pointerdown", () => swallowing.run(), { capture: true }));
  };
  for (const type of ["pointerup", "pointercancel"]) lifted.add(listen(window, type, end, { capture: true }));
}

/** Shared by all rows: a tap on one ends the count of another's. */
export const gestures = new RowGestures();
