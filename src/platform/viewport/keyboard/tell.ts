import { type KeyboardEventDetail, raise } from "@/platform/events";
import { createStore, useStore } from "@/platform/store";

const inset = createStore(0);

/** The one place that tells screens about the on-screen keyboard. */
export function tellKeyboard(detail: KeyboardEventDetail): void {
  inset.set(Math.max(0, Math.round(detail.height)));
  raise("velk:keyboard", detail);
}

/** How far the on-screen keyboard reaches into the page, px. */
export const useKeyboardInset = (): number => useStore(inset);
