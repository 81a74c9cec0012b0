import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { on } from "@/platform/events";

/** An element's place under another, as positions among siblings; null when it isn't inside. */
function placeIn(root: Element, element: Element | null): number[] | null {
  const place: number[] = [];
  for (let at = element; at && at !== root; at = at.parentElement) {
    if (!at.parentElement) return null;
    place.unshift([...at.parentElement.children].indexOf(at));
  }
  return element && element !== root ? place : null;
}

/** A change of language mounts everything inside anew: gives the focus back to the element at the same place. */
export function useKeptFocus(root: RefObject<HTMLElement | null>, revision: number): void {
  const held = useRef<{ place: number[]; tag: string } | null>(null);
  useEffect(
    () =>
      on("velk:lang", () => {
        const focused = document.activeElement;
        const place = root.current && placeIn(root.current, focused);
        if (place && focused) held.current = { place, tag: focused.tagName };
      }),
    [root],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each building
  useLayoutEffect(() => {
    const last = held.current;
    held.current = null;
    if (!last || document.activeElement !== document.body) return;
    const found = last.place.reduce<Element | null | undefined>(
      (at, index) => at?.children[index],
      root.current,
    );
    if (found instanceof HTMLElement && found.tagName === last.tag) found.focus({ preventScroll: true });
  }, [revision]);
}
