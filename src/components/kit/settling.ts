import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { after, listen } from "@/platform/cleanup";

/** As long as a second tap may still belong to a double tap. */
export const SETTLING_MS = 500;

/**
 * Ignores presses right after a panel's content has changed: the second half of a double tap, or a held key, was meant
 * for what stood there before. `content` names what the panel shows; `isNew`: the panel itself has just opened.
 */
export function useSettling(panel: RefObject<HTMLElement | null>, content: string, isNew = false): void {
  const shown = useRef(isNew ? null : content);
  const settling = useRef<Animation>(undefined);
  useLayoutEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    // a double click that hits nothing selects the words nearest to it
    const still = { pointerEvents: ["none", "none"], userSelect: ["none", "none"] };
    settling.current = panel.current?.animate(still, SETTLING_MS);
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

/** The same for a button, or a list of them, that comes to stand where one was pressed; used as its `ref`. */
export function restAtFirst(place: HTMLElement | null): (() => void) | undefined {
  if (!place) return undefined;
  place.style.pointerEvents = "none";
  return after(REST_MS, () => void place.style.removeProperty("pointer-events"));
}

/** The same for all buttons of a place that changes at a press: others come to stand under the finger. */
export function restButtons(place: Element | null | undefined): void {
  for (const button of place?.querySelectorAll("button") ?? []) {
    button.animate({ pointerEvents: ["none", "none"] }, SETTLING_MS);
  }
}
