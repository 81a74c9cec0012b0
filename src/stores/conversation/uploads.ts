import { createStore, useStore } from "@/platform/store";
import type { Row } from "./types";

type Uploading = Pick<Row, "_key" | "delivery">;

/** Percent uploaded, by row key. Apart from the list, which would be copied for each percent. */
const percents = createStore<ReadonlyMap<string, number>>(new Map());

export const notePercent = (key: string, percent: number): void =>
  percents.set((held) => new Map(held).set(key, percent));

export const forgetPercent = (key: string): void =>
  percents.set((held) => new Map([...held].filter(([each]) => each !== key)));

/** The rows with their current upload progress. */
export function useUploads<Item extends Uploading>(rows: readonly Item[]): readonly Item[] {
  const isUploading = rows.some(({ delivery }) => delivery && "percent" in delivery);
  const known = useStore(percents, (held) => (isUploading ? held : null));
  if (!known) return rows;
  return rows.map((row) => {
    const percent = known.get(row._key);
    const hasPercent = percent !== undefined && row.delivery && "percent" in row.delivery;
    return hasPercent ? { ...row, delivery: { ...row.delivery, percent } } : row;
  });
}
