import { type RefObject, useLayoutEffect } from "react";

/** As high as its text, up to `maxPx`; beyond that it scrolls inside itself. */
export function useAutoGrowTextarea(
  field: RefObject<HTMLTextAreaElement | null>,
  value: string,
  maxPx: number,
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: its text decides
  useLayoutEffect(() => {
    const element = field.current;
    if (!element) return;
    element.style.height = "auto";
    const borders = element.offsetHeight - element.clientHeight;
    element.style.height = `${Math.min(element.scrollHeight + borders, maxPx)}px`;
  }, [field, value, maxPx]);
}
