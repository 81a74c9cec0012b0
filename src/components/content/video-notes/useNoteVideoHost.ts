import { type RefObject, useLayoutEffect, useRef } from "react";
import { type HostLook, hostNoteVideo } from "./player";

/** A box that shows the playing note while `active`. React must draw nothing into it. */
export function useNoteVideoHost(active: boolean, { fit, clip }: HostLook): RefObject<HTMLDivElement | null> {
  const box = useRef<HTMLDivElement>(null);
  // before the next frame: an element outside the page would stop, and one in a left box would flash
  useLayoutEffect(() => {
    if (active && box.current) return hostNoteVideo(box.current, { fit, clip });
  }, [active, fit, clip]);
  return box;
}
