import { type MouseEvent, type PointerEvent, useEffect, useState } from "react";
import { after } from "@/platform/cleanup";

const HOLD_MS = 450;
/** Fingers are never quite still. */
const STILL_PX = 8;

interface Holds {
  onTap: () => void;
  /** A finger stays. */
  onHold: () => void;
  onRightClick: () => void;
}

class Holding {
  #stop = () => {};
  #start: { x: number; y: number } | null = null;
  #hasHeld = false;

  press({ pointerType, clientX: x, clientY: y }: PointerEvent, onHold: () => void): void {
    this.cancel();
    this.#hasHeld = false;
    this.#start = pointerType === "touch" ? { x, y } : null;
    if (!this.#start) return;
    this.#stop = after(HOLD_MS, () => {
      this.#hasHeld = true;
      onHold();
    });
  }

  move({ clientX, clientY }: PointerEvent): void {
    const { x = clientX, y = clientY } = this.#start ?? {};
    if (Math.hypot(clientX - x, clientY - y) > STILL_PX) this.cancel();
  }

  cancel = (): void => this.#stop();

  /** The finger that has held doesn't tap as well. */
  takeTap(): boolean {
    const isTap = !this.#hasHeld;
    this.#hasHeld = false;
    return isTap;
  }

  /** Touch browsers tell of the same long press with this event. */
  get isTouched(): boolean {
    return this.#start !== null;
  }
  markHeld(): void {
    this.cancel();
    this.#hasHeld = true;
  }
}

/** Tells taps, long presses and right clicks apart; for the props of a button. */
export function useHold({ onTap, onHold, onRightClick }: Holds) {
  const [holding] = useState(() => new Holding());
  useEffect(() => holding.cancel, [holding]);
  return {
    onPointerDown: (event: PointerEvent) => holding.press(event, onHold),
    onPointerMove: (event: PointerEvent) => holding.move(event),
    onPointerUp: holding.cancel,
    onPointerCancel: holding.cancel,
    onClick: () => {
      if (holding.takeTap()) onTap();
    },
    onContextMenu: (event: MouseEvent) => {
      event.preventDefault();
      if (!holding.isTouched) return onRightClick();
      holding.markHeld();
      onHold();
    },
  };
}
