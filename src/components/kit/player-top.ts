import { type RefObject, useLayoutEffect } from "react";
import { publishHeader } from "@/platform/edges";

/** For a screen that lies over the chat list, while it is the one that one looks at: bars float below its header. */
export function usePlayerTop(screen: RefObject<HTMLElement | null>, isActive: boolean): void {
  useLayoutEffect(() => {
    const header = isActive && screen.current?.querySelector("header");
    if (header) return publishHeader(header);
  }, [screen, isActive]);
}
