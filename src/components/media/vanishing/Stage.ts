import { copyStill } from "@/components/kit";
import type { Point } from "@/platform/point";
import type { Play } from "./playing";

export interface Hole extends Point {
  r: number;
}
export interface Box extends Point {
  w: number;
  h: number;
}

interface CrumbOptions {
  count?: number;
  isRising?: boolean;
  /** Sideways, in pixels. */
  drift?: number;
}

const FALLING = "cubic-bezier(0.45, 0, 0.9, 0.5)";

/** What an effect plays on. Added elements are placed in the row's coordinates, and removed with the play. */
export class Stage {
  readonly row: HTMLElement;
  /** The bubble's place in the row. */
  readonly box: Box;
  /** The bubble's size before anything turns or scales it. */
  readonly w: number;
  readonly h: number;
  /** What crumbs of the bubble are made of. */
  readonly colour: string;
  #holes: Hole[] = [];

  constructor(
    private readonly play: Play,
    readonly bubble: HTMLElement,
  ) {
    this.row = play.row;
    this.box = this.placeOf(bubble);
    this.w = Math.max(1, bubble.offsetWidth);
    this.h = Math.max(1, bubble.offsetHeight);
    const { backgroundColor, color } = getComputedStyle(bubble);
    const isClear = ["", "transparent", "rgba(0, 0, 0, 0)"].includes(backgroundColor);
    this.colour = isClear ? color || "#888" : backgroundColor;
  }

  placeOf(element: Element): Box {
    const around = this.row.getBoundingClientRect();
    const { left, top, width, height } = element.getBoundingClientRect();
    return { x: left - around.left, y: top - around.top, w: width, h: height };
  }

  /** Runs the step later, unless another play has begun on the row or it was restored. */
  after(ms: number, step: () => void): void {
    setTimeout(() => this.play.isOn() && step(), ms);
  }

  /** Draws every frame from the next one on, the last with the progress 1. */
  eachFrame(ms: number, draw: (progress: number, time: number) => void, end: () => void): void {
    let start: number | undefined;
    const frame = (time: number) => {
      if (!this.play.isOn()) return;
      start ??= time;
      const progress = Math.min(1, (time - start) / ms);
      draw(progress, time);
      if (progress < 1) requestAnimationFrame(frame);
      else end();
    };
    requestAnimationFrame(frame);
  }

  /** Its last frame stays. */
  animate(
    element: Element,
    frames: Keyframe[] | PropertyIndexedKeyframes,
    ms: number,
    options: KeyframeAnimationOptions = {},
  ): Animation {
    const animation = element.animate(frames, { duration: ms, fill: "forwards", ...options });
    this.play.undo.add(() => animation.cancel());
    return animation;
  }

  /** Animates an added element, then removes it. */
  animateAway(element: Element, ...how: [Keyframe[] | PropertyIndexedKeyframes, number, string?]): void {
    const [frames, ms, easing = "linear"] = how;
    this.animate(element, frames, ms, { easing }).onfinish = () => element.remove();
  }

  /** Puts an element over the row, out of the way of everything else. */
  add<T extends HTMLElement | SVGElement>(element: T, level: number, styles: Record<string, string>): T {
    element.setAttribute("data-del-fx", "");
    element.setAttribute("aria-hidden", "true");
    Object.assign(element.style, { position: "absolute", pointerEvents: "none", zIndex: level, ...styles });
    this.row.append(element);
    this.play.undo.add(() => element.remove());
    return element;
  }

  addBlock(level: number, styles: Record<string, string>): HTMLElement {
    return this.add(document.createElement("span"), level, { display: "block", ...styles });
  }

  /** The bubble once more, exactly where it is. */
  addCopy(styles: Record<string, string> = {}): HTMLElement {
    const { x, y, w, h } = this.box;
    const place = { left: `${x}px`, top: `${y}px`, width: `${w}px`, height: `${h}px` };
    return this.add(copyStill(this.bubble), 5, {
      ...place,
      margin: "0",
      maxWidth: "none",
      boxSizing: "border-box",
      ...styles,
    });
  }

  /** Takes the bubble itself out of sight; it keeps its room. */
  hideBubble(): void {
    this.bubble.style.visibility = "hidden";
  }

  addCrumbs({ x, y }: Point, colour: string, options: CrumbOptions = {}): void {
    const { count = 4, isRising = false, drift = 0 } = options;
    for (let i = 0; i < count; i++) {
      const side = `${2 + Math.random() * (isRising ? 3 : 4)}px`;
      const crumb = this.addBlock(6, {
        left: `${x}px`,
        top: `${y}px`,
        width: side,
        height: side,
        borderRadius: Math.random() < 0.5 ? "1px" : "50%",
        background: colour,
      });
      const across = drift + (Math.random() - 0.5) * (isRising ? 30 : 46);
      const down = isRising ? -(16 + Math.random() * 34) : 30 + Math.random() * 40;
      const end = `translate(${across}px, ${down}px) rotate(${(Math.random() - 0.5) * 360}deg)`;
      this.animateAway(
        crumb,
        { transform: ["none", end], opacity: [1, 0] },
        460 + Math.random() * 260,
        isRising ? "ease-out" : FALLING,
      );
    }
  }

  addPuff(character: string, { x, y }: Point, size: number, rise: number, ms: number): void {
    const puff = this.addBlock(7, {
      left: `${x - size / 2}px`,
      top: `${y - 0.8 * size}px`,
      fontSize: `${size}px`,
      lineHeight: "1",
    });
    puff.textContent = character;
    const frames = [
      { transform: "scale(0.5)", opacity: 0 },
      { transform: "translateY(-3px) scale(1)", opacity: 1, offset: 0.3 },
      { transform: `translateY(${-rise}px) scale(0.7)`, opacity: 0 },
    ];
    this.animateAway(puff, frames, ms, "ease-out");
  }

  /** Cuts more holes into the bubble, in its own coordinates. */
  cut(holes: Hole[]): void {
    this.#holes.push(...holes);
    const mask = `url("${holeMask(this.w, this.h, this.#holes)}") 0 0 / 100% 100% no-repeat`;
    this.bubble.style.setProperty("-webkit-mask", mask);
    this.bubble.style.setProperty("mask", mask);
  }
}

/**
 * One picture with all the holes: with a mask layer for each, frames take 65 ms when several messages dissolve at once.
 * The half-transparent stroke softens their edges.
 */
function holeMask(w: number, h: number, holes: readonly Hole[]): string {
  const circles = holes
    .map(({ x, y, r }) => `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${r.toFixed(1)}"/>`)
    .join("");
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${w} ${h}" preserveAspectRatio="none">` +
    `<mask id="m"><path fill="#fff" d="M0 0h${w}v${h}H0z"/><g stroke="#000" stroke-opacity=".5" stroke-width="2">${circles}</g></mask>` +
    `<path mask="url(#m)" d="M0 0h${w}v${h}H0z"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(picture)}`;
}
