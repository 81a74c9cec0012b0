import { isMotionReduced } from "@/platform/motion";

const GLIDE_MS = 480;
/** A longer way, in heights of the feed, begins with a jump: scrolling all of it would only show a blur. */
const FARTHEST_HEIGHTS = 4;

const easeOut = (passed: number): number => 1 - (1 - passed) ** 3;

/**
 * Scrolls smoothly to a place that is measured anew in each frame, since rows may change their heights meanwhile.
 * `isGrowing`: the way may come only then, such as to a row at the end that is getting larger. Returns what stops it,
 * or null when it is there already.
 */
export function glide(
  feed: HTMLElement,
  findTarget: (feed: HTMLElement) => number,
  onEnd: () => void,
  isGrowing = false,
): (() => void) | null {
  const target = () => Math.max(0, Math.min(findTarget(feed), feed.scrollHeight - feed.clientHeight));
  const goal = target();
  const most = feed.clientHeight;
  const way = goal - feed.scrollTop;
  if (Math.abs(way) > FARTHEST_HEIGHTS * most) feed.scrollTop = goal - Math.sign(way) * most;
  if (isMotionReduced() || (Math.abs(way) < 1 && !isGrowing)) {
    feed.scrollTop = goal;
    onEnd();
    return null;
  }
  const from = feed.scrollTop;
  const startedAt = performance.now();
  let frame = 0;
  const move = () => {
    const passed = Math.min(1, (performance.now() - startedAt) / GLIDE_MS);
    feed.scrollTop = from + (target() - from) * easeOut(passed);
    if (passed < 1) frame = requestAnimationFrame(move);
    else onEnd();
  };
  frame = requestAnimationFrame(move);
  return () => cancelAnimationFrame(frame);
}
