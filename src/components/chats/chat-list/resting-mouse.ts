import { Cleanup, listen } from "@/platform/cleanup";

const PASSINGS = ["pointerout", "pointerover", "mouseout", "mouseover"] as const;

/**
 * Rows that change places beneath a resting mouse make the browser tell that it left one and entered the next. React
 * searches the page for listeners each time, in the frame that shows the news. No component listens inside the list, so
 * these events end before they reach React; those that lead into the list or out of it go on.
 */
export function ignorePassingRows(rows: HTMLElement): () => void {
  const isRow = (place: EventTarget | null) => place instanceof Node && rows.contains(place);
  const cleanup = new Cleanup();
  for (const kind of PASSINGS) {
    const end = (event: MouseEvent) => {
      if (isRow(event.target) && isRow(event.relatedTarget)) event.stopPropagation();
    };
    cleanup.add(listen(window, kind, end, { capture: true }));
  }
  return () => cleanup.run();
}
