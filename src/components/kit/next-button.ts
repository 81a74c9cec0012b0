import { useLayoutEffect, useRef } from "react";
import { restButtons } from "./settling";

/** Holding Enter down presses once: else it would go on through the list, as the focus does. */
const ignoreHeldEnter = (event: KeyboardEvent) => {
  if (event.repeat && event.key === "Enter") event.preventDefault();
};

/**
 * For lists whose buttons vanish when pressed: the focus goes to the next button, or to the list, not to the top of the
 * page. The caller notes the pressed button's position in `pressedAt`.
 */
export function useNextButton(shown: unknown) {
  const place = useRef<HTMLDivElement>(null);
  const pressedAt = useRef(-1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: looks whenever something else is shown
  useLayoutEffect(() => {
    const at = pressedAt.current;
    if (at < 0) return;
    restButtons(place.current);
    if (document.activeElement !== document.body) return;
    pressedAt.current = -1;
    const buttons = place.current?.querySelectorAll("button") ?? [];
    const next = buttons[Math.min(at, buttons.length - 1)];
    next?.addEventListener("keydown", ignoreHeldEnter);
    (next ?? place.current)?.focus();
  }, [shown]);
  return { place, pressedAt };
}
