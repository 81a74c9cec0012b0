import { X } from "lucide-react";
import { type PointerEvent, type RefObject, useEffect, useRef, useState } from "react";
import { Avatar, classes } from "@/components/kit";
import { closeMiniApp, restoreMiniApp } from "@/components/mini-apps/opening";
import { listen } from "@/platform/cleanup";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import type { MiniAppBot } from "@/server/api/records";
import { BUBBLE_SIZE, clampTop, dropBubble, storedBubblePlace } from "./bubble-place";

/** A press that moves less is still a tap. */
const DRAG_FROM_PX = 8;
const SIDE_GAP = 12;

interface BubbleProps {
  bot: MiniAppBot;
  name: string;
  /** Brings the app back. */
  button: RefObject<HTMLButtonElement | null>;
}

/** The folded app: a tap brings it back, a drag takes the bubble to another place. */
export function Bubble({ bot, name, button }: BubbleProps) {
  const t = useT();
  const [height, setHeight] = useState(window.innerHeight);
  useEffect(() => listen(window, "resize", () => setHeight(window.innerHeight)), []);
  const [place, setPlace] = useState(() => storedBubblePlace(height));
  const [dragged, setDragged] = useState<{ x: number; y: number } | null>(null);
  const start = useRef<{ x: number; y: number } | null>(null);
  /** Set by a drag, so that the click at its end doesn't open the app. */
  const hasMoved = useRef(false);

  const onMove = ({ clientX: x, clientY: y }: PointerEvent) => {
    if (!start.current) return;
    if (!hasMoved.current && Math.hypot(x - start.current.x, y - start.current.y) < DRAG_FROM_PX) return;
    hasMoved.current = true;
    setDragged({ x: x - BUBBLE_SIZE / 2, y: clampTop(y - BUBBLE_SIZE / 2, height) });
  };
  const end = () => {
    start.current = null;
    setDragged(null);
  };

  const left = place.side === "left" ? `${SIDE_GAP}px` : `calc(100% - ${BUBBLE_SIZE + SIDE_GAP}px)`;
  const rest = { left, top: clampTop(place.y, height) };
  return (
    <div
      ref={standing.note}
      className={classes(
        "fixed z-bubble size-[56px]",
        !dragged && "transition-[left,top] duration-normal motion-reduce:transition-none",
      )}
      style={dragged ? { left: dragged.x, top: dragged.y } : rest}
    >
      <button
        ref={button}
        type="button"
        aria-label={t("Развернуть {name}", { name })}
        className="press lift-2 size-[56px] touch-none overflow-hidden rounded-pill bg-card"
        onPointerDown={(event) => {
          event.currentTarget.setPointerCapture(event.pointerId);
          start.current = { x: event.clientX, y: event.clientY };
          hasMoved.current = false;
        }}
        onPointerMove={onMove}
        onPointerUp={({ clientX: x, clientY: y }) => {
          if (hasMoved.current) setPlace(dropBubble({ x, y }, window.innerWidth, height));
          end();
        }}
        onPointerCancel={end}
        onClick={({ detail }) => {
          // keys (`detail` 0) always count: a finger's drag leaves `hasMoved` set, since it ends without a click
          if (!hasMoved.current || detail === 0) restoreMiniApp();
          hasMoved.current = false;
        }}
      >
        <Avatar
          id={bot.id}
          avatarUrl={bot.avatar_url}
          className="pointer-events-none size-[56px] rounded-pill"
        />
      </button>
      <button
        type="button"
        aria-label={t("Закрыть {name}", { name })}
        onClick={closeMiniApp}
        // no larger area for the finger: it would cover the bubble
        className="press lift-1 absolute -top-2 -right-2 grid size-[28px] place-items-center rounded-pill bg-card text-ink"
      >
        <X size={14} />
      </button>
    </div>
  );
}
