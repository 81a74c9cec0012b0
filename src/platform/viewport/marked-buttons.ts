import { currentLanguage, type Language } from "@/platform/i18n";

/** A button known by its name: its position changes when content loads above it. */
export interface Mark {
  name: string;
  /** Position among the buttons of the same name. */
  nth: number;
  /**
   * The language of `name`. In another language the button is found by its position, if there are as many as before.
   */
  language: Language;
  at: number;
  total: number;
}

/** The first words of the button: the value behind them may be what the user went to change. */
function nameOf(button: Element): string {
  const label = button.getAttribute("aria-label");
  if (label) return label;
  return document.createTreeWalker(button, NodeFilter.SHOW_TEXT).nextNode()?.nodeValue ?? "";
}

const BUTTONS = 'button, a[href], [role="button"]';

/** The button that something stands in, or is. */
export const buttonAround = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>(BUTTONS) : null;

export const buttonsIn = (screen: Element): HTMLElement[] => [
  ...screen.querySelectorAll<HTMLElement>(BUTTONS),
];

const named = (buttons: readonly HTMLElement[], name: string): HTMLElement[] =>
  buttons.filter((button) => nameOf(button) === name);

export function markOf(button: HTMLElement, screen: Element): Mark {
  const buttons = buttonsIn(screen);
  const name = nameOf(button);
  const nth = named(buttons, name).indexOf(button);
  return { name, nth, language: currentLanguage(), at: buttons.indexOf(button), total: buttons.length };
}

export function findMarked(
  screen: Element,
  { name, nth, language, at, total }: Mark,
): HTMLElement | undefined {
  const buttons = buttonsIn(screen);
  if (language === currentLanguage()) return named(buttons, name)[nth];
  return buttons.length === total ? buttons[at] : undefined;
}
