/*
 * Sends hand-made touch events to a list inside a scrollable sheet and checks two results: whether
 * the page was kept from scrolling, and whether the sheet closed. Each test starts at phone size
 * with a cleared mock, and sets scroll positions or window size before it draws.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { useSwipeToClose } from ".";

const close = vi.fn();
function Sheet() {
  return (
    <div ref={useSwipeToClose(close)} data-testid="sheet" style={{ height: 300, overflowY: "auto" }}>
      <div data-testid="list" style={{ height: 200, overflowY: "auto" }}>
        <div style={{ height: 900 }}>Люди</div>
      </div>
      <div style={{ height: 900 }} />
    </div>
  );
}

beforeEach(async () => {
  await page.viewport(390, 844);
  close.mockClear();
  render(<Sheet />);
});
afterEach(cleanup);

/** Draws one finger by these steps, 100 ms each, and lifts it; gives whether the page was kept from scrolling. */
function draw(...steps: number[]): boolean {
  const list = screen.getByTestId("list");
  let isKept = false;
  const send = (type: string, clientY: number, timeStamp: number) => {
    const finger = new Touch({ identifier: 1, target: list, clientX: 9, clientY });
    const touches = type === "touchend" ? [] : [finger];
    const event = new TouchEvent(type, {
      touches,
      changedTouches: [finger],
      bubbles: true,
      cancelable: true,
    });
    // The browser stamps events itself; set times make the flick's speed exact.
    Object.defineProperty(event, "timeStamp", { value: timeStamp });
    act(() => void list.dispatchEvent(event));
    isKept ||= event.defaultPrevented;
  };
  send("touchstart", 100, 0);
  for (const [at, dy] of steps.entries()) send("touchmove", 100 + dy, 100 * (at + 1));
  send("touchend", 100 + (steps.at(-1) ?? 0), 100 * steps.length);
  return isKept;
}

// Distance must exceed 120 px or speed 0.7 px/ms: 121 px passes by distance, 75 px in 100 ms by
// speed (0.75), while 119 px in 300 ms (about 0.4) fails both. Going up 5 px, past the 4 allowed,
// gives the whole touch to scrolling.
it.each([
  ["far enough", [20, 60, 121], {}, [1, true]],
  ["a short flick", [75], {}, [1, true]],
  ["not far enough", [20, 60, 119], {}, [0, true]],
  ["up first: that scrolls", [-5, 200], {}, [0, false]],
  ["from the middle of the content", [60, 200], { sheet: 40 }, [0, false]],
  ["from the middle of a list in it", [60, 200], { list: 40 }, [0, false]],
] as const)("closes a sheet that is drawn down %s", async (_, steps, scrolled, [closed, isKept]) => {
  for (const [name, top] of Object.entries(scrolled)) screen.getByTestId(name).scrollTop = top;
  expect(draw(...steps)).toBe(isKept);
  // Closing comes 170 ms after the finger lifts, so 200 outlasts it.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(close).toHaveBeenCalledTimes(closed);
});

it.each([
  ["a phone on its side", 844, 390, true],
  ["a tablet, which shows panels", 844, 1100, false],
] as const)("knows the sheets of %s", async (_, width, height, isDrawn) => {
  // Resizing after the render is enough, since the width is looked up at each touchstart.
  await page.viewport(width, height);
  expect(draw(20, 60)).toBe(isDrawn);
});
