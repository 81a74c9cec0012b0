import { whenIdle } from "@/platform/cleanup";
import type { LazyScreen } from "@/platform/lazy";

/**
 * Fetches the screens that people open most while the page is idle, without showing them; gives the undo. One after the
 * other: asking for the files of all at once would hold up whoever presses something.
 */
export function prefetchMainRoutes(screens: ReadonlyArray<Pick<LazyScreen<never>, "prefetch">>): () => void {
  const [screen, ...others] = screens;
  if (!screen) return () => {};
  let stop = whenIdle(15_000, 6000, () => {
    screen.prefetch();
    stop = prefetchMainRoutes(others);
  });
  return () => stop();
}
