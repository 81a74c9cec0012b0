import type { Row, RowList } from "./types";

type Layer = Record<string, Row | undefined>;

/** So many changes are copied with each further one. */
const MOST_COPIED = 64;
/** What lies below a full layer is joined with it, unless it is so much larger. */
const MUCH_LARGER = 4;

const sizeOf = (layer: Layer): number => Object.keys(layer).length;

/**
 * Rows by their keys. What has changed since lies over the rows that were there before: they are its prototype, so
 * reading a row finds it wherever it lies. Copying all for each message would take the longer the more were read, 16 ms
 * for 10,000. Whoever listed the properties of such an object would miss what lies below, so nobody gets at it.
 */
export class RowsByKey {
  readonly #layer: Layer;
  readonly #below: RowsByKey | null;

  private constructor(layer: Layer, below: RowsByKey | null) {
    this.#layer = layer;
    this.#below = below;
  }

  static of = (rows: readonly Row[]): RowsByKey =>
    new RowsByKey(Object.fromEntries(rows.map((row) => [row._key, row])), null);

  get(key: string): Row | undefined {
    return this.#layer[key];
  }

  /** For whoever has just made a copy; undefined stands for a row that is gone. */
  set(key: string, row: Row | undefined): void {
    this.#layer[key] = row;
  }

  /** The same rows, to be changed. */
  copy(): RowsByKey {
    let kept: RowsByKey = this;
    if (this.#below) {
      let size = sizeOf(this.#layer);
      if (size < MOST_COPIED) {
        return new RowsByKey(Object.assign(Object.create(this.#below.#layer), this.#layer), this.#below);
      }
      for (let lower: RowsByKey | null = this.#below; lower; lower = kept.#below) {
        if (sizeOf(lower.#layer) > MUCH_LARGER * size) break;
        kept = kept.#join(lower);
        size = sizeOf(kept.#layer);
      }
    }
    return new RowsByKey(Object.create(kept.#layer), kept);
  }

  /** Of every row, as if all lay in one object: in the order in which they came. */
  keys(): string[] {
    const layers: Layer[] = [];
    for (let rows: RowsByKey | null = this; rows; rows = rows.#below) layers.unshift(rows.#layer);
    const keys = new Set(layers.flatMap(Object.keys));
    return [...keys].filter((key) => this.#layer[key]);
  }

  /** Both as one; what lies below them stays there. */
  #join(lower: RowsByKey): RowsByKey {
    const below = lower.#below;
    if (!below) return new RowsByKey({ ...lower.#layer, ...this.#layer }, null);
    return new RowsByKey(Object.assign(Object.create(below.#layer), lower.#layer, this.#layer), below);
  }
}

/** Every row that is held, also those under way that stand in no order. */
export const rowsIn = (list: Pick<RowList, "byKey"> | null | undefined): Row[] =>
  list ? list.byKey.keys().map((key) => list.byKey.get(key)!) : [];
