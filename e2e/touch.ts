import { expect, type Locator, type Page } from "@playwright/test";

export interface Point {
  x: number;
  y: number;
}

/** One finger on the page; the browser makes of it what it makes of a real one: touches, scrolling, taps. */
export async function fingerOn(page: Page) {
  const session = await page.context().newCDPSession(page);
  const send = (type: "touchStart" | "touchMove" | "touchEnd", touchPoints: Point[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  let at: Point = { x: 0, y: 0 };
  return {
    async down(point: Point) {
      at = point;
      await send("touchStart", [at]);
    },
    async move({ x = 0, y = 0 }: Partial<Point>, steps = 5) {
      const from = at;
      for (let step = 1; step <= steps; step++) {
        at = { x: from.x + (x * step) / steps, y: from.y + (y * step) / steps };
        await send("touchMove", [at]);
      }
    },
    up: () => send("touchEnd", []),
  };
}

/** Waits until it stands still: a finger would come down where it has been. */
export async function middleOf(target: Locator): Promise<Point> {
  let box = await target.boundingBox();
  const isStill = async () => {
    const before = box;
    box = await target.boundingBox();
    return box !== null && box.x === before?.x && box.y === before.y;
  };
  await expect.poll(isStill).toBe(true);
  const { x, y, width, height } = box!;
  return { x: x + width / 2, y: y + height / 2 };
}

/** Draws a finger over something, so many pixels to the right and down. */
export async function swipe(target: Locator, way: Partial<Point>): Promise<void> {
  const finger = await fingerOn(target.page());
  await finger.down(await middleOf(target));
  await finger.move(way);
  await finger.up();
}

/** Rests a finger on something until `whatAppears` is there, then lifts it. */
export async function hold(target: Locator, whatAppears: Locator): Promise<void> {
  const finger = await fingerOn(target.page());
  await finger.down(await middleOf(target));
  await whatAppears.waitFor();
  await finger.up();
}
