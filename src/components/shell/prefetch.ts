import { useEffect } from "react";
import type { LazyScreen } from "@/lib/lazy-screen";
import { whenIdle } from "./idle";

/** Fetches the screens that people open most while the page is idle, without showing them. */
export function usePrefetchedScreens(screens: ReadonlyArray<object>): void {
  useEffect(
    () =>
      whenIdle(15_000, 6000, () => {
        for (const screen of screens) {
          if ("prefetch" in screen) (screen as LazyScreen<never>).prefetch();
        }
      }),
    [screens],
  );
}
