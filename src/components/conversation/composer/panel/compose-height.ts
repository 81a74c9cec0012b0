import type { WindowState } from "@/components/conversation/state";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { coverWindow } from "@/platform/edges";
import { on } from "@/platform/events";

const AIR_PX = 20;
/** The keyboard's event comes before the composer has stopped moving: it is measured again after these times. */
const KEYBOARD_CHECKS_MS = [50, 400];
/** A window that comes back is laid out anew over some frames. */
const WAKE_CHECKS_MS = [0, 16, 32, 300];

/** Takes the published height back. Not when measuring ends: the feed would jump in a window that is sliding away. */
export const forgetComposerHeight = (root: HTMLElement) => (): void => coverWindow(root, null);

const readPixels = (element: Element, property: string): number =>
  Number.parseFloat(getComputedStyle(element).getPropertyValue(property)) || 0;

/**
 * Tells the window how much room its composer takes over the feed, while it floats there: the feed ends above it, and
 * the cards and buttons over the feed stand there too. Measures until undone.
 */
export function publishComposerHeight(
  composer: HTMLElement,
  root: HTMLElement,
  { feed, view }: WindowState,
): () => void {
  const cleanup = new Cleanup();
  const pending = new Cleanup();
  let written = 0;
  const keepEnd = () => {
    if (view.get().pinnedToBottom) feed.current?.scrollToBottom();
  };
  const measure = () => {
    const extra = readPixels(root.querySelector(".chat-scroll") ?? root, "--compose-extra");
    const height = Math.round(composer.offsetHeight + readPixels(composer, "margin-bottom") - extra) + AIR_PX;
    if (height === written) return;
    written = height;
    coverWindow(root, height);
    keepEnd();
    const frame = requestAnimationFrame(keepEnd);
    pending.add(() => cancelAnimationFrame(frame));
  };
  const measureAfter = (delays: readonly number[]) => {
    pending.run();
    for (const ms of delays) pending.add(after(ms, measure));
  };

  const observer = new ResizeObserver(measure);
  observer.observe(composer, { box: "border-box" });
  cleanup.add(() => observer.disconnect());
  cleanup.add(on("velk:nav-space", measure));
  cleanup.add(on("velk:keyboard", () => measureAfter(KEYBOARD_CHECKS_MS)));
  const { visualViewport } = window;
  if (visualViewport) cleanup.add(listen(visualViewport, "resize", () => measureAfter(KEYBOARD_CHECKS_MS)));
  cleanup.add(() => pending.run());
  measure();
  measureAfter(WAKE_CHECKS_MS);
  return () => cleanup.run();
}
