import { useLayoutEffect, useState } from "react";

/** When the menu closes, the focus goes back to where it was, unless an entry puts it elsewhere. */
export function useFocusReturn(): void {
  // while drawing: the menu's own effects, which take the focus, run before those of whoever holds it
  const [before] = useState(() => document.activeElement);
  useLayoutEffect(
    () => () => {
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    },
    [before],
  );
}
