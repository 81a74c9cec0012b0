import { type RefObject, useLayoutEffect } from "react";

const NEAR_BOTTOM_PX = 24;

/**
 * As high as its text, up to `maxPx`; beyond that it scrolls inside itself. A feed above that stands at its end stays
 * there: a growing field would cover the newest.
 */
export function useAutoGrowTextarea(
  field: RefObject<HTMLTextAreaElement | null>,
  value: string,
  maxPx: number,
  feed?: RefObject<HTMLElement | null>,
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: its text decides
  useLayoutEffect(() => {
    const element = field.current;
    if (!element) return;
    const scroller = feed?.current;
    const isAtEnd =
      scroller && scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight < NEAR_BOTTOM_PX;
    element.style.height = "auto";
    const borders = element.offsetHeight - element.clientHeight;
    element.style.height = `${Math.min(element.scrollHeight + borders, maxPx)}px`;
    if (isAtEnd) scroller.scrollTop = scroller.scrollHeight;
  }, [field, value, maxPx, feed]);
}
