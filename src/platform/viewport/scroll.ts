import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { keepRecent } from "@/platform/recent";
import { buttonAround, buttonsIn, findMarked, type Mark, markOf } from "./marked-buttons";

interface SavedArea {
  /** Position of the scroll container among the screen's own, in document order. */
  idx: number;
  top: number;
  /** Height of the content: if it has changed, the same offset shows something else. */
  height: number;
  /** The pressed row, or the one in the middle: the offset alone is wrong once content has come in above it. */
  row: Row | undefined;
}

interface Row {
  mark: Mark;
  /** Below the area's upper edge. */
  depth: number;
}

/** A screen that loads its content may take this long to grow back to its height. */
const RESTORE_MS = 3000;
/** The client runs for weeks: the oldest positions go. */
const MOST_SAVED = 200;
/**
 * Finding a button by its name takes time at every press. Lists longer than this get no new content above their rows.
 */
const MOST_BUTTONS = 500;

const savedByEntry = new Map<string, SavedArea[]>();
const savedByPath = new Map<string, SavedArea[]>();

/** Screens mark their scrolling areas with `data-scroll`. */
const scrollersOf = (container: HTMLElement) => [...container.querySelectorAll<HTMLElement>("[data-scroll]")];

/** How far below the area's upper edge an element stands, also while the entering screen is scaled. */
function depthIn(area: HTMLElement, element: Element): number {
  const { top, height } = area.getBoundingClientRect();
  return ((element.getBoundingClientRect().top - top) * area.offsetHeight) / height;
}

/** The pressed row, or else the one in the middle. */
function findRow(area: HTMLElement, target: EventTarget | null): HTMLElement | undefined {
  const pressed = buttonAround(target);
  if (pressed && area.contains(pressed)) return pressed;
  const middle = area.getBoundingClientRect().top + area.clientHeight / 2;
  return buttonsIn(area).find((button) => button.getBoundingClientRect().top >= middle);
}

/** Notes where rows stand in a screen's areas; a note is dropped once its row has moved. */
class NotedRows {
  #rows = new Map<HTMLElement, Row & { button: HTMLElement }>();

  note(areas: readonly HTMLElement[], target: EventTarget | null): void {
    this.#rows.clear();
    for (const area of areas) {
      if (area.scrollTop === 0 || buttonsIn(area).length > MOST_BUTTONS) continue;
      const button = findRow(area, target);
      if (button) this.#rows.set(area, { button, mark: markOf(button, area), depth: depthIn(area, button) });
    }
  }

  in(area: HTMLElement): Row | undefined {
    const noted = this.#rows.get(area);
    if (!noted) return undefined;
    const { button, ...row } = noted;
    if (button.isConnected && Math.abs(depthIn(area, button) - row.depth) <= 1) return row;
    this.#rows.delete(area);
    return undefined;
  }
}

/**
 * Scrolls a screen's areas back to where they were while its content loads, and keeps the noted row in its place while
 * more comes in above it. Ends when the user scrolls or presses.
 */
class Restoring {
  readonly #cleanup = new Cleanup();
  readonly #end = performance.now() + RESTORE_MS;
  /** Where this has scrolled each area: another offset means that something else has scrolled it. */
  readonly #placed = new Map<number, { scroller: HTMLElement; top: number }>();
  /** Tells of new content before it is painted. */
  readonly #sizes = new ResizeObserver(() => void this.#place());
  readonly #watched = new WeakSet<Element>();
  #frame = 0;
  #isOver = false;

  constructor(
    private readonly container: HTMLElement,
    private readonly areas: readonly SavedArea[],
  ) {
    // after a press nothing may move away from under the finger
    for (const touch of ["touchstart", "pointerdown", "keydown", "wheel"]) {
      this.#cleanup.add(listen(window, touch, this.stop, { capture: true, passive: true }));
    }
    this.#cleanup.add(() => this.#sizes.disconnect());
    this.#attempt();
  }

  stop = (): void => {
    this.#isOver = true;
    cancelAnimationFrame(this.#frame);
    for (const { scroller } of this.#placed.values()) scroller.style.overflowAnchor = "";
    this.#cleanup.run();
  };

  /** False once restoring has ended. Ends it if something else has scrolled an area. */
  isGoingOn(): boolean {
    if (this.#isOver) return false;
    const scrollers = scrollersOf(this.container);
    // scrolled by a script, or the area was replaced
    const isTakenOver = [...this.#placed].some(([idx, { scroller, top }]) => {
      const reach = scroller.scrollHeight - scroller.clientHeight;
      return scrollers[idx] !== scroller || Math.abs(scroller.scrollTop - Math.min(top, reach)) > 1;
    });
    if (isTakenOver) this.stop();
    return !isTakenOver;
  }

  #attempt = (): void => {
    const outcome = this.#place();
    if (outcome === "loading" && performance.now() < this.#end) {
      this.#frame = requestAnimationFrame(this.#attempt);
    } else if (outcome !== "held") this.stop();
  };

  /** "held": each area has its row where it was. "whole": there is nothing to wait for, and no row to hold. */
  #place(): "loading" | "held" | "whole" {
    if (!this.isGoingOn()) return "whole";
    const scrollers = scrollersOf(this.container);
    const outcomes = this.areas.map(({ idx, top, height, row }) => {
      const scroller = scrollers[idx];
      if (!scroller) return "loading";
      // the browser's own anchoring would scroll the area too, which `isGoingOn` would take for the user's scrolling
      scroller.style.overflowAnchor = "none";
      scroller.scrollTop = top;
      const button = row && findMarked(scroller, row.mark);
      if (button) scroller.scrollTop += depthIn(scroller, button) - row.depth;
      this.#placed.set(idx, { scroller, top: scroller.scrollTop });
      this.#watch(scroller);
      if (button) return Math.abs(depthIn(scroller, button) - row.depth) <= 1 ? "held" : "loading";
      return Math.abs(scroller.scrollHeight - height) <= 1 ? "whole" : "loading";
    });
    if (outcomes.includes("loading")) return "loading";
    return outcomes.includes("held") ? "held" : "whole";
  }

  #watch(scroller: HTMLElement): void {
    for (const content of scroller.children) {
      if (this.#watched.has(content)) continue;
      this.#watched.add(content);
      this.#sizes.observe(content);
    }
  }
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
    const areas = savedByEntry.get(entryKey) ?? savedByPath.get(path);
    if (!restore || !container.current || !areas?.length) return undefined;
    restoring.current = new Restoring(container.current, areas);
    return restoring.current.stop;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history is a new arrival
  useLayoutEffect(() => (disabled ? undefined : restoreEntry()), [entryKey, path, disabled]);

  // a layout effect is undone before the next screen is drawn: a later save would read that one's offsets
  useLayoutEffect(() => {
    const screen = container.current;
    if (disabled || !screen) return;
    const rows = new NotedRows();
    let frame = 0;
    const save = () => {
      cancelAnimationFrame(frame);
      frame = 0;
      // the areas haven't reached their old places yet: saving now would lose them
      if (restoring.current?.isGoingOn()) return;
      const areas = scrollersOf(screen)
        .map((area, idx) => ({ idx, top: area.scrollTop, height: area.scrollHeight, row: rows.in(area) }))
        .filter(({ top }) => top > 0);
      keepRecent(savedByEntry, entryKey, areas, MOST_SAVED);
      keepRecent(savedByPath, path, areas, MOST_SAVED);
    };
    /** For presses, which may leave the screen. Scrolling saves without looking for rows: a long list has many. */
    const saveWithRows = (target: EventTarget | null) => {
      rows.note(scrollersOf(screen), target);
      save();
    };
    const cleanup = new Cleanup();
    cleanup.add(
      listen(
        document,
        "scroll",
        ({ target }) => {
          if (!frame && target instanceof Node && screen.contains(target))
            frame = requestAnimationFrame(save);
        },
        { capture: true, passive: true },
      ),
    );
    cleanup.add(listen(document, "click", ({ target }) => saveWithRows(target), { capture: true }));
    cleanup.add(listen(window, "popstate", () => saveWithRows(null), { capture: true }));
    cleanup.add(() => cancelAnimationFrame(frame));
    return () => cleanup.run();
  }, [container, entryKey, path, disabled]);
}
