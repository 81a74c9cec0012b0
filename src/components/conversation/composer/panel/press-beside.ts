import { after, Cleanup, listen } from "@/platform/cleanup";

/** A click, or the wish for a menu, comes right after the press that it belongs to. */
const CLICK_MS = 80;

/**
 * Closes something once a press beside it is over. In the feed, which moves then, the press does nothing else: its end
 * would hit another message.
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
        // its row would count the press, and wait for a long one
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
