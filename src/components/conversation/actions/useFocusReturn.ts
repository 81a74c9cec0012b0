import { useLayoutEffect, useState } from "react";

const BY_KEYS = ":focus-visible:not(input, textarea)";

/**
 * When the menu closes, the focus goes back to where it was, unless an entry puts it elsewhere. True when keys opened
 * the menu.
 */
export function useFocusReturn(): boolean {
  // while drawing: the menu's own effects, which take the focus, run before those of whoever holds it
  const [before] = useState(() => document.activeElement);
  const [isByKeyboard] = useState(() => before?.matches(BY_KEYS) === true);
  useLayoutEffect(
    () => () => {
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    },
    [before],
  );
  return isByKeyboard;
}
