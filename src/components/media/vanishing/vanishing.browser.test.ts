/*
 * Plays the delete animations on real rows in a browser and checks what can be seen through
 * computed styles and the count of effect nodes. Most cases name the way to play through a global
 * value, start it on a row and wait for the page to reach the expected state. Undoing is tested
 * both after the end and midway, and storage, motion setting, rows and the global are put back
 * around each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { setMotionEnabled } from "@/platform/motion";
import {
  DELETE_ANIMATION_MS,
  DELETE_ANIMATIONS,
  getDeleteAnimation,
  playDeleteAnimation,
  resetDeleteAnimation,
  setDeleteAnimation,
} from ".";
import { pickDeleteAnimation } from "./choice";

/**
 * Tests write the name of a way here to get that one instead of a random one. A stored choice goes
 * before it, as the first test shows with "burn" and "fly".
 */
const page = globalThis as { __velkDeleteAnim?: unknown };

beforeEach(() => {
  localStorage.clear();
  setMotionEnabled(true);
});
afterEach(() => {
  document.body.replaceChildren();
  page.__velkDeleteAnim = undefined;
});

/**
 * The time beside the bubble lets a test see whether the rest of the row fades too. Another `mark`
 * makes a row in which no bubble can be found.
 */
function makeRow(content = '<span class="text-body">Привет</span>', mark = "data-bubble"): HTMLElement {
  const row = document.createElement("div");
  row.innerHTML = `<div style="display:flex"><i>12:00</i><div id="b" ${mark} style="width:200px;background:#abc">${content}</div></div>`;
  document.body.append(row);
  return row;
}
const nodesIn = (row: HTMLElement) => row.querySelectorAll("[data-del-fx]").length;
/** What of the row can be seen: its time, its bubble, and how much of that. */
const sightOf = (row: HTMLElement) => {
  const styleOf = (selector: string) => getComputedStyle(row.querySelector(selector)!);
  const { opacity, visibility, maskImage, clipPath, filter } = styleOf("[data-bubble]");
  // A bubble may be hidden by visibility or by opacity; both count as "gone", so the tests don't
  // depend on the means a way uses.
  const isThere = visibility === "visible" && Number(opacity) > 0;
  return [styleOf("i").opacity, isThere ? [opacity, maskImage, clipPath, filter].join(" ") : "gone"];
};
/**
 * Time and bubble at full opacity, followed by no mask, no clip path and no filter.
 */
const WHOLE = ["1", "1 none none none"];
const pass = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

describe("the way a message goes", () => {
  it("is what was chosen, and by chance never the same twice in a row", () => {
    const picks = Array.from({ length: 50 }, pickDeleteAnimation);
    // The last pick is compared with undefined and so never counts as a repeat.
    expect(picks.filter((pick, at) => pick === picks[at + 1])).toEqual([]);
    setDeleteAnimation("burn");
    page.__velkDeleteAnim = "fly";
    expect([getDeleteAnimation(), pickDeleteAnimation()]).toEqual(["burn", "burn"]);
    setDeleteAnimation("random");
    expect(localStorage.getItem("velk:deleteAnim")).toBeNull();
    localStorage.setItem("velk:deleteAnim", "fly");
    expect(getDeleteAnimation()).toBe("random");
  });
});

it.each([
  ["motion is off", () => setMotionEnabled(false), "data-bubble"],
  ["there is no bubble", () => {}, "data-other"],
])("only fades the row when %s", async (_, prepare, mark) => {
  prepare();
  const row = makeRow("", mark);
  playDeleteAnimation(row);
  await vi.waitFor(() => expect(getComputedStyle(row).opacity).toBe("0"));
  expect(nodesIn(row)).toBe(0);
  resetDeleteAnimation(row);
  expect(getComputedStyle(row).opacity).toBe("1");
});

/** One row for each way, all of them going. */
async function playAll(): Promise<HTMLElement[]> {
  const rows: HTMLElement[] = [];
  for (const kind of DELETE_ANIMATIONS) {
    page.__velkDeleteAnim = kind;
    const row = makeRow();
    playDeleteAnimation(row);
    // The nodes don't have to be there when the call returns. Waiting for them also ensures that
    // this kind has been taken up before the next round overwrites the shared global.
    await vi.waitFor(() => expect(nodesIn(row), kind).toBeGreaterThan(0), { interval: 5 });
    rows.push(row);
  }
  return rows;
}
/**
 * The name of the way stands beside each state, so a failed comparison shows which one differs.
 */
const all = (state: unknown) => DELETE_ANIMATIONS.map((kind) => [kind, state]);
const look = (rows: HTMLElement[], at: (row: HTMLElement) => unknown) =>
  rows.map((row, i) => [DELETE_ANIMATIONS[i], at(row)]);

it("leaves nothing to be seen in each of the seven ways, and everything can be had back", async () => {
  const rows = await playAll();
  // Counted from the start of the last row, so the earlier rows have had their full time as well.
  await pass(DELETE_ANIMATION_MS);
  await vi.waitFor(() => {
    expect(look(rows, sightOf)).toEqual(all(["0", "gone"]));
    expect(look(rows, nodesIn)).toEqual(all(0));
  });
  rows.forEach(resetDeleteAnimation);
  expect(look(rows, sightOf)).toEqual(all(WHOLE));
});

it("ends at once when the deletion is undone, and nothing follows", async () => {
  const rows = await playAll();
  await pass(200);
  rows.forEach(resetDeleteAnimation);
  // The first look comes right after the undoing, the second once the whole animation would have
  // ended, which would reveal a timer or animation still at work.
  for (const wait of [0, DELETE_ANIMATION_MS]) {
    await pass(wait);
    expect(look(rows, sightOf)).toEqual(all(WHOLE));
    expect(look(rows, nodesIn)).toEqual(all(0));
  }
});

it("copies nothing that plays, speaks or is found by its name", async () => {
  page.__velkDeleteAnim = "break";
  const row = makeRow(
    '<video id="v" autoplay></video><canvas width="20" height="10"></canvas><button>Да</button>',
  );
  const pen = row.querySelector("canvas")!.getContext("2d")!;
  // Cloning a canvas element doesn't clone its pixels. The opaque fill makes an alpha of 255 in
  // the copy the proof that the drawing was carried over.
  pen.fillRect(0, 0, 20, 10);
  playDeleteAnimation(row);
  await vi.waitFor(() => expect(nodesIn(row)).toBe(2));
  for (const copy of row.querySelectorAll<HTMLElement>("[data-del-fx]")) {
    expect([copy.inert, copy.querySelectorAll("video, [id], [data-bubble]").length]).toEqual([true, 0]);
    const drawing = [...copy.querySelectorAll("canvas")].find(({ width }) => width === 20)!;
    expect(drawing.getContext("2d")!.getImageData(5, 5, 1, 1).data[3]).toBe(255);
  }
});

it("dissolves what has no text to black out", async () => {
  page.__velkDeleteAnim = "redact";
  // The text body holds just a space, which is trimmed away, and no emoji, so redact finds nothing
  // to cover.
  const row = makeRow('<span class="text-body"> </span><canvas></canvas>');
  playDeleteAnimation(row);
  const bubble = row.querySelector("[data-bubble]")!;
  await vi.waitFor(() => expect(getComputedStyle(bubble).maskImage).toContain("svg"));
});
