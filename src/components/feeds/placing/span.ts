import type { PostGroup } from "@/components/feeds/card";

/** Which of a feed's cards are drawn: from the first one up to, but without, the last. */
export interface Span {
  from: number;
  to: number;
}

/** A screenful; what stands above it comes with the next frames. */
const FIRST_CARDS = 8;
/** While the view is at the end, cards above are dropped beyond this number. */
const MOST_AT_END = 40;
/** New posts below what somebody reads: more than these are drawn only when they come near. */
const FEW_NEW = 10;

export const endSpan = (length: number): Span => ({ from: Math.max(0, length - FIRST_CARDS), to: length });

/** A screenful with this card in it. */
export const spanAround = (at: number, length: number): Span => ({
  from: Math.max(0, at - FIRST_CARDS / 2),
  to: Math.min(length, at + FIRST_CARDS),
});

/** The same cards after the feed has changed, and at its end the new ones. */
export function keepSpan(
  held: Span,
  before: readonly PostGroup[],
  after: readonly PostGroup[],
  isAtEnd: boolean,
): Span {
  const places = new Map(after.map(({ id }, at) => [id, at]));
  const still = before.slice(held.from, held.to).flatMap(({ id }) => places.get(id) ?? []);
  const [first] = still;
  const last = still.at(-1);
  if (first === undefined || last === undefined) return endSpan(after.length);
  if (isAtEnd) return { from: Math.max(first, after.length - MOST_AT_END), to: after.length };
  const isNewNear = held.to === before.length && after.length - last - 1 <= FEW_NEW;
  return { from: first, to: isNewNear ? after.length : last + 1 };
}
