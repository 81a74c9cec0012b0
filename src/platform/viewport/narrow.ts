import { useSyncExternalStore } from "react";
import { Cleanup, listen } from "@/platform/cleanup";

/** The one breakpoint; the style sheet's variant "wide" is the same condition. */
export const WIDE_SCREEN_QUERY = "(min-width: 768px) and (min-height: 500px)";

const ROTATION_CHECKS_MS = [150, 500];

let wide: MediaQueryList | undefined;

function isNarrow(): boolean {
  try {
    wide ??= window.matchMedia(WIDE_SCREEN_QUERY);
    return !wide.matches;
  } catch {
    return false;
  }
}

function subscribe(listener: () => void): () => void {
  const cleanup = new Cleanup();
  if (wide) cleanup.add(listen(wide, "change", listener));
  cleanup.add(listen(window, "resize", listener));
  cleanup.add(
    listen(window, "orientationchange", () => {
      listener();
      for (const delay of ROTATION_CHECKS_MS) setTimeout(listener, delay);
    }),
  );
  return () => cleanup.run();
}

/** True on phones and in low or slim windows: one pane at a time, bars at the bottom. */
export function useNarrowScreen(): boolean {
  return useSyncExternalStore(subscribe, isNarrow, () => false);
}
