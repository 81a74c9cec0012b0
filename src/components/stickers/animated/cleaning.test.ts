/*
 * Checks cleanLottie, which takes the text of an animation and gives back cleaned text with a list
 * of its pictures, or throws. The first test mixes what must stay with what must go. The others
 * cover text that is no animation, small files that would multiply into endless drawing, and
 * ordinary repetition that must pass unchanged.
 */
import { expect, it } from "vitest";
import { cleanLottie } from "./cleaning";

const PIXEL = "data:image/png;base64,AAAA";

it("leaves shapes and easing, and nothing that runs or fetches", () => {
  const text = String.raw`{
    "layers": [{ "ln": "confirm", "cl": "fixed inset-0", "ty": 4, "shapes": [{ "ty": "tr", "r": {
      "a": 1, "\u0078": "while(true){}", "k": [{ "t": 0, "s": [0], "o": { "x": [0.3], "y": 0 }, "i": { "x": 0.5, "y": 1 } }]
    } }] }],
    "fonts": { "list": [{ "fName": "A", "fPath": "https://x.invalid/a.css", "origin": 1 }] },
    "assets": [
      { "id": "in", "p": "${PIXEL}", "u": "https://x.invalid/", "e": 0 },
      { "id": "out", "w": 9, "p": "https://x.invalid/a.png", "u": "", "e": 1 },
      { "id": "drawn", "p": "data:image/svg+xml,<svg/>" },
      { "id": "comp", "layers": [{ "tm": { "x": "thisComp.name" } }] }
    ]
  }`;
  const { text: clean, pictures } = cleanLottie(text);
  expect(clean).not.toMatch(/while|invalid|thisComp|fixed|confirm|svg/);
  const { layers, assets } = JSON.parse(clean);
  expect(layers[0].shapes[0].r.k[0].o).toEqual({ x: [0.3], y: 0 });
  expect(assets[0].p).toBe(PIXEL);
  // Pictures are listed in the order of the assets, with the replaced ones as they are after
  // cleaning. The asset made of layers adds none.
  expect(pictures).toEqual([PIXEL, assets[1].p, assets[2].p]);
  expect(assets[1]).toMatchObject({ w: 9, p: expect.stringMatching(/^data:image/) });
});

// The last three are valid JSON, but not an object with a list of layers.
it.each(["", "{", "[]", "null", '{"layers":{}}'])("takes %j for no animation", (text) =>
  expect(() => cleanLottie(text)).toThrow(),
);

const ten = <T>(make: (i: number) => T): T[] => Array.from({ length: 10 }, (_, i) => make(i));
const shapes = [{ ty: "gr", it: [{ ty: "rc" }, { ty: "fl" }] }];

// Each case is short as text but huge once drawn. The growing repeater starts at 2 copies, so the
// later 90000 must count as well. Dashes and gaps of 0.001 cut a line about 1273 long into over
// 600,000 pieces. Ten layers through ten levels make 10 to the power of 10. The message is checked
// too, so a failure for another reason doesn't pass.
it.each([
  ["a repeater", { layers: [{ shapes: [...shapes, { ty: "rp", c: { a: 0, k: 1e8 } }] }] }],
  [
    "a growing repeater",
    { layers: [{ shapes: [...shapes, { ty: "rp", c: { k: [{ s: [2] }, { s: [90000] }] } }] }] },
  ],
  ["a star of points", { layers: [{ shapes: [{ ty: "sr", pt: { a: 0, k: 1e6 }, or: { k: 9 } }] }] }],
  [
    "the shortest dashes",
    {
      layers: [
        {
          shapes: [
            {
              ty: "gr",
              it: [
                {
                  ty: "sh",
                  ks: {
                    k: {
                      v: [
                        [0, 0],
                        [900, 900],
                      ],
                      i: [
                        [0, 0],
                        [0, 0],
                      ],
                      o: [
                        [0, 0],
                        [0, 0],
                      ],
                    },
                  },
                },
                {
                  ty: "st",
                  d: [
                    { n: "d", v: { k: 0.001 } },
                    { n: "g", v: { k: 0.001 } },
                  ],
                },
              ],
            },
          ],
        },
      ],
    },
  ],
  ["masks over masks", { layers: [{ shapes, masksProperties: Array.from({ length: 999 }, () => ({})) }] }],
  ["a layer in itself", { layers: [{ refId: "a" }], assets: [{ id: "a", layers: [{ refId: "a" }] }] }],
  [
    "layers in layers",
    { layers: [{ refId: 0 }], assets: ten((id) => ({ id, layers: ten(() => ({ refId: id + 1, shapes })) })) },
  ],
])("refuses what multiplies without end: %s", (_, animation) =>
  expect(() => cleanLottie(JSON.stringify(animation))).toThrow("too much to draw"),
);

it("lets ordinary repetition be", () => {
  // A gap of 0 is fine here, because dash and gap together still advance by 20.
  const dashed = {
    ty: "st",
    d: [
      { n: "d", v: { k: 20 } },
      { n: "g", v: { k: 0 } },
      { n: "o", v: { k: 0 } },
    ],
  };
  const star = { ty: "sr", pt: { k: 5 }, or: { k: 200 }, ir: { k: 80 } };
  const comp = {
    id: "leaf",
    layers: [{ shapes: [...shapes, star, dashed, { ty: "rp", c: { a: 0, k: 12 } }] }],
  };
  // Ten layers with twelve copies each make 120, which must stay within the limit.
  const animation = { layers: ten(() => ({ refId: "leaf" })), assets: [comp] };
  expect(JSON.parse(cleanLottie(JSON.stringify(animation)).text)).toEqual(animation);
});
