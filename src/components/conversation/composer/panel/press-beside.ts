import { after, Cleanup, listen } from "@/platform/cleanup";

/** The `click` or `contextmenu` event of a press follows within this time. */
const CLICK_MS = 80;

/**
 * Closes something after a press outside it. In the feed that press does nothing else: closing moves the messages, and
 * the click would hit another one.
 */
export function closeAfterPressBeside(isInside: (target: Element) => boolean, close: () => void): () => void {
  const cleanup = new Cleanup();
  const capture = { capture: true };
  let press: "none" | "beside" | "in feed" = "none";
  let stopWaiting = () => {};
  cleanup.add(() => stopWaiting());

  const keepFromFeed = (event: Event) => {
    if (press !== "in feed") return;
    event.preventDefault();
    event.stopPropagation();
  };
  cleanup.add(
    listen(
      document,
      "pointerdown",
      (event) => {
        const target = event.target as Element;
        press = isInside(target) ? "none" : target.closest(".chat-scroll .msg-row") ? "in feed" : "beside";
        // else the row would count a tap, or open its menu after a long press
        if (press === "in feed") event.stopPropagation();
      },
      capture,
    ),
  );
  for (const type of ["click", "contextmenu"]) cleanup.add(listen(document, type, keepFromFeed, capture));
  for (const type of ["pointerup", "pointercancel"]) {
    const end = () => {
      if (press === "none") return;
      stopWaiting();
      stopWaiting = after(CLICK_MS, close);
    };
    cleanup.add(listen(document, type, end, capture));
  }
  return () => cleanup.run();
}
