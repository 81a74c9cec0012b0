import { useLayoutEffect, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { readStored, writeStored } from "@/platform/storage";

type Axis = "x" | "y";

const PREFIX = "velk:scroll:";
const WRITE_DELAY_MS = 400;

const offsets = new Map<string, number>();
/** Keys whose offset is still to be written. */
const unwritten = new Set<string>();

function readScrollPosition(key: string): number {
  const stored = Number(readStored(PREFIX + key));
  return offsets.get(key) ?? (Number.isFinite(stored) ? stored : 0);
}

/** Scrolling tells of every pixel: storage hears of it now and then. */
function writeScrollPosition(key: string, offset: number): void {
  offsets.set(key, offset);
  if (unwritten.size === 0) {
    after(WRITE_DELAY_MS, () => {
      for (const changed of unwritten)
        writeStored(PREFIX + changed, String(Math.round(offsets.get(changed) ?? 0)), "account");
      unwritten.clear();
    });
  }
  unwritten.add(key);
}

/** Keeps the place in one scroll area. */
class ScrollMemory {
  current: HTMLElement | null = null;
  #key: string | null = null;
  /** The key whose place was restored, or left by scrolling: it isn't restored again. */
  #settled: string | null = null;
  /** The user scrolled before the key was known: their place wins over the stored one. */
  #isMoved = false;

  constructor(private readonly axis: Axis) {}

  /** The area's ref. */
  attach = (element: HTMLElement | null): (() => void) => {
    this.current = element;
    this.#settled = null;
    this.#isMoved = false;
    const cleanup = new Cleanup();
    if (element) {
      // the content may load after the area is there: tries again with each change
      const growth = new MutationObserver(this.#restore);
      growth.observe(element, { childList: true });
      cleanup.add(() => growth.disconnect());
      cleanup.add(listen(element, "scroll", this.#note, { passive: true }));
    }
    return () => {
      cleanup.run();
      this.current = null;
    };
  };

  setKey(key: string | null): void {
    this.#key = key;
    this.#restore();
  }

  /** Restores the place; tried again until the content is long enough. */
  #restore = (): void => {
    const area = this.current;
    const key = this.#key;
    if (!area || key === null || key === this.#settled) return;
    if (this.#isMoved) {
      this.#isMoved = false;
      this.#note();
      return;
    }
    const offset = readScrollPosition(key);
    const reach =
      this.axis === "x" ? area.scrollWidth - area.clientWidth : area.scrollHeight - area.clientHeight;
    if (offset > 0 && reach < offset - 1) return;
    if (offset > 0) area[this.axis === "x" ? "scrollLeft" : "scrollTop"] = offset;
    this.#settled = key;
  };

  #note = (): void => {
    if (!this.current) return;
    if (this.#key === null) {
      this.#isMoved = true;
      return;
    }
    this.#settled = this.#key;
    writeScrollPosition(this.#key, this.current[this.axis === "x" ? "scrollLeft" : "scrollTop"]);
  };
}

/** Where a scroll area was left, across openings and runs. With null it neither remembers nor restores. */
export function useScrollMemory(
  key: string | null,
  axis: Axis = "y",
): Pick<ScrollMemory, "attach" | "current"> {
  const [memory] = useState(() => new ScrollMemory(axis));
  useLayoutEffect(() => memory.setKey(key));
  return memory;
}
