import { whenIdle } from "@/platform/cleanup";
import type { LazyScreen } from "@/platform/lazy";

/** Fetches the screens that people open most while the page is idle, without showing them; gives the undo. */
export function prefetchMainRoutes(screens: readonly object[]): () => void {
  return whenIdle(15_000, 6000, () => {
    for (const screen of screens) {
      if ("prefetch" in screen) (screen as LazyScreen<never>).prefetch();
    }
  });
}
