import { useLayoutEffect, useRef, useState } from "react";

/** Height of an emoji's button, and its least width. */
export const CELL_PX = 40;

/**
 * How many emoji stand side by side: the groups have to know their heights before they are drawn. 0 until it is
 * measured, which nobody sees.
 */
export function useColumns() {
  const frame = useRef<HTMLDivElement>(null);
  const [columns, setColumns] = useState(0);
  useLayoutEffect(() => {
    const measure = () => setColumns(Math.max(1, Math.floor(frame.current!.clientWidth / CELL_PX)));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(frame.current!);
    return () => observer.disconnect();
  }, []);
  return [frame, columns] as const;
}
