import type { MediaItem } from "./AlbumTile";

/** The rows of an album in a post: twos first where threes don't fit evenly, never a single one below others. */
export function albumRowSizes(count: number): number[] {
  if (count <= 3) return [count];
  if (count === 4) return [2, 2];
  const twos = { 0: 0, 1: 2, 2: 1 }[count % 3] ?? 0;
  return [...Array<number>(twos).fill(2), ...Array<number>((count - 2 * twos) / 3).fill(3)];
}

const isPortrait = ({ dims }: MediaItem): boolean => dims != null && dims.h > dims.w;

/** Width to height of the cells of one row. */
export function cellRatio(row: readonly MediaItem[]): string {
  if (row.length === 1) return "4 / 3";
  return row.length === 2 && row.every(isPortrait) ? "4 / 5" : "1 / 1";
}
