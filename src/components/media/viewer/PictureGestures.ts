import { isMotionReduced } from "@/platform/motion";
import { limit, middleOf, type Placement, pinchDistance, zoomAbout } from "@/platform/pictures";
import type { Point } from "@/platform/point";
import { createStore } from "@/platform/store";

const MAX_SCALE = 5;
const DOUBLE_TAP_SCALE = 2.5;
/** Zoomed out to less than this by the wheel, the picture becomes whole again. */
const SNAP_SCALE = 1.02;
const WHEEL_SPEED = 0.0025;

/** In pixels: a longer move is no tap, and from the second length on a drag has its direction. */
const TAP_SLACK = 6;
const AXIS_SLACK = 10;
const DOUBLE_TAP_MS = 300;
const DOUBLE_TAP_SLACK = 30;
/** A little less than a double tap may take, so that a single one isn't answered late. */
const SINGLE_TAP_MS = 280;

export const SLIDE_MS = 240;

interface Size {
  width: number;
  height: number;
}

/** Where everything is drawn right now. */
export interface View {
  picture: Placement;
  /** How far the row of pictures is moved sideways. */
  strip: number;
  /** How far the picture is dragged down, on its way out. */
  drop: number;
  /** Moves with the finger, back into its place, or on to the next picture. */
  motion: "follow" | "settle" | "slide";
}

const WHOLE: Placement = { scale: 1, x: 0, y: 0 };
const RESTING: View = { picture: WHOLE, strip: 0, drop: 0, motion: "follow" };

/** Towards the next picture or the previous one. */
export type Step = 1 | -1;

/** Whether a drag of so many pixels down, in so many ms, closes the viewer. */
const closesViewer = (down: number, ms: number): boolean =>
  down > 110 || (down > 40 && down / Math.max(1, ms) > 0.6);

/** Whether a drag of so many pixels sideways, in so many ms, turns to another picture. */
const turnsPicture = (across: number, ms: number): boolean =>
  Math.abs(across) >= 60 || (Math.abs(across) > 35 && Math.abs(across) / Math.max(1, ms) > 0.5);

/** What the gestures ask and tell. */
export interface ViewerSide {
  measure(): { area: Size; picture: Size };
  hasNeighbour(step: Step): boolean;
  turn(step: Step): void;
  tap(isOnPicture: boolean): void;
  /** Takes a double tap on the picture; false leaves it to the zoom. */
  doubleTap(point: Point): boolean;
  close(): void;
}

interface Pinch {
  distance: number;
  middle: Point;
  from: Placement;
}

interface Drag {
  start: Point;
  from: Placement;
  startedAt: number;
  by: Point;
  hasMoved: boolean;
  /** "within": along a strip that is longer than the screen, up to its end. */
  axis: "across" | "down" | "within" | null;
}

/** Turns fingers, mouse and wheel into a view. Points are measured from the middle of the area, times in ms. */
export class PictureGestures {
  readonly view = createStore(RESTING);
  #pointers = new Map<number, Point>();
  #pinch: Pinch | null = null;
  #drag: Drag | null = null;
  #lastTap: { point: Point; time: number } | null = null;
  #tapTimer: ReturnType<typeof setTimeout> | undefined;
  #slideTimer: ReturnType<typeof setTimeout> | undefined;

  /** Replaced with every render, so that a running gesture calls the current functions. */
  constructor(public viewer: ViewerSide) {}

  /** For another picture: shows it whole and in the middle. Fingers that came down while it slid in go on with it. */
  reset(): void {
    this.#endSlide();
    for (const gesture of [this.#drag, this.#pinch]) if (gesture) gesture.from = WHOLE;
    this.view.set(RESTING);
  }

  /** The area or the picture has another size. */
  refit(): void {
    this.#show({ picture: this.#clamp(this.view.get().picture) });
  }

  stop(): void {
    this.forgetTap();
    this.#endSlide();
  }

  /** Drops a tap that waits to count as a single one. */
  forgetTap(): void {
    clearTimeout(this.#tapTimer);
  }

  get isSliding(): boolean {
    return this.#slideTimer !== undefined;
  }

  down(id: number, point: Point, time: number): void {
    this.#pointers.set(id, point);
    const { picture } = this.view.get();
    if (this.#pointers.size === 1) {
      const by = { x: 0, y: 0 };
      this.#drag = { start: point, from: picture, startedAt: time, by, hasMoved: false, axis: null };
    } else if (this.#pointers.size === 2) {
      const [one, other] = this.#firstTwo();
      this.#pinch = { distance: pinchDistance(one, other), middle: middleOf(one, other), from: picture };
      this.#drag = null;
      clearTimeout(this.#tapTimer);
      if (!this.isSliding) this.#show({ drop: 0, strip: 0, motion: "settle" });
    }
  }

  move(id: number, point: Point): void {
    if (!this.#pointers.has(id)) return;
    this.#pointers.set(id, point);
    if (this.#pinch && this.#pointers.size >= 2) this.#movePinch(this.#pinch);
    else if (this.#drag) this.#moveDrag(this.#drag, point);
  }

  up(id: number, time: number): void {
    const point = this.#pointers.get(id);
    if (!point) return;
    this.#pointers.delete(id);
    if (this.#pointers.size < 2) this.#pinch = null;
    // a finger left over from a pinch neither drags nor taps
    if (this.#pointers.size > 0) return;
    const drag = this.#drag;
    this.#drag = null;
    if (!drag) return;
    this.#finish(drag, time - drag.startedAt);
    if (!drag.hasMoved) this.#tap(point, time);
  }

  wheel(point: Point, delta: number): void {
    const { picture } = this.view.get();
    const scale = picture.scale * Math.exp(-WHEEL_SPEED * delta);
    this.#show({
      picture: scale <= SNAP_SCALE ? WHOLE : this.#zoom(point, picture, scale),
      motion: "settle",
    });
  }

  #endSlide(): void {
    clearTimeout(this.#slideTimer);
    this.#slideTimer = undefined;
  }

  #show(change: Partial<View>): void {
    this.view.set((view) => ({ ...view, ...change }));
  }

  #firstTwo(): [Point, Point] {
    return [...this.#pointers.values()].slice(0, 2) as [Point, Point];
  }

  #zoom(point: Point, from: Placement, scale: number): Placement {
    return this.#clamp(zoomAbout(point, from, limit(scale, 1, MAX_SCALE)));
  }

  /** No margin beside a zoomed picture, and a whole one stays in the middle. */
  #clamp({ scale, x, y }: Placement): Placement {
    const { area, picture } = this.viewer.measure();
    const across = Math.max(0, (picture.width * scale - area.width) / 2);
    const down = Math.max(0, (picture.height * scale - area.height) / 2);
    return { scale, x: limit(x, -across, across), y: limit(y, -down, down) };
  }

  #isOnPicture(point: Point): boolean {
    const { width, height } = this.viewer.measure().picture;
    const { scale, x, y } = this.view.get().picture;
    return Math.abs(point.x - x) <= (width * scale) / 2 && Math.abs(point.y - y) <= (height * scale) / 2;
  }

  #movePinch({ distance, middle, from }: Pinch): void {
    const [one, other] = this.#firstTwo();
    const now = middleOf(one, other);
    const zoomed = this.#zoom(middle, from, (from.scale * pinchDistance(one, other)) / distance);
    const moved = { ...zoomed, x: zoomed.x + now.x - middle.x, y: zoomed.y + now.y - middle.y };
    this.#show({ picture: this.#clamp(moved), motion: "follow" });
  }

  #moveDrag(drag: Drag, point: Point): void {
    const by = { x: point.x - drag.start.x, y: point.y - drag.start.y };
    const distance = Math.hypot(by.x, by.y);
    drag.by = by;
    drag.hasMoved ||= distance > TAP_SLACK;
    const { from } = drag;
    const moved = this.#clamp({ ...from, x: from.x + by.x, y: from.y + by.y });
    if (from.scale > 1) {
      this.#show({ picture: moved, motion: "follow" });
      return;
    }
    if (this.isSliding) return;
    if (distance > AXIS_SLACK && !drag.axis) {
      const isDown = Math.abs(by.y) > Math.abs(by.x);
      const hasRoom = isDown ? moved.y !== from.y : moved.x !== from.x;
      drag.axis = hasRoom ? "within" : isDown ? "down" : "across";
    }
    if (drag.axis === "within") this.#show({ picture: moved, motion: "follow" });
    if (drag.axis === "down") this.#show({ drop: Math.max(0, by.y), motion: "follow" });
    if (drag.axis === "across") {
      const isOpen = this.viewer.hasNeighbour(by.x < 0 ? 1 : -1);
      this.#show({ strip: isOpen ? by.x : by.x / 3, motion: "follow" });
    }
  }

  #finish({ axis, by }: Drag, ms: number): void {
    if (!axis || axis === "within" || this.isSliding) return;
    const step = by.x < 0 ? 1 : -1;
    if (axis === "down" && closesViewer(by.y, ms)) this.viewer.close();
    else if (axis === "across" && this.viewer.hasNeighbour(step) && turnsPicture(by.x, ms)) this.#slide(step);
    else this.#show({ drop: 0, strip: 0, motion: "settle" });
  }

  #slide(step: Step): void {
    this.#show({ strip: -step * this.viewer.measure().area.width, motion: "slide" });
    const ms = isMotionReduced() ? 0 : SLIDE_MS;
    this.#slideTimer = setTimeout(() => {
      this.#endSlide();
      this.viewer.turn(step);
    }, ms);
  }

  #tap(point: Point, time: number): void {
    const last = this.#lastTap;
    const isSecond =
      last !== null &&
      time - last.time < DOUBLE_TAP_MS &&
      Math.hypot(point.x - last.point.x, point.y - last.point.y) < DOUBLE_TAP_SLACK;
    clearTimeout(this.#tapTimer);
    const isOnPicture = this.#isOnPicture(point);
    if (!isSecond) {
      this.#lastTap = { point, time };
      this.#tapTimer = setTimeout(() => this.viewer.tap(isOnPicture), SINGLE_TAP_MS);
      return;
    }
    this.#lastTap = null;
    if (!isOnPicture || this.viewer.doubleTap(point)) return;
    const { picture } = this.view.get();
    const next = picture.scale > 1 ? WHOLE : this.#zoom(point, picture, DOUBLE_TAP_SCALE);
    this.#show({ picture: next, motion: "settle" });
  }
}
