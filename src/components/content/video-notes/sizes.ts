import { useLayoutEffect, useState } from "react";
import { listen } from "@/platform/cleanup";
import { scrollContainerOf } from "@/server/media";

const SMALL_PX = 176;
const BIGGEST_PX = 420;
const MARGIN_PX = 16;

interface Edges {
  left: number;
  right: number;
}

/** As large as the room beside the message allows: the note grows away from the side at which it stands. */
export function bigNoteSize(note: Edges, area: Edges): number {
  const space = Math.max(note.right - area.left, area.right - note.left) - MARGIN_PX;
  return Math.round(Math.max(SMALL_PX, Math.min(space, BIGGEST_PX)));
}

export function useNoteSize(box: HTMLElement | null, isBig: boolean): number {
  const [size, setSize] = useState(() =>
    bigNoteSize({ left: 0, right: 0 }, { left: 0, right: innerWidth - 16 }),
  );
  useLayoutEffect(() => {
    if (!isBig || !box) return;
    const measure = () => {
      const area = scrollContainerOf(box)?.getBoundingClientRect() ?? { left: 0, right: window.innerWidth };
      setSize(bigNoteSize(box.getBoundingClientRect(), area));
    };
    measure();
    return listen(window, "resize", measure);
  }, [box, isBig]);
  return isBig ? size : SMALL_PX;
}
