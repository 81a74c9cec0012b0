import type { Row, RowList } from "./types";

type Layer = Record<string, Row | undefined>;

/** The top layer takes this many rows: all of them are copied with each further change. */
const MOST_COPIED = 64;
/** A full layer is joined with the one below, unless that is this many times larger. */
const MUCH_LARGER = 4;

const sizeOf = (layer: Layer): number => Object.keys(layer).length;

/**
 * Rows by their keys. Changes lie in a layer over the older rows, which are its prototype: reading a row finds it in
 * any layer. Copying all rows for each message took 16 ms for 10,000. The layers stay private: listing the properties
 * of one would miss the rows below.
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

  /** Only on a fresh `copy()`, which nobody else reads yet. undefined removes the row. */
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

  /** Joins two layers; the ones below stay as they are. */
  #join(lower: RowsByKey): RowsByKey {
    const below = lower.#below;
    if (!below) return new RowsByKey({ ...lower.#layer, ...this.#layer }, null);
    return new RowsByKey(Object.assign(Object.create(below.#layer), lower.#layer, this.#layer), below);
  }
}

/** Every row that is held, also those under way that stand in no order. */
export const rowsIn = (list: Pick<RowList, "byKey"> | null | undefined): Row[] =>
  list ? list.byKey.keys().map((key) => list.byKey.get(key)!) : [];
