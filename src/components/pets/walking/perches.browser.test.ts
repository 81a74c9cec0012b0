/*
 * Checks where pets may stand, by laying out real rows in the browser and comparing the perches
 * found with numbers worked out by hand. Every test goes through `lay`, which builds the page anew
 * and asks for the perches of the owner "anna". Rows are 100 px high and the layer begins where
 * the list does, so a part at `top` 70 in the third row has its edge at 270.
 */
import { afterEach, expect, it } from "vitest";
import { findPetPerches } from "./perches";

const SIZE = { height: 58, halfWidth: 30 };

interface Part {
  left: number;
  top: number;
  width: number;
  height: number;
  /** "bubble" when missing. */
  is?: "bubble" | "sticker" | "button" | "words";
}

/** A feed of 400 by 600 px with these rows, each 100 px high. */
function lay(rows: Array<{ by: string; parts: Part[] }>, takenRow?: number) {
  const drawPart = ({ is = "bubble", left, top, width, height }: Part) => {
    const place = `style="position:absolute;left:${left}px;top:${top}px;width:${width}px;height:${height}px"`;
    if (is === "button") return `<button ${place}></button>`;
    const marks = {
      bubble: 'data-bubble class="msg-bubble"',
      sticker: 'data-bubble class="msg-bare"',
      words: "",
    };
    return `<div ${marks[is]} ${place}></div>`;
  };
  const drawRow = ({ by, parts }: (typeof rows)[number]) =>
    `<li class="msg-row" data-sender-id="${by}" style="position:relative;height:100px"><div><div>
      ${parts.map(drawPart).join("")}</div></div></li>`;
  document.body.innerHTML = `
    <div id="scroller" style="position:fixed;inset:0 auto auto 0;width:400px;height:600px;overflow:auto">
      <div style="position:relative"><ol style="margin:0;padding:0;list-style:none"><div data-block>
        ${rows.map(drawRow).join("")}</div></ol><div id="layer" style="position:absolute;inset:0"></div></div></div>`;
  const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
  const feed = { scroller: find("#scroller"), list: find("ol"), layer: find("#layer") };
  // Without `takenRow` this is null, which no row equals, so every row is open to the pet.
  const taken = takenRow === undefined ? null : document.querySelectorAll("li")[takenRow];
  return findPetPerches(feed, "anna", SIZE, (row) => row !== taken).map(
    ({ own, top, left, right, free }) => ({
      own,
      top,
      from: Math.round(left),
      to: Math.round(right),
      free,
    }),
  );
}

afterEach(() => {
  document.body.innerHTML = "";
});

/**
 * Its edge leaves 60 px above it within its own row, 2 more than the pet's height.
 */
const wide: Part = { left: 0, top: 60, width: 300, height: 40 };

it("finds the widest free piece of each edge, whoever's words, names or buttons stand above it", () => {
  const found = lay([
    // too high: the pet's head would be cut off
    { by: "anna", parts: [{ ...wide, top: 20 }] },
    { by: "anna", parts: [{ left: 200, top: 70, width: 200, height: 30 }] },
    // the sender's name above the edge leaves less of it free
    {
      by: "boris",
      parts: [
        { ...wide, top: 70 },
        { is: "words", left: 0, top: 50, width: 60, height: 18 },
      ],
    },
    { by: "boris", parts: [{ is: "sticker", left: 0, top: 0, width: 300, height: 99 }] },
    { by: "anna", parts: [{ left: 0, top: 60, width: 90, height: 30 }] },
  ]);
  // A perch ends 33 px inside the bubble's own ends (200 + 33 = 233, 400 - 33 = 367), but 23 px
  // beside the words, which end at 60. The sticker gives no perch, nor does the last bubble, where
  // 33 px off both ends of 90 would leave a range of 24.
  expect(found).toEqual([
    { own: true, top: 170, from: 233, to: 367, free: SIZE.height },
    { own: false, top: 270, from: 83, to: 267, free: SIZE.height },
  ]);
});

it("lets pets stand on words where nothing is free, also for who comes second, but never on a button", () => {
  const above = (is?: Part["is"]) => ({
    by: "boris",
    parts: [
      { left: 0, top: 0, width: 400, height: 98 },
      ...(is ? [{ is, left: 0, top: 60, width: 150, height: 38 }] : []),
    ],
  });
  const below = { by: "anna", parts: [{ left: 0, top: 2, width: 400, height: 98 }] };
  // The upper bubble ends at 98, only 4 px above this edge, so the pet covers its words and `free`
  // is 0: it takes no taps there.
  expect(lay([above(), below])).toEqual([{ own: true, top: 102, from: 33, to: 367, free: 0 }]);
  // The button ends at 150, so the perch begins at 173, though a pet may cover the words around
  // it.
  expect(lay([above("button"), below])).toEqual([{ own: true, top: 102, from: 173, to: 367, free: 0 }]);
  const low = { by: "anna", parts: [{ ...wide, top: 34, height: 60 }] };
  // Here 36 px lie between the bubbles, from 98 to 134: too few for the whole pet, yet 30 of them
  // may take taps.
  expect(lay([above(), low])).toEqual([{ own: true, top: 134, from: 33, to: 267, free: 30 }]);
  const roomy = { by: "anna", parts: [wide] };
  // One edge with full room is enough to drop those over words; once its row is taken, the edge at
  // 102 comes back.
  expect(lay([above(), below, roomy]).map(({ top }) => top)).toEqual([260]);
  expect(lay([above(), below, roomy], 2).map(({ top }) => top)).toEqual([102]);
});
