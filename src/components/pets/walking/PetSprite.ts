import type { PetPack } from "@/stores/pet-packs";

/** The sprite's parts, each moved in one way. */
interface SpriteParts {
  /** Goes up and down with the message. */
  tall: HTMLElement;
  /** Goes along the message's edge. */
  wide: HTMLElement;
  /** Jumps. */
  body: HTMLElement;
  /** Takes the taps. */
  touch: HTMLElement;
}

export const HOP_MS = 550;
/** Above the highest ears. */
const HEADROOM_PX = 4;

const px = (length: string): number => Number.parseFloat(length) || 0;

/** Draws a pet that stands on a point of an edge. Points are in px from the layer's corner. */
export class PetSprite {
  #y = 0;

  constructor(
    private readonly parts: SpriteParts,
    /** From the drawing's corner to where the pet stands, px. */
    private readonly feet: { x: number; y: number },
  ) {}

  static feetOf = ({ anchor: [x, y], scale }: Pick<PetPack, "anchor" | "scale">) => ({
    x: x * scale,
    y: y * scale,
  });

  /** Where the pet is seen now, also during a walk. */
  get x(): number {
    return px(getComputedStyle(this.parts.wide).translate) + this.feet.x;
  }

  get y(): number {
    return this.#y;
  }

  moveTo(x: number, ms = 0): void {
    const { style } = this.parts.wide;
    // begins where the pet is seen: it may still be walking
    if (ms > 0) style.translate = `${this.x - this.feet.x}px`;
    style.transition = `opacity 300ms${ms > 0 ? `, translate ${ms}ms linear` : ""}`;
    if (ms > 0) void this.parts.wide.offsetWidth;
    style.translate = `${Math.round(x - this.feet.x)}px`; // between two pixels it would be blurred
  }

  standAt(y: number, ms = 0): void {
    this.#y = y;
    const { style } = this.parts.tall;
    style.transition = ms > 0 ? `translate ${ms}ms ease-in-out` : "none";
    style.translate = `0 ${Math.round(y - this.feet.y)}px`;
  }

  hop(px: number): void {
    this.parts.body.animate(
      [{ transform: "none" }, { transform: `translateY(${-px}px)` }, { transform: "none" }],
      { duration: HOP_MS, easing: "ease-out" },
    );
  }

  face(isLeft: boolean): void {
    this.parts.body.style.scale = isLeft ? "-1 1" : "";
  }

  show(isShown: boolean): void {
    this.parts.wide.style.opacity = isShown ? "1" : "0";
    this.parts.touch.tabIndex = isShown ? 0 : -1;
    if (!isShown) this.takeTaps(0);
  }

  /** Takes taps up to `reach` px above the feet: all others belong to messages. */
  takeTaps(reach: number): void {
    const { style } = this.parts.touch;
    style.pointerEvents = reach > 0 ? "auto" : "none";
    if (reach <= 0) return;
    const top = Math.max(HEADROOM_PX, this.feet.y - reach);
    style.top = `${top}px`;
    style.height = `${this.feet.y - top}px`;
  }
}
