/*
 * Checks on laid-out elements how floating things avoid each other and how bars, headers and
 * composers report the room they take. Elements have fixed positions in pixels, so the expected
 * places can be computed by hand. Things are moved in a later frame or timer, which is why
 * positions are polled. What is registered belongs to the whole page, so each test has to undo it.
 */
import { afterEach, expect, it } from "vitest";
import { coveredOf, coverWindow, publishBar, publishHeader, standClear } from ".";
import { type Box, wayClear } from "./clear";

const undos: Array<() => void> = [];
// Undos that a test has already called run here again, so a second call must do no harm.
afterEach(() => {
  for (const undo of undos.splice(0)) undo();
  document.body.replaceChildren();
  document.documentElement.removeAttribute("style");
});

function lay(style: string): HTMLElement {
  const element = document.createElement("div");
  element.style.cssText = `position: fixed; ${style}`;
  document.body.append(element);
  return element;
}
const stand = (kind: Parameters<typeof standClear>[1], style: string, headPx?: number) => {
  const element = lay(style);
  const undo = standClear(element, kind, headPx);
  undos.push(undo);
  return { element, undo };
};
const topOf = (element: Element) => Math.round(element.getBoundingClientRect().top);
const rootValue = (name: string) => document.documentElement.style.getPropertyValue(name);

const box = (top: number, bottom: number, left = 0, right = 100): Box => ({ left, top, right, bottom });
// The gap is 8 px. In the third row the ways are 140 - 8 - 150 = -18 and 400 + 8 - 100 = 308, and
// the shorter one wins. In the fourth, 7 and 68 are shorter than -68 but end on one of the two
// boxes. In the fifth, -18 would put the top at -8, outside the page.
it.each<[string, Box, Box[], number]>([
  ["stays where nothing is", box(100, 150), [box(0, 100), box(150, 200)], 0],
  ["doesn't mind what is beside it", box(100, 150), [box(100, 150, 100, 200)], 0],
  ["goes the shorter way", box(100, 150), [box(140, 400)], -18],
  ["passes by what stands behind the first", box(100, 150), [box(90, 160), box(165, 300)], -68],
  ["doesn't leave the page", box(10, 60), [box(50, 100)], 98],
  ["stays when there is no room", box(10, 60), [box(0, 600)], 0],
])("%s", (_, wanted, others, way) => {
  expect(wayClear(wanted, others, 600)).toBe(way);
});

it("moves a note off a button, and a toast off a menu but not off what the menu covers", async () => {
  const button = stand("button", "top: 200px; left: 0; width: 50px; height: 50px");
  const note = stand("note", "top: 190px; left: 0; width: 100px; height: 40px");
  await expect.poll(() => topOf(note.element)).toBe(152);
  const toast = stand("toast", "top: 100px; left: 0; width: 100px; height: 30px");
  expect(topOf(button.element)).toBe(200);
  stand("bar", "top: 90px; left: 0; width: 100px; height: 20px");
  // The bar offers the ways -48 and 18, but the note, now at 152, offers 152 - 8 - 130 = 14, which
  // also clears the bar. The full gap is kept to the box a way was computed from; here 4 px remain
  // to the bar.
  await expect.poll(() => topOf(toast.element)).toBe(114);
  const menu = stand("layer", "top: 0; left: 0; width: 100px; height: 500px", 60);
  // With a layer open, toasts heed layers alone. Just the top 60 px of this one count, so the
  // toast returns to its own place, over the bar.
  await expect.poll(() => topOf(toast.element)).toBe(100);
  menu.undo();
  await expect.poll(() => topOf(toast.element)).toBe(114);
  button.undo();
  await expect.poll(() => topOf(note.element)).toBe(190);
});

it("lets the header of the uppermost screen speak for the page", async () => {
  const list = publishHeader(lay("top: 0; left: 0; width: 100px; height: 150px"), true);
  undos.push(list);
  await expect.poll(() => rootValue("--player-top")).toBe("150px");
  // The later header replaces the value while it stands; undoing it brings back 150px, not an
  // empty value.
  const chat = publishHeader(lay("top: 0; left: 0; width: 100px; height: 60px"));
  await expect.poll(() => rootValue("--player-top")).toBe("60px");
  chat();
  await expect.poll(() => rootValue("--player-top")).toBe("150px");
});

it("tells how much of a scroll area is covered", () => {
  const screen = lay("inset: 0");
  const area = document.createElement("div");
  area.style.scrollPaddingTop = "calc(40px + var(--call-h, 0px))";
  screen.append(area);
  expect(coveredOf(area)).toEqual({ above: 40, below: 0 });
  undos.push(publishBar("nav", lay("bottom: 0; width: 100px; height: 70px")));
  const endCall = publishBar("call", lay("top: 0; width: 100px; height: 30px"));
  // Above, 40 px of padding and the call bar's 30 add up. Bars write their height at once, so
  // nothing is polled here.
  expect(coveredOf(area)).toEqual({ above: 70, below: 70 });
  coverWindow(screen, 120);
  // The larger of composer and navigation counts, not their sum: 120, not 190. The area inherits
  // the value set on the screen around it.
  expect(coveredOf(area)).toEqual({ above: 70, below: 120 });
  endCall();
  coverWindow(screen, null);
  expect(coveredOf(area)).toEqual({ above: 40, below: 70 });
});
