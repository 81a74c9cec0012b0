import type { PlayerState } from "./state";

/** What has played in this round of a shuffled queue. */
export const played = new Set<number>();

/** The item after the current one; null where the queue ends. */
export function nextQueueIndex(
  { queue, index, shuffle, repeat }: Pick<PlayerState, "queue" | "index" | "shuffle" | "repeat">,
  random: () => number = Math.random,
): number | null {
  const last = queue.length - 1;
  if (last < 0) return null;
  // voice messages play in their order and once, whatever shuffle and repeat say
  if (queue.every(({ kind }) => kind === "voice")) return index < last ? index + 1 : null;
  if (!shuffle) return index < last ? index + 1 : repeat === "all" ? 0 : null;

  played.add(index);
  const left = () => [...queue.keys()].filter((candidate) => !played.has(candidate));
  let candidates = left();
  if (candidates.length === 0) {
    played.clear();
    played.add(index);
    candidates = left();
  }
  if (candidates.length === 0) return repeat === "off" ? null : index;
  return candidates[Math.floor(random() * candidates.length)]!;
}
