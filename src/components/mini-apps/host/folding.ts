import { type RefObject, useEffect, useRef } from "react";
import { on } from "@/platform/events";
import { markBusy } from "@/platform/log";
import type { FrameControls } from "./AppFrame";
import { leaveFullScreen } from "./full-screen";

interface Places {
  controls: RefObject<FrameControls | null>;
  firstButton: RefObject<HTMLElement | null>;
  bubble: RefObject<HTMLElement | null>;
}

/** Hands the focus over between an app that covers the client and its bubble. */
export function useFolding(isFolded: boolean, { controls, firstButton, bubble }: Places): void {
  const wasFolded = useRef(false);
  useEffect(() => {
    if (isFolded) {
      wasFolded.current = true;
      leaveFullScreen();
      controls.current?.leaveFocus();
      // whoever types elsewhere by now goes on
      if (document.activeElement === document.body) bubble.current?.focus({ preventScroll: true });
      return;
    }
    // the first time the scope does it, which must see it to keep it
    if (wasFolded.current) firstButton.current?.focus({ preventScroll: true });
    // an update would reload the client under somebody's hands; in the bubble it could wait for weeks
    markBusy("mini-app", true);
    return () => markBusy("mini-app", false);
  }, [isFolded, controls, firstButton, bubble]);

  useEffect(() => on("velk:call-begins", leaveFullScreen), []);
}
