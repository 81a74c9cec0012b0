import { translate } from "@/platform/i18n";
import { LAUNCHED_KEY } from "@/platform/links";

/** The toast's text, kept for the sign-in page: shown before the page reloads, it would vanish at once. */
const KEY = "velk:farewell";

/** Session storage survives the reload: the next account would open where this one was. */
export function forgetWindow(): void {
  try {
    const launched = sessionStorage.getItem(LAUNCHED_KEY);
    sessionStorage.clear();
    // else the link that once opened the app would lead away from the sign-in page
    if (launched) sessionStorage.setItem(LAUNCHED_KEY, launched);
  } catch {
    // storage is forbidden: there is nothing to forget
  }
}

export function keepFarewell(text: string | null): void {
  try {
    if (text === null) sessionStorage.removeItem(KEY);
    else sessionStorage.setItem(KEY, text);
  } catch {
    // people find themselves on the sign-in page without a word
  }
}

export function fetchFarewell(): string | null {
  try {
    const text = sessionStorage.getItem(KEY);
    keepFarewell(null);
    return text && translate(text);
  } catch {
    return null;
  }
}
