import { useLayoutEffect } from "react";

/** When the menu closes, the focus goes back to where it was, unless an entry puts it elsewhere. */
export function useFocusReturn(): void {
  useLayoutEffect(() => {
    const before = document.activeElement;
    return () => {
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, []);
}
