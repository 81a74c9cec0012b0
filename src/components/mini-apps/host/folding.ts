import { type RefObject, useEffect, useRef } from "react";
import { markBusy } from "@/platform/log";
import { leaveFullScreen } from "@/platform/viewport";
import type { FrameControls } from "./AppFrame";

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
      // not when another element has the focus: somebody may be typing there
      if (document.activeElement === document.body) bubble.current?.focus({ preventScroll: true });
      return;
    }
    // not at the first opening: the focus scope must set the focus itself to keep it inside
    if (wasFolded.current) firstButton.current?.focus({ preventScroll: true });
    // no update while the app is in use, which would reload it; a folded one could hold updates up for weeks
    markBusy("mini-app", true);
    return () => markBusy("mini-app", false);
  }, [isFolded, controls, firstButton, bubble]);
}
