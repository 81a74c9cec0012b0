import { useEffectEvent, useLayoutEffect, useRef } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";

const HOLD_MS = 450;
/** Browsers make a click out of a touch up to so much later. */
const GHOST_CLICK_MS = 500;

interface Press {
  press: () => void;
  /** On a long press or a right click. False when that does nothing: it then counts as an ordinary press. */
  hold: () => boolean;
}

const isOver = (element: Element, { clientX, clientY }: Touch): boolean =>
  element.contains(document.elementFromPoint(clientX, clientY));

/** A button that leaves focus, selection and keyboard where they are. React's own touch listeners can't do that. */
function attachPress(button: HTMLElement, { press, hold }: Press): () => void {
  const cleanup = new Cleanup();
  let touchedAt = Number.NEGATIVE_INFINITY;
  let isHeld = false;
  let disarm = () => {};
  const active = { passive: false };
  const on = <E extends Event>(type: string, act: (event: E) => void) =>
    cleanup.add(
      listen(
        button,
        type,
        (event: E) => {
          if (event.cancelable) event.preventDefault();
          act(event);
        },
        active,
      ),
    );
  const arm = () => {
    isHeld = false;
    disarm();
    disarm = after(HOLD_MS, () => {
      isHeld = hold();
    });
  };
  on("mousedown", ({ button: key }: MouseEvent) => {
    isHeld = false;
    if (key === 0) arm();
  });
  on("mouseup", () => disarm());
  on("mouseleave", () => disarm());
  on("touchstart", arm);
  on("touchend", ({ changedTouches, timeStamp }: TouchEvent) => {
    disarm();
    touchedAt = timeStamp;
    const [touch] = changedTouches;
    if (!isHeld && touch && isOver(button, touch)) press();
    isHeld = false;
  });
  on("touchcancel", () => disarm());
  on("contextmenu", ({ timeStamp }) => {
    // a long touch raises this event too
    if (!isHeld && timeStamp - touchedAt > GHOST_CLICK_MS) hold();
  });
  on("click", ({ timeStamp, detail }: MouseEvent) => {
    // a click by keyboard (`detail` is 0) had no press before it
    const endsHold = isHeld && detail > 0;
    isHeld = false;
    if (!endsHold && timeStamp - touchedAt > GHOST_CLICK_MS) press();
  });
  cleanup.add(() => disarm());
  return () => cleanup.run();
}

/** The ref of such a button. */
export function usePress(press: () => void, hold: () => boolean = () => false) {
  const button = useRef<HTMLButtonElement>(null);
  const onPress = useEffectEvent(press);
  const onHold = useEffectEvent(hold);
  useLayoutEffect(() => attachPress(button.current!, { press: () => onPress(), hold: () => onHold() }), []);
  return button;
}

/** For the other buttons around the field: a press by mouse or finger takes no focus, a click follows as usual. */
export const keepFocus = {
  onMouseDown: (event: { preventDefault(): void }): void => event.preventDefault(),
};
