import { useLayoutEffect, useRef, useState } from "react";

/** Height of an emoji's button, and its least width: they grow with the reader's text. */
export const CELL_REM = 2.5;
const cellPx = () => CELL_REM * Number.parseFloat(getComputedStyle(document.documentElement).fontSize);

/**
 * How many emoji fit side by side, on which the groups' heights depend. 0 until it is measured, before the first paint.
 */
export function useColumns() {
  const frame = useRef<HTMLDivElement>(null);
  const [columns, setColumns] = useState(0);
  useLayoutEffect(() => {
    const measure = () => setColumns(Math.max(1, Math.floor(frame.current!.clientWidth / cellPx())));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(frame.current!);
    return () => observer.disconnect();
  }, []);
  return [frame, columns] as const;
}
