import { afterPaint } from "@/platform/after-paint";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { hasFloatingBar } from "./bars";
import { settleSoon, standClear } from "./clear";

const PLAYER_TOP = "--player-top";

/** Headers of the screens that lie over each other; the last visible one is the page's header. */
const headers: HTMLElement[] = [];
let stopWaiting: (() => void) | null = null;

function publish(): void {
  stopWaiting = null;
  const { style } = document.documentElement;
  const speaking = headers.findLast((header) => header.offsetHeight > 0);
  const top = speaking ? `${Math.round(speaking.getBoundingClientRect().bottom)}px` : "";
  // changing a property of the root makes the browser recompute the styles of the whole page
  if (top === style.getPropertyValue(PLAYER_TOP)) return;
  style.setProperty(PLAYER_TOP, top);
  settleSoon();
}

/**
 * A switch of chats removes one header and adds the next: published once, after both. `isDrawing`: a frame is being
 * drawn, and another one need not be waited for.
 */
function publishSoon(isDrawing = false): void {
  if (stopWaiting) return;
  if (!hasFloatingBar()) {
    stopWaiting = isDrawing ? after(0, publish) : afterPaint(publish);
    return;
  }
  // visible bars must move in the same frame as the header
  stopWaiting = () => {};
  queueMicrotask(publish);
}

/**
 * Tells where the page's header ends, until undone: bars that float over the page begin there. `isBelow`: other screens
 * lie over this one, whenever they came.
 */
export function publishHeader(header: HTMLElement, isBelow = false): () => void {
  if (isBelow) headers.unshift(header);
  else headers.push(header);
  const cleanup = new Cleanup();
  cleanup.add(() => {
    headers.splice(headers.indexOf(header), 1);
    publishSoon();
    if (!isBelow) raise("velk:player-top");
  });
  // also tells of the first size
  const observer = new ResizeObserver(() => publishSoon(true));
  observer.observe(header);
  cleanup.add(() => observer.disconnect());
  cleanup.add(listen(window, "resize", () => publishSoon()));
  cleanup.add(standClear(header, "bar"));
  return () => cleanup.run();
}
