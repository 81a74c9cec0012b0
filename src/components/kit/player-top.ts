import { type RefObject, useLayoutEffect } from "react";
import { publishHeader } from "@/platform/edges";

/** For screens that cover the chat list: while `isActive`, floating bars stand below this screen's header. */
export function usePlayerTop(screen: RefObject<HTMLElement | null>, isActive: boolean): void {
  useLayoutEffect(() => {
    const header = isActive && screen.current?.querySelector("header");
    if (header) return publishHeader(header);
  }, [screen, isActive]);
}
