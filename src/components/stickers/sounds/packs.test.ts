/*
 * Checks how picked files become titled sounds up to a limit, and which texts yield a pack id.
 */
import { expect, it } from "vitest";
import { addSounds, packIdIn } from "./packs";

const named = (names: string[]) => names.map((name) => new File(["x"], name));

it("calls new sounds by their files, and takes 50", () => {
  const first = addSounds([], named(["a.b.mp3", "Звонок", `${"я".repeat(70)}.wav`]));
  expect(first.map(({ title }) => title)).toEqual(["a.b", "Звонок", "я".repeat(64)]);
  // The three held sounds stay in front with their ids, which leaves room for 47 of the 60 files:
  // 0.mp3 to 46.mp3.
  const all = addSounds(first, named(Array.from({ length: 60 }, (_, at) => `${at}.mp3`)));
  expect([all.length, all[0]!.id, all.at(-1)!.title]).toEqual([50, first[0]!.id, "46"]);
});

const id = "0A1b2c3d-0000-4000-8000-000000000000";
it.each([
  [`https://ovk.invalid/sp/${id}?x`, id],
  [`Звуки\n/sp/${id}`, id],
  [`/sp/${id.slice(1)}`, undefined],
  [`/stp/${id}`, undefined],
])("finds the pack of %j", (text, found) => expect(packIdIn(text)).toBe(found));
