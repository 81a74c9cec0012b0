import { useLayoutEffect, useState } from "react";
import { coveredOf } from "@/platform/edges";
import { scrollContainerOf } from "@/server/media";

const SMALL_PX = 176;
const BIGGEST_PX = 420;
const MARGIN_PX = 16;
/** The bar with the playing note, which comes with it and covers the top of the chat. */
const BAR_PX = 56;

interface Edges {
  left: number;
  right: number;
}

/**
 * As large as the room beside the message allows: the note grows away from the side at which it stands. `height` is that
 * of the visible part of the chat, into which it has to fit on a phone on its side.
 */
export function bigNoteSize(note: Edges, area: Edges, height = Number.POSITIVE_INFINITY): number {
  const space = Math.max(note.right - area.left, area.right - note.left);
  return Math.round(Math.max(SMALL_PX, Math.min(space - MARGIN_PX, height - MARGIN_PX, BIGGEST_PX)));
}

export function useNoteSize(box: HTMLElement | null, isBig: boolean): number {
  const [size, setSize] = useState(() =>
    bigNoteSize({ left: 0, right: 0 }, { left: 0, right: innerWidth - 16 }),
  );
  useLayoutEffect(() => {
    if (!isBig || !box) return;
    const area = scrollContainerOf(box) ?? document.documentElement;
    const measure = () => {
      const { above, below } = coveredOf(area);
      const height = area.clientHeight - above - BAR_PX - below;
      setSize(bigNoteSize(box.getBoundingClientRect(), area.getBoundingClientRect(), height));
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(area);
    return () => sizes.disconnect();
  }, [box, isBig]);
  return isBig ? size : SMALL_PX;
}
