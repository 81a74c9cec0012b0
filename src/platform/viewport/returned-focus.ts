import { type RefObject, useEffectEvent, useLayoutEffect } from "react";
import { listen } from "@/platform/cleanup";
import { keepRecent } from "@/platform/recent";
import { buttonAround, findMarked, type Mark, markOf } from "./marked-buttons";

/** A screen that comes back may take this long to draw itself. */
const RETURN_MS = 1000;
/** The client runs for weeks: the oldest marks go. */
const MOST_MARKS = 200;

const marks = new Map<string, Mark>();

/** After a step back, the focus returns to the button by which the user left the screen: keyboard users go on there. */
export function useReturnedFocus(
  container: RefObject<HTMLElement | null>,
  entryKey: string,
  isBack: boolean,
  disabled: boolean,
): void {
  // only the render that enters the screen knows whether the user came back
  const giveBack = useEffectEvent(() => {
    const mark = marks.get(entryKey);
    const screen = container.current;
    if (!isBack || !mark || !screen) return undefined;
    const end = performance.now() + RETURN_MS;
    let frame = 0;
    const attempt = () => {
      if (document.activeElement !== document.body) return;
      const button = findMarked(screen, mark);
      if (button) button.focus({ preventScroll: true });
      else if (performance.now() < end) frame = requestAnimationFrame(attempt);
    };
    attempt();
    return () => cancelAnimationFrame(frame);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history is a new arrival
  useLayoutEffect(() => (disabled ? undefined : giveBack()), [entryKey, disabled]);

  useLayoutEffect(() => {
    const screen = container.current;
    if (disabled || !screen) return;
    return listen(screen, "focusin", ({ target }) => {
      marks.delete(entryKey);
      const button = target instanceof Element && target.matches(":focus-visible") && buttonAround(target);
      if (!button) return;
      keepRecent(marks, entryKey, markOf(button, screen), MOST_MARKS);
    });
  }, [container, entryKey, disabled]);
}
