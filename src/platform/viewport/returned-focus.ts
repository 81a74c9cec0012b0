import { type RefObject, useEffectEvent, useLayoutEffect } from "react";
import { listen } from "@/platform/cleanup";
import { currentLanguage, type Language } from "@/platform/i18n";
import { keepRecent } from "@/platform/recent";

/** A button by its name: its place among the others changes as content comes in. */
interface Mark {
  name: string;
  /** Among those of the same name. */
  nth: number;
  /** In which it has that name. In another one it is known by its place among as many as there were. */
  language: Language;
  at: number;
  total: number;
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

const buttonsIn = (screen: Element): HTMLElement[] => [
  ...screen.querySelectorAll<HTMLElement>("button, a[href]"),
];

const named = (buttons: readonly HTMLElement[], name: string): HTMLElement[] =>
  buttons.filter((button) => nameOf(button) === name);

function markOf(button: HTMLElement, screen: Element): Mark {
  const buttons = buttonsIn(screen);
  const name = nameOf(button);
  const nth = named(buttons, name).indexOf(button);
  return { name, nth, language: currentLanguage(), at: buttons.indexOf(button), total: buttons.length };
}

function findMarked(screen: Element, { name, nth, language, at, total }: Mark): HTMLElement | undefined {
  const buttons = buttonsIn(screen);
  if (language === currentLanguage()) return named(buttons, name)[nth];
  return buttons.length === total ? buttons[at] : undefined;
}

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
      const button =
        target instanceof Element && target.matches(":focus-visible") && target.closest("button, a[href]");
      if (!button) return;
      keepRecent(marks, entryKey, markOf(button as HTMLElement, screen), MOST_MARKS);
    });
  }, [container, entryKey, disabled]);
}
