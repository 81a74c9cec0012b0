import { type MouseEvent, useRef } from "react";

/**
 * Handlers for the layer of a menu. Lifting the finger whose long press opened it may count as a tap on whatever
 * stands there now; only taps that began on the layer are meant for it.
 */
export function useOwnTaps() {
  const isPressed = useRef(false);
  return {
    onPointerDownCapture: () => {
      isPressed.current = true;
    },
    // nor may that finger move the focus
    onMouseDownCapture: (event: MouseEvent) => {
      if (!isPressed.current) event.preventDefault();
    },
    onClickCapture: (event: MouseEvent) => {
      // keys and assistive technology click without a pointer
      if (!isPressed.current && event.detail > 0) event.stopPropagation();
    },
  };
}
