import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { keepRecent } from "@/platform/recent";

interface SavedOffset {
  /** Position of the scroll container among the screen's own, in document order. */
  idx: number;
  top: number;
  /** Of its content: with another one the same offset shows something else. */
  height: number;
}

/** A screen that loads its content may take this long to grow back to its height. */
const RESTORE_MS = 3000;
/** The client runs for weeks: the oldest positions go. */
const MOST_SAVED = 200;

const savedByEntry = new Map<string, SavedOffset[]>();
const savedByPath = new Map<string, SavedOffset[]>();

/** Screens mark their scrolling areas with `data-scroll`. */
const scrollersOf = (container: HTMLElement) => [...container.querySelectorAll<HTMLElement>("[data-scroll]")];

function readOffsets(container: HTMLElement): SavedOffset[] {
  return scrollersOf(container)
    .map(({ scrollTop, scrollHeight }, idx) => ({ idx, top: scrollTop, height: scrollHeight }))
    .filter(({ top }) => top > 0);
}

/** Puts a screen's areas back to their offsets until its content is whole, or somebody else scrolls. */
class Restoring {
  readonly #cleanup = new Cleanup();
  readonly #end = performance.now() + RESTORE_MS;
  /** Where this has put each area, by its position among them. */
  readonly #placed = new Map<number, { scroller: HTMLElement; top: number }>();
  #frame = 0;
  isOver = false;

  constructor(
    private readonly container: HTMLElement,
    private readonly offsets: readonly SavedOffset[],
  ) {
    // whoever presses something has seen where it stands
    for (const touch of ["touchstart", "pointerdown", "keydown", "wheel"]) {
      this.#cleanup.add(listen(window, touch, this.stop, { capture: true, passive: true }));
    }
    this.#attempt();
  }

  stop = (): void => {
    this.isOver = true;
    cancelAnimationFrame(this.#frame);
    for (const { scroller } of this.#placed.values()) scroller.style.overflowAnchor = "";
    this.#cleanup.run();
  };

  #attempt = (): void => {
    const scrollers = scrollersOf(this.container);
    const areas = this.offsets.flatMap((offset) => {
      const scroller = scrollers[offset.idx];
      if (!scroller) return [];
      const { scrollTop, scrollHeight, clientHeight } = scroller;
      return [{ ...offset, scroller, scrollTop, scrollHeight, reach: scrollHeight - clientHeight }];
    });
    // scrolled by a script, or another view came in its place
    const isTakenOver = areas.some(({ idx, scroller, scrollTop, reach }) => {
      const placed = this.#placed.get(idx);
      return (
        placed && (placed.scroller !== scroller || Math.abs(scrollTop - Math.min(placed.top, reach)) > 1)
      );
    });
    if (isTakenOver) {
      this.stop();
      return;
    }
    for (const { idx, scroller, top, reach } of areas) {
      // what comes in above would move the area, which reads as somebody's scrolling
      scroller.style.overflowAnchor = "none";
      scroller.scrollTop = top;
      this.#placed.set(idx, { scroller, top: Math.min(top, reach) });
    }
    const isWhole =
      areas.length === this.offsets.length &&
      areas.every(({ height, scrollHeight }) => Math.abs(scrollHeight - height) <= 1);
    if (isWhole || performance.now() >= this.#end) this.stop();
    else this.#frame = requestAnimationFrame(this.#attempt);
  };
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
  const restoring = useRef<Restoring | null>(null);
  // only the render that enters the screen knows whether the user came back: later ones don't end the restore
  const restoreEntry = useEffectEvent(() => {
    const offsets = savedByEntry.get(entryKey) ?? savedByPath.get(path);
    if (!restore || !container.current || !offsets?.length) return undefined;
    restoring.current = new Restoring(container.current, offsets);
    return restoring.current.stop;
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
      // what is saved is where the screen is on its way to
      if (restoring.current?.isOver === false) return;
      const offsets = readOffsets(screen);
      keepRecent(savedByEntry, entryKey, offsets, MOST_SAVED);
      keepRecent(savedByPath, path, offsets, MOST_SAVED);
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
