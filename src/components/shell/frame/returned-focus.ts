import { type RefObject, useEffectEvent, useLayoutEffect } from "react";
import { listen } from "@/platform/cleanup";

/** A button by its name: its place among the others changes as content comes in. */
interface Mark {
  name: string;
  /** Among those of the same name. */
  nth: number;
}

/** A screen that comes back may take this long to draw itself. */
const RETURN_MS = 1000;
/** The client runs for weeks: the oldest marks go. */
const MOST_MARKS = 200;

const marks = new Map<string, Mark>();

/** Its first words: the value behind them may be what the user went to change. */
function nameOf(button: Element): string {
  const label = button.getAttribute("aria-label");
  if (label) return label;
  return document.createTreeWalker(button, NodeFilter.SHOW_TEXT).nextNode()?.nodeValue ?? "";
}

const named = (screen: Element, name: string): HTMLElement[] =>
  [...screen.querySelectorAll<HTMLElement>("button, a[href]")].filter((button) => nameOf(button) === name);

/** Whoever works by keys and comes back to a screen goes on at the button that they left it by. */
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
      const button = named(screen, mark.name)[mark.nth];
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
      const button =
        target instanceof Element && target.matches(":focus-visible") && target.closest("button, a[href]");
      if (!button) return;
      const name = nameOf(button);
      marks.set(entryKey, { name, nth: named(screen, name).indexOf(button as HTMLElement) });
      if (marks.size > MOST_MARKS) marks.delete(marks.keys().next().value!);
    });
  }, [container, entryKey, disabled]);
}
