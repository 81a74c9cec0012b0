import type { EffectKind } from "@/server/api/records";

export interface Size {
  width: number;
  height: number;
}

/** One copy on its way over the screen: its place is its top left corner, in pixels of the window. */
export interface EffectPiece {
  id: number;
  startMs: number;
  x: number;
  y: number;
  w: number;
  h: number;
  /** How many times a text is enlarged; pictures fill their box. */
  k?: number;
  /** Degrees. */
  rot: number;
}

export interface EffectPlan {
  pieces: readonly EffectPiece[];
  /** When a light tap is felt, ms. */
  taps: readonly number[];
  /** When everything begins to fade; without it each copy ends by itself. */
  fadeAtMs?: number;
  endAtMs: number;
}

export const EFFECT_CONSTANTS = {
  /** How long the copy moves; the layer stays a little longer. */
  screamMs: 1600,
  rageMs: 2300,
  /** The effect waits no longer than this for its picture, which then appears in the middle of it. */
  mediaWaitMs: 2500,
  burstCopies: 20,
  burstGapsMs: [0, 1000, 520, 360, 270, 210, 170, 140, 120, 105, 95],
  laterBurstGapMs: 85,
  rainDrops: 24,
} as const;
export const FADE_MS = 900;
const END_MARGIN_MS = 100;

const BURST_FADES_AFTER_MS = 700;
/** The big copy is one of these: not among the first, nor the last. */
const BIG_FROM = 8;
const BIG_TO = 15;

const RAIN_COLUMNS = 16;
const RAIN_FADES_AFTER_MS = 2200;
/** When a drop has landed. */
const LANDED_AFTER_MS = 620;
const HIGHEST_PILE = 0.55;

/** A short text is enlarged no more than one of this width. */
const NARROWEST_TEXT_PX = 120;
/** Text shrinks to half its size at most, to stay readable. Larger copies shrink less, so that they still stand out. */
const SMALLEST_TEXT = 0.5;
const LARGER_BY_PX = 1 / 400;
const WIDEST_TEXT = 0.92;
const HIGHEST_TEXT = 0.7;

type Random = () => number;
type Box = Pick<EffectPiece, "w" | "h" | "k">;

const enlarge = ({ width, height }: Size, most: number, room: Size): Box => {
  const k = Math.min(most, (WIDEST_TEXT * room.width) / width, (HIGHEST_TEXT * room.height) / height);
  return { w: width * k, h: height * k, k };
};

const shorterSide = ({ width, height }: Size): number => Math.min(width, height);

/** `text` is the size of the text that flies; pictures have none and are square. */
export class EffectPlanner {
  constructor(
    private readonly room: Size,
    private readonly text: Size | null,
    private readonly random: Random = Math.random,
  ) {}

  plan(kind: EffectKind): EffectPlan {
    switch (kind) {
      case "burst":
        return this.#burst();
      case "rain":
        return this.#rain();
      case "scream":
        return { pieces: [this.#centred(2.5)], taps: [], endAtMs: EFFECT_CONSTANTS.screamMs + END_MARGIN_MS };
      case "rage":
        return { pieces: [this.#centred(1.9)], taps: [], endAtMs: EFFECT_CONSTANTS.rageMs + END_MARGIN_MS };
    }
  }

  /** From `least` to less than `least + spread`. */
  #any = (least: number, spread: number): number => Math.round(least + this.random() * spread);

  #box(px: number): Box {
    if (!this.text) return { w: px, h: px };
    const byWidth = px / Math.max(this.text.width, NARROWEST_TEXT_PX);
    return enlarge(this.text, Math.max(byWidth, SMALLEST_TEXT + px * LARGER_BY_PX), this.room);
  }

  #centred(strength: number): EffectPiece {
    const side = Math.round(shorterSide(this.room) * 0.9 * Math.min(1, strength / 2.5));
    const box = this.text ? enlarge(this.text, strength, this.room) : { w: side, h: side };
    const x = Math.round((this.room.width - box.w) / 2);
    const y = Math.round((this.room.height - box.h) / 2);
    return { id: 0, startMs: 0, x, y, ...box, rot: 0 };
  }

  #burst(): EffectPlan {
    const { width, height } = this.room;
    const bigOne = BIG_FROM + Math.floor(this.random() * (BIG_TO - BIG_FROM + 1));
    let startMs = 0;
    const pieces = Array.from({ length: EFFECT_CONSTANTS.burstCopies }, (_, id): EffectPiece => {
      startMs += EFFECT_CONSTANTS.burstGapsMs[id] ?? EFFECT_CONSTANTS.laterBurstGapMs;
      const box = this.#box(id === bigOne ? Math.round(shorterSide(this.room) * 0.95) : this.#any(90, 150));
      const x = this.#any(0, Math.max(0, width - box.w));
      const y = this.#any(0, Math.max(0, height - box.h));
      return { id, startMs, x, y, ...box, rot: this.#any(-25, 50) };
    });
    return toFade(
      pieces,
      pieces.map((piece) => piece.startMs),
      BURST_FADES_AFTER_MS,
    );
  }

  /** Each drop lands on what lies below it. */
  #rain(): EffectPlan {
    const { width, height } = this.room;
    const piles = new Array<number>(RAIN_COLUMNS).fill(0);
    const columnAt = (x: number) =>
      Math.min(RAIN_COLUMNS - 1, Math.max(0, Math.floor((x / width) * RAIN_COLUMNS)));
    let startMs = 0;
    const pieces = Array.from({ length: EFFECT_CONSTANTS.rainDrops }, (_, id): EffectPiece => {
      if (id > 0) startMs += Math.max(70, 190 - 6 * id);
      const box = this.#box(this.#any(40, 80));
      const x = this.#any(0, Math.max(0, width - box.w));
      const [first, last] = [columnAt(x), columnAt(x + box.w)];
      const pile = Math.max(...piles.slice(first, last + 1));
      const y = Math.max(HIGHEST_PILE * height, height - pile - 0.85 * box.h);
      for (let at = first; at <= last; at++) piles[at] = Math.max(piles[at]!, height - y - 0.5 * box.h);
      return { id, startMs, x, y, ...box, rot: this.#any(-35, 70) };
    });
    const landings = pieces.filter(({ id }) => id % 3 === 0).map((drop) => drop.startMs + LANDED_AFTER_MS);
    return toFade(pieces, landings, RAIN_FADES_AFTER_MS);
  }
}

function toFade(pieces: readonly EffectPiece[], taps: readonly number[], afterLastMs: number): EffectPlan {
  const fadeAtMs = pieces.at(-1)!.startMs + afterLastMs;
  return { pieces, taps, fadeAtMs, endAtMs: fadeAtMs + FADE_MS + END_MARGIN_MS };
}
