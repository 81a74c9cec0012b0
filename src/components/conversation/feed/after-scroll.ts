/** Closer to its end than this the view follows the newest message again. */
const NEAR_END_PX = 80;

export interface Scrolled {
  /** From the newest message, px. */
  distance: number;
  /** There is nothing newer, neither on the page nor on the server. */
  endsWithNewest: boolean;
  isPinned: boolean;
  isByUser: boolean;
  /** The page itself is scrolling, not the user. */
  isGuarded: boolean;
}

/** Whether the view follows the newest message after it has been scrolled; "back" when nobody meant to leave it. */
export function followAfterScroll(scrolled: Scrolled): boolean | "back" {
  const { distance, endsWithNewest, isPinned, isByUser, isGuarded } = scrolled;
  if (isGuarded) return isPinned;
  if (isPinned && distance > 2 && !isByUser) return "back";
  if (distance < NEAR_END_PX && endsWithNewest) return true;
  return isPinned && !isByUser;
}
