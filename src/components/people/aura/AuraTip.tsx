import { type RefObject, useEffect, useState } from "react";
import { createPortal } from "react-dom";
import { after, Cleanup, listen } from "@/platform/cleanup";

const REST_MS = 250;
const GAP_PX = 8;

/** Above the avatar, but never beyond the window's sides. */
function place(tip: HTMLElement | null, anchor: HTMLElement | null): void {
  if (!tip || !anchor) return;
  const { left, top, width } = anchor.getBoundingClientRect();
  const wanted = left + (width - tip.offsetWidth) / 2;
  const last = window.innerWidth - tip.offsetWidth - GAP_PX;
  tip.style.left = `${Math.max(GAP_PX, Math.min(wanted, last))}px`;
  tip.style.top = `${Math.max(GAP_PX, top - tip.offsetHeight - GAP_PX)}px`;
}

/**
 * Shows an aura's caption where a pointer rests on the avatar. Not the toolkit's tooltip: the chat list needs this one,
 * so the toolkit's code for placing would come with the first download.
 */
export function AuraTip({
  anchor: ref,
  color,
  text,
}: {
  anchor: RefObject<HTMLElement | null>;
  color: string;
  text: string;
}) {
  const [isOpen, setOpen] = useState(false);

  useEffect(() => {
    const anchor = ref.current;
    if (!anchor || !window.matchMedia("(hover: hover)").matches) return;
    const cleanup = new Cleanup();
    let stopWaiting = () => {};
    const close = () => {
      stopWaiting();
      setOpen(false);
    };
    const open = () => {
      stopWaiting = after(REST_MS, () => setOpen(true));
    };
    cleanup.add(listen(anchor, "pointerenter", open));
    cleanup.add(listen(anchor, "pointerleave", close));
    cleanup.add(listen(anchor, "pointerdown", close));
    cleanup.add(listen(window, "wheel", close, { capture: true, passive: true }));
    cleanup.add(close);
    return () => cleanup.run();
  }, [ref]);

  if (!isOpen) return null;
  return createPortal(
    <span
      ref={(tip) => place(tip, ref.current)}
      role="tooltip"
      data-state="open"
      className="popover-panel lift-2 pointer-events-none fixed z-popover flex max-w-[240px] items-center gap-2 rounded-[10px] bg-foreground px-2.5 py-1.5 text-small font-medium text-background"
    >
      <span className="size-2 shrink-0 rounded-pill" style={{ background: color }} />
      {text}
    </span>,
    document.body,
  );
}
