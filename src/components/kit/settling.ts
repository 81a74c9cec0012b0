import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { after, listen } from "@/platform/cleanup";

/** As long as a second tap may still belong to a double tap. */
export const SETTLING_MS = 500;

/**
 * Presses on what has just come were meant for what stood there before: a double tap is one press, and so is a key that
 * is held down. `content` names what the panel shows; `isNew`: the panel itself has come from nowhere.
 */
export function useSettling(panel: RefObject<HTMLElement | null>, content: string, isNew = false): void {
  const shown = useRef(isNew ? null : content);
  const settling = useRef<Animation>(undefined);
  useLayoutEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    settling.current = panel.current?.animate({ pointerEvents: ["none", "none"] }, SETTLING_MS);
  }, [panel, content]);
  useEffect(() => {
    if (!panel.current) return;
    return listen(panel.current, "keydown", (event: KeyboardEvent) => {
      const isPress = event.target instanceof HTMLButtonElement && ["Enter", " "].includes(event.key);
      const isSettling = settling.current?.playState === "running";
      if (isPress && (event.repeat || isSettling)) event.preventDefault();
    });
  }, [panel]);
}

const REST_MS = 400;

/** The same for a single button in the place of one that was just pressed, as a `ref`. */
export function restAtFirst(place: HTMLElement | null): (() => void) | undefined {
  if (!place) return undefined;
  place.style.pointerEvents = "none";
  return after(REST_MS, () => void place.style.removeProperty("pointer-events"));
}
