import { useLayoutEffect } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { raise } from "@/platform/events";

const PLAYER_TOP = "--player-top";
/** The header that speaks for the page. */
let topHeader: HTMLElement | null = null;

/**
 * Tells the players that float over the page where the header ends, until undone. Every change of it styles the whole
 * page anew: from chat to chat it stays as it is.
 */
function publishPlayerTop(header: HTMLElement): () => void {
  topHeader = header;
  const { style } = document.documentElement;
  const publish = () => {
    const { height, bottom } = header.getBoundingClientRect();
    const top = `${Math.round(bottom)}px`;
    if (height > 0 && style.getPropertyValue(PLAYER_TOP) !== top) style.setProperty(PLAYER_TOP, top);
  };
  const cleanup = new Cleanup();
  cleanup.add(() => {
    // the next window takes over within the same moment, or none does
    queueMicrotask(() => {
      if (topHeader !== header) return;
      topHeader = null;
      style.removeProperty(PLAYER_TOP);
      raise("velk:player-top");
    });
  });
  // also tells of the first size
  const observer = new ResizeObserver(publish);
  observer.observe(header);
  cleanup.add(() => observer.disconnect());
  cleanup.add(listen(window, "resize", publish));
  return () => cleanup.run();
}

/** For a screen that lies over the chat list, while it is the one that one looks at. */
export function usePlayerTop(screen: HTMLElement | null, isActive: boolean): void {
  useLayoutEffect(() => {
    const header = isActive && screen?.querySelector("header");
    if (header) return publishPlayerTop(header);
  }, [screen, isActive]);
}
