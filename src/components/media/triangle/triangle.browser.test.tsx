/*
 * Checks the triangle's geometry and the timing of its turn, using real SVG measurements and
 * element animations. The outline is measured on a path element, the rim by its numbers, and the
 * turn by moving fake timers to either side of its middle.
 */
import { act, cleanup, render } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { innerTriangle, roundedTrianglePath, TriangleFrame } from ".";

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const shape = (down: boolean, width = 100, height = 100) => {
  const path = document.createElementNS("http://www.w3.org/2000/svg", "path");
  path.setAttribute("d", roundedTrianglePath(width, height, down));
  return path;
};

it.each([false, true])(
  "draws an outline that starts at the apex and runs to the right (down: %s)",
  (down) => {
    const path = shape(down);
    const length = path.getTotalLength();
    const start = path.getPointAtLength(0);
    const quarter = path.getPointAtLength(length / 4);
    // The path starts one radius (9) along the slanted side, at a height of about 8. Had it run
    // left instead, a quarter of the way would lie left of the middle.
    expect(Math.abs(start.y - (down ? 100 : 0))).toBeLessThan(10);
    expect(quarter.x).toBeGreaterThan(70);
    const svg = document.createElementNS("http://www.w3.org/2000/svg", "svg");
    svg.append(path);
    document.body.append(svg);
    // the corners are cut by their radius and not more
    const box = path.getBBox();
    expect(box.width).toBeGreaterThan(90);
    expect(box.height).toBeGreaterThan(90);
    svg.remove();
  },
);

it("leaves a rim of even width", () => {
  const { size, top } = innerTriangle(176, 3, false);
  // 3 * √5 is 6.71, and 176 - 3 - 6.71 is 166.29.
  expect([size.toFixed(2), top.toFixed(2)]).toEqual(["166.29", "6.71"]);
  expect(innerTriangle(176, 3, true).top).toBe(3);
});

it("turns over half-way, and not at all when it is called back before", () => {
  vi.useFakeTimers();
  const frame = (flip: boolean) => <TriangleFrame size={176} flip={flip} />;
  const { container, rerender } = render(frame(false));
  const box = container.firstElementChild as HTMLElement;
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  rerender(frame(true));
  expect(box.getAnimations()).toHaveLength(1);
  // Ten milliseconds short of the switch at 180.
  wait(170);
  rerender(frame(false));
  expect(box.getAnimations()).toHaveLength(0);
  // Long enough for the first timer to have fired, had it not been stopped.
  wait(500);
  expect(box.dataset.flip).toBeUndefined();
  rerender(frame(true));
  wait(190);
  expect(box.dataset.flip).toBe("1");
});
