import { useLayoutEffect, useState } from "react";

const BY_KEYS = ":focus-visible:not(input, textarea)";

/**
 * When the menu closes, the focus goes back to where it was, unless an entry puts it elsewhere. True when keys opened
 * the menu.
 */
export function useFocusReturn(): boolean {
  // read while drawing: when effects run, the menu has taken the focus already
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
