import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { leaveFullScreen } from "@/platform/viewport";
import type { FrameControls } from "./AppFrame";
import type { MiniAppPopup } from "./protocol";

/** What the page asks in the client's own window, one question at a time. */
export function usePageQuestion(controls: RefObject<FrameControls | null>) {
  const [popup, setPopup] = useState<MiniAppPopup | null>(null);
  /** What had the focus before the page's question, most likely the page. */
  const askedFrom = useRef<Element | null>(null);
  useLayoutEffect(() => {
    const before = askedFrom.current;
    if (popup || !before) return;
    askedFrom.current = null;
    if (before instanceof HTMLElement) before.focus({ preventScroll: true });
  }, [popup]);
  return {
    popup,
    ask: (next: MiniAppPopup) => {
      leaveFullScreen();
      askedFrom.current ??= document.activeElement;
      setPopup(next);
    },
    answer: (result: boolean) => {
      if (popup) controls.current?.tell("popupClosed", { id: popup.id, result });
      setPopup(null);
    },
  };
}
