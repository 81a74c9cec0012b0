import { translate } from "@/platform/i18n";

/** A toast of the old page would live for the length of a page load: the sign-in page shows it. */
const KEY = "velk:farewell";

/** What this window remembers for itself outlives the page's end, and would lead the next account somewhere. */
export function forgetWindow(): void {
  try {
    sessionStorage.clear();
  } catch {
    // then it remembers nothing either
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
