import { useLayoutEffect, useState } from "react";
import { after, listen } from "@/platform/cleanup";
import { readStored, writeStored } from "@/platform/storage";

type Axis = "x" | "y";

const PREFIX = "velk:scroll:";
const WRITE_DELAY_MS = 400;

const offsets = new Map<string, number>();
/** Keys whose offset is still to be written. */
const unwritten = new Set<string>();

export function readScrollPosition(key: string): number {
  const stored = Number(readStored(PREFIX + key));
  return offsets.get(key) ?? (Number.isFinite(stored) ? stored : 0);
}

/** Scrolling tells of every pixel: storage hears of it now and then. */
export function writeScrollPosition(key: string, offset: number): void {
  offsets.set(key, offset);
  if (unwritten.size === 0) {
    after(WRITE_DELAY_MS, () => {
      for (const changed of unwritten)
        writeStored(PREFIX + changed, String(Math.round(offsets.get(changed) ?? 0)));
      unwritten.clear();
    });
  }
  unwritten.add(key);
}

/** Keeps the place in one scroll area. */
class ScrollMemory {
  current: HTMLElement | null = null;
  #key: string | null = null;
  /** For this key the area stands where it should, or where somebody scrolled it. */
  #settled: string | null = null;

  constructor(private readonly axis: Axis) {}

  /** The area's ref. */
  attach = (element: HTMLElement | null): (() => void) => {
    this.current = element;
    this.#settled = null;
    const stop = element && listen(element, "scroll", this.#note, { passive: true });
    return () => {
      stop?.();
      this.current = null;
    };
  };

  /** After each drawing, until the content has grown that far. */
  restore(key: string | null): void {
    this.#key = key;
    const area = this.current;
    if (!area || key === null || key === this.#settled) return;
    const offset = readScrollPosition(key);
    const reach =
      this.axis === "x" ? area.scrollWidth - area.clientWidth : area.scrollHeight - area.clientHeight;
    if (offset > 0 && reach < offset - 1) return;
    if (offset > 0) area[this.axis === "x" ? "scrollLeft" : "scrollTop"] = offset;
    this.#settled = key;
  }

  #note = (): void => {
    if (!this.current || this.#key === null) return;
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
  useLayoutEffect(() => memory.restore(key));
  return memory;
}
