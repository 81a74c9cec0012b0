/*
 * Checks the reading helpers against real layout: small feeds are built in the page and scrolled,
 * and what is measured is compared with sums that can be done by hand. Page and localStorage are
 * emptied after each test, but positions held in the module's memory stay, so tests that store one
 * need different feed names.
 */
import { afterEach, expect, it } from "vitest";
import {
  captureFeedAnchor,
  lastVisibleItemId,
  MESSAGE_ITEMS,
  neighbourOf,
  POST_ITEMS,
  readFeedPosition,
  restFarBlocks,
  restoreFeedAnchor,
  writeFeedPosition,
} from ".";

afterEach(() => {
  document.body.replaceChildren();
  localStorage.clear();
});

/** A feed 200 px high; each item is as high as given, 0 being a collapsed one. */
function feed(heights: Record<string, number>): HTMLElement {
  const box = document.createElement("div");
  box.style.cssText = "height: 200px; overflow: auto; position: relative; scroll-behavior: smooth";
  for (const [name, height] of Object.entries(heights)) {
    const item = document.createElement("div");
    item.id = `msg-${name}`;
    item.style.cssText = `height: ${height}px; overflow: hidden`;
    box.append(item);
  }
  document.body.append(box);
  return box;
}
/**
 * Overrides the box's smooth scrolling, so that the new position is already there when the next
 * line measures it.
 */
const scrollTo = (box: HTMLElement, top: number) => box.scrollTo({ top, behavior: "instant" });

it("remembers which message was being read, and goes back to it", () => {
  const box = feed({ a: 100, gone: 0, b: 150, c: 100, d: 400 });
  scrollTo(box, 130);
  // b begins at 100, so its offset is 100 - 130 = -30. The view ends at 330 and c spans 250 to
  // 350, hence c is the last one seen.
  const anchor = { bottom: false, id: "b", offset: -30, seen: "c" };
  expect(captureFeedAnchor(box, MESSAGE_ITEMS)).toEqual(anchor);
  // Measured 120 px further down, at 250, where c begins: offset 0.
  expect(captureFeedAnchor(box, MESSAGE_ITEMS, 120)).toEqual({ ...anchor, id: "c", offset: 0 });
  expect(lastVisibleItemId(box, MESSAGE_ITEMS)).toBe("c");

  writeFeedPosition("chat:1", captureFeedAnchor(box, MESSAGE_ITEMS));
  // The older row pushes b's top to 400; with the offset of -30 the view belongs at 430.
  box.firstElementChild?.before(...feed({ older: 300 }).children);
  const stored = readFeedPosition("chat:1")!;
  expect(restoreFeedAnchor(box, MESSAGE_ITEMS, stored)).toBe(true);
  expect(box.scrollTop).toBe(430);
  expect(restoreFeedAnchor(box, MESSAGE_ITEMS, { ...anchor, bottom: false, id: "not drawn" })).toBe(false);
  expect(restoreFeedAnchor(box, MESSAGE_ITEMS, { bottom: true })).toBe(false);
  expect(box.scrollTop).toBe(430);
});

it("takes the last 39 pixels for the end", () => {
  const box = feed({ a: 500 });
  // The furthest scroll position is 500 - 200 = 300, so 261 leaves 39 px and 260 leaves 40.
  scrollTo(box, 261);
  expect(captureFeedAnchor(box, MESSAGE_ITEMS)).toEqual({ bottom: true });
  scrollTo(box, 260);
  expect(captureFeedAnchor(box, MESSAGE_ITEMS)).toMatchObject({ bottom: false, offset: -260 });
  expect(captureFeedAnchor(box, POST_ITEMS)).toEqual({ bottom: true });
});

it("asks the storage again for what it couldn't read", () => {
  localStorage.setItem("velk:feedpos:wall", "{");
  // The failed read must not be kept in memory, or the second one would never reach the storage.
  expect(readFeedPosition("wall")).toBeNull();
  localStorage.setItem("velk:feedpos:wall", '{"bottom":true}');
  expect(readFeedPosition("wall")).toEqual({ bottom: true });
});

it("lets far blocks rest at their height, and measures them anew when a row joins them", async () => {
  const box = feed({});
  const list = document.createElement("div");
  box.append(list);
  const addRow = (block: Element) => {
    const row = document.createElement("p");
    row.style.cssText = "height: 100px; margin: 0";
    block.append(row);
    return row;
  };
  // Ten blocks of 300 px, 3000 in all.
  const blocks = Array.from({ length: 10 }, () => {
    const block = document.createElement("div");
    block.dataset.block = "";
    list.append(block);
    for (let at = 0; at < 3; at++) addRow(block);
    return block;
  });
  const stop = restFarBlocks(box, list);
  const resting = () => blocks.map(({ style }) => (style.contentVisibility === "auto" ? "z" : "-")).join("");
  await expect.poll(resting).toBe("--zzzzzzzz");
  expect(box.scrollHeight).toBe(3000);

  const last = addRow(blocks[8]!);
  await expect.poll(() => box.scrollHeight).toBe(3100);
  await expect.poll(resting).toBe("--zzzzzzzz");
  // Neighbours are found across the border between two blocks.
  expect(neighbourOf(last, true)).toBe(blocks[9]!.firstElementChild);
  expect(neighbourOf(blocks[0]!.firstElementChild!, false)).toBeNull();

  // The browser stops at 3100 - 200 = 2900, within the last block.
  scrollTo(box, 3100);
  await expect.poll(resting).toBe("zzzzzzzz--");
  stop();
});
