/*
 * Checks the parts of the stage that need no drawing: both layouts, the speaking detector and the
 * choice of the large tile. The detector gets its times from a table, so no clock or timer takes
 * part.
 */
import { expect, it } from "vitest";
import { gridLayout, speakerLayout } from "./layout";
import { SpeakingDetector } from "./speaking";
import { mainTile, type StageChoice } from "./tiles";

const places = (tiles: ReturnType<typeof gridLayout>) => tiles.map(({ x, y, w, h }) => [x, y, w, h]);

it("lays out a grid as large as it fits", () => {
  expect(places(gridLayout(5, 1200, 700))).toEqual([
    [0, 0, 395, 346],
    [403, 0, 395, 346],
    [805, 0, 395, 346],
    [201, 354, 395, 346],
    [604, 354, 395, 346],
  ]);
  // Here the narrowest shape cuts the height: 328 * 16 / 9 is 583, and half of the 17 px left over
  // puts the row 8 px down.
  expect(places(gridLayout(3, 1000, 600))).toEqual([0, 336, 672].map((x) => [x, 8, 328, 583]));
  expect(gridLayout(0, 100, 100)).toEqual([]);
});

it("puts the others into a strip", () => {
  const tall = speakerLayout(2, 400, 800);
  expect(places([tall.main, ...tall.strip])).toEqual([
    [0, 0, 400, 632],
    [76, 640, 120, 160],
    [204, 640, 120, 160],
  ]);
  // Four strip tiles of 144 px and three gaps take 600 of the 720 px, hence the first one at 60.
  const wide = speakerLayout(4, 1280, 720);
  expect(places([wide.main, ...wide.strip])).toEqual([
    [0, 0, 1016, 720],
    ...[60, 212, 364, 516].map((y) => [1024, y, 256, 144]),
  ]);
});

it("shows whoever really speaks, and keeps them through short pauses", () => {
  const detector = new SpeakingDetector();
  // One detector takes the rows in turn, so each depends on those before it. At 1250 anna has
  // spoken for 250 ms, too short for `START_MS`; at 1500 it is 500 and she is chosen. At 2300 she
  // was last loud 800 ms ago and is kept; at 2800 it is 1300, over `KEEP_MS`, and boris takes her
  // place.
  const levels: Array<[now: number, anna: number, boris: number, speaking: string[], active: string | null]> =
    [
      [1000, 0.2, 0, ["anna"], null], // perhaps a cough
      [1250, 0.2, 0, ["anna"], null],
      [1500, 0.2, 0, ["anna"], "anna"],
      [1750, 0, 0.5, ["anna", "boris"], "anna"],
      [2300, 0, 0.5, ["boris"], "anna"],
      [2800, 0, 0.5, ["boris"], "boris"],
      [5000, 0, 0, [], "boris"],
    ];
  for (const [now, anna, boris, speaking, active] of levels) {
    const heard = detector.sample({ peers: { anna, boris }, local: 0 }, "me", now);
    // `now` is compared too, so that a failure tells which row it was.
    expect([now, heard, detector.activeSpeaker]).toEqual([now, speaking, active]);
  }
});

/**
 * Each case overrides only the choices it is about.
 */
const NO_CHOICE: StageChoice = { mode: "grid", pinnedId: null, sentBack: new Set(), activeSpeaker: null };

it.each<[string, string | undefined, Partial<StageChoice>]>([
  ["a shared screen comes first", "anna#screen", { mode: "speaker", activeSpeaker: "boris" }],
  ["but for a tile that was enlarged", "boris", { pinnedId: "boris" }],
  ["one screen sent back leaves the other", "boris#screen", { sentBack: new Set(["anna#screen"]) }],
  ["both sent back leave all alike", undefined, { sentBack: new Set(["anna#screen", "boris#screen"]) }],
  ["an enlarged one that has left counts no more", "anna#screen", { pinnedId: "lena" }],
])("shows large: %s", (_, expected, choice) => {
  // Both screens are there in every case, so the expected one shows which of the two wins, not
  // merely that a screen does.
  const ids = ["anna#screen", "boris#screen", "anna", "boris", "me"];
  const tiles = ids.map((id) => ({
    id,
    name: id,
    video: false,
    screen: id.endsWith("#screen"),
    self: id === "me",
  }));
  expect(mainTile(tiles, { ...NO_CHOICE, ...choice })?.id).toBe(expected);
});

it("shows large whoever speaks, else the first of the others, and nobody who is alone", () => {
  // One's own tile stands first on purpose: taking simply the first tile would give "me" instead
  // of "anna".
  const tiles = ["me", "anna", "boris"].map((id) => ({ id, name: id, video: false, self: id === "me" }));
  const speaker = { ...NO_CHOICE, mode: "speaker" as const };
  expect(mainTile(tiles, { ...speaker, activeSpeaker: "boris" })?.id).toBe("boris");
  expect(mainTile(tiles, speaker)?.id).toBe("anna");
  expect(mainTile(tiles.slice(0, 1), speaker)).toBeNull();
});
