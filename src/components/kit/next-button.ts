import { useLayoutEffect, useRef } from "react";

/**
 * For a place whose buttons go when they are pressed: whoever works by keys goes on with the next one, or from the
 * place, not from the top of the page. The pressed one notes its position among them.
 */
export function useNextButton(shown: unknown) {
  const place = useRef<HTMLDivElement>(null);
  const pressedAt = useRef(-1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: looks whenever something else is shown
  useLayoutEffect(() => {
    const at = pressedAt.current;
    if (at < 0 || document.activeElement !== document.body) return;
    pressedAt.current = -1;
    const buttons = place.current?.querySelectorAll("button") ?? [];
    (buttons[Math.min(at, buttons.length - 1)] ?? place.current)?.focus();
  }, [shown]);
  return { place, pressedAt };
}
