import { type RefObject, useEffectEvent, useLayoutEffect } from "react";
import { Cleanup, listen } from "@/platform/cleanup";

interface SavedOffset {
  /** Position of the scroll container among the screen's own, in document order. */
  idx: number;
  top: number;
}

/** A list that loads its items may take this long to grow back to its height. */
const RESTORE_MS = 1000;
/** The client runs for weeks: the oldest positions go. */
const MOST_SAVED = 200;

const savedByEntry = new Map<string, SavedOffset[]>();
const savedByPath = new Map<string, SavedOffset[]>();

/** Until then scrolling is our own doing and not worth saving. */
let guardedUntil = 0;

function remember(saved: Map<string, SavedOffset[]>, key: string, offsets: SavedOffset[]): void {
  saved.delete(key);
  saved.set(key, offsets);
  if (saved.size > MOST_SAVED) saved.delete(saved.keys().next().value!);
}

/** Screens mark their scrolling areas with `data-scroll`. */
const scrollersOf = (container: HTMLElement) => [...container.querySelectorAll<HTMLElement>("[data-scroll]")];

function readOffsets(container: HTMLElement): SavedOffset[] {
  return scrollersOf(container)
    .map((scroller, idx) => ({ idx, top: scroller.scrollTop }))
    .filter(({ top }) => top > 0);
}

/** Puts the offsets back as far as the content reaches; false while some of it is still to come. */
function applyOffsets(container: HTMLElement, offsets: readonly SavedOffset[]): boolean {
  const scrollers = scrollersOf(container);
  const reaches = offsets.map(({ idx }) => {
    const scroller = scrollers[idx];
    return scroller ? scroller.scrollHeight - scroller.clientHeight : -1;
  });
  let isComplete = true;
  offsets.forEach(({ idx, top }, at) => {
    const reach = reaches[at]!;
    if (reach >= 0) scrollers[idx]!.scrollTop = Math.min(top, reach);
    if (reach + 1 < top) isComplete = false;
  });
  return isComplete;
}

function startRestore(container: HTMLElement, offsets: readonly SavedOffset[]): () => void {
  const cleanup = new Cleanup();
  const end = performance.now() + RESTORE_MS;
  const stop = () => {
    guardedUntil = 0;
    cleanup.run();
  };
  let frame = 0;
  const attempt = () => {
    if (applyOffsets(container, offsets) || performance.now() >= end) stop();
    else frame = requestAnimationFrame(attempt);
  };
  guardedUntil = end;
  cleanup.add(() => cancelAnimationFrame(frame));
  // the user has taken over
  for (const touch of ["touchstart", "wheel"]) {
    cleanup.add(listen(window, touch, stop, { capture: true, passive: true }));
  }
  attempt();
  return stop;
}

/**
 * Remembers how far a screen's scrolling areas were scrolled, per history entry and path, and puts them back
 * when `restore` says that the user returns.
 */
export function useScrollRestore(
  container: RefObject<HTMLElement | null>,
  entryKey: string,
  path: string,
  restore: boolean,
  disabled = false,
): void {
  // only the render that enters the screen knows whether the user came back: later ones don't end the restore
  const restoreEntry = useEffectEvent(() => {
    const offsets = savedByEntry.get(entryKey) ?? savedByPath.get(path);
    if (!restore || !container.current || !offsets?.length) return undefined;
    return startRestore(container.current, offsets);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history is a new arrival
  useLayoutEffect(() => (disabled ? undefined : restoreEntry()), [entryKey, path, disabled]);

  // a layout effect ends together with its screen: a late save would read the next one's offsets
  useLayoutEffect(() => {
    const screen = container.current;
    if (disabled || !screen) return;
    let frame = 0;
    const save = () => {
      frame = 0;
      if (performance.now() < guardedUntil) return;
      const offsets = readOffsets(screen);
      remember(savedByEntry, entryKey, offsets);
      remember(savedByPath, path, offsets);
    };
    const undo = listen(
      document,
      "scroll",
      ({ target }) => {
        if (!frame && target instanceof Node && screen.contains(target)) frame = requestAnimationFrame(save);
      },
      { capture: true, passive: true },
    );
    return () => {
      cancelAnimationFrame(frame);
      undo();
    };
  }, [container, entryKey, path, disabled]);
}
