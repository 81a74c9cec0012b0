/*
 * Checks dressing, painting, texts, moods and loading, partly with the real manifests under
 * `public/pets` and partly with small packs made up here. Those paths are relative, so the tests
 * must run from the folder that holds `public`. For loading, `fetch` is replaced before each test:
 * it reads from disk, notes each path in `asked`, and answers with a broken body while `isLost` is
 * set.
 */
import { readdirSync, readFileSync } from "node:fs";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  filterPetLayers,
  loadPetPose,
  PET_SPECIES,
  type PetPack,
  petDisplayName,
  petSwatchKeys,
  petText,
  poseForMood,
  recolorPetAnimation,
  resolvePetAccessories,
} from ".";

const readPack = (species: string): PetPack =>
  JSON.parse(readFileSync(`public/pets/${species}/manifest.json`, "utf8"));

it("dresses a pet in what its sex may wear, one thing a slot", () => {
  const frog = readPack("frog");
  const worn = (sex: "m" | "f" | "", acc?: string[] | null) => resolvePetAccessories(frog, { sex, acc });
  expect(worn("")).toEqual(["hat"]);
  expect(worn("f", null)).toEqual(["flower", "beads"]);
  // An empty list means that the pet wears nothing; only null or undefined brings back the usual
  // things.
  expect(worn("m", [])).toEqual([]);
  // The crown takes the slot from the hat and keeps its place in the order. The flower isn't for
  // males, and "toString" is no entry of the table itself.
  expect(worn("m", ["hat", "flower", "crown", "bow_tie", "toString"])).toEqual(["crown", "bow_tie"]);
});

it("leaves out layers at any depth, and never touches what it was given", () => {
  // Only the two prefixes decide: a bare "hat" stays, and so does a name that isn't a string.
  const names = ["acc:hat", "acc:crown", "sex:f", "sex:m", "hat", 5];
  const animation = { layers: [{ nm: "body", shapes: names.map((nm) => ({ nm })) }] };
  const before = JSON.stringify(animation);
  expect(filterPetLayers(animation, ["hat"], "m")).toEqual({
    layers: [{ nm: "body", shapes: ["acc:hat", "sex:m", "hat", 5].map((nm) => ({ nm })) }],
  });
  expect(JSON.stringify(animation)).toBe(before);
});

it("paints a coat over exactly the colours of its parts", () => {
  const pack = {
    palette: { ink: "#010101", fur: "#020202" },
    coats: { red: { name: {}, colors: { fur: "#FF0000", tail: "#00FF00" } } },
  };
  const step = 1 / 255;
  const fill = (k: number[], more = {}) => ({ ty: "fl", c: { k, ...more } });
  // Fur is 2/255 a channel. The second fill is off by 0.001, under the tolerance of 0.0015, and is
  // painted; the third is off by a whole step, about 0.0039, and stays. The coat has no colour for
  // ink, and a fill with `a` set is left alone.
  const drawn = [
    fill([2 * step, 2 * step, 2 * step, 0.5]),
    fill([2 * step + 0.001, 2 * step, 2 * step]),
    fill([3 * step, 2 * step, 2 * step, 1]),
    fill([step, step, step, 1]),
    fill([2 * step, 2 * step, 2 * step, 1], { a: 1 }),
  ];
  const painted = recolorPetAnimation({ shapes: drawn }, pack, "red").shapes;
  // Opacity survives the painting: 0.5 stays, and a missing one becomes 1.
  expect(painted).toEqual([fill([1, 0, 0, 0.5]), fill([1, 0, 0, 1]), ...drawn.slice(2)]);
  expect(recolorPetAnimation({ shapes: drawn }, pack, "constructor").shapes).toBe(drawn);
});

it("finds two colours of every species by which its coats differ", () => {
  for (const species of PET_SPECIES) {
    const pack = readPack(species);
    const [fur, tip] = petSwatchKeys(pack);
    // A coat that doesn't name a part shows the palette's colour there, so that is what gets
    // compared.
    const looks = Object.values(pack.coats).map(
      ({ colors }) => `${colors[fur] ?? pack.palette[fur]} ${colors[tip] ?? pack.palette[tip]}`,
    );
    expect(new Set(looks).size, `${species}: ${fur}, ${tip}`).toBe(looks.length);
  }
});

it("speaks of a pet by its name, sex and language", () => {
  const dog = readPack("dog");
  const names = [
    petDisplayName({ name: "Рекс", sex: "m" }, dog),
    petDisplayName({ name: "", sex: "f" }, dog, "en"),
    petDisplayName({ name: "", sex: "" }, dog),
    petDisplayName({ name: "", sex: "f" }, null),
  ];
  expect(names).toEqual(["Рекс", dog.defaultNameBySex?.f?.en, dog.defaultName.ru, "Питомец"]);
  const texts = { tap: { ru: { m: "он", f: "она" }, en: "it" } };
  expect(petText({ texts }, "tap", "ko", "f", "")).toBe("она");
  expect(petText({ texts }, "tap", "en", "f", "")).toBe("it");
  expect(petText({ texts }, "purr", "en", "f", "none")).toBe("none");
});

it("lets only pets that lack nothing sleep at night", () => {
  // Built in local time, as `getHours` reads it, so the result doesn't depend on the machine's
  // time zone.
  const at = (hour: number) => new Date(2026, 4, 10, hour);
  expect([6, 7, 22, 23].map((hour) => poseForMood("happy", at(hour)))).toEqual([
    "sleep",
    "purr",
    "purr",
    "sleep",
  ]);
  expect(poseForMood("hungry", at(2))).toBe("sad");
});

/** Requests for files, as they came. */
let asked: string[];
let isLost: boolean;

beforeEach(() => {
  asked = [];
  isLost = false;
  vi.stubGlobal("fetch", async (path: string) => {
    asked.push(path);
    // The status is 200, so `response.ok` lets it pass and parsing the JSON is what fails.
    if (isLost) return new Response("<html>", { status: 200 });
    return new Response(readFileSync(`public${path.replace(/\?.*/, "")}`, "utf8"));
  });
});
afterEach(() => vi.unstubAllGlobals());

// The loaded packs and poses outlive a test, so the list of requests below holds only while no
// earlier test loads a bunny.
it("loads a pose once for all who look alike, and again after a failure", async () => {
  isLost = true;
  await expect(loadPetPose("bunny", "walk")).rejects.toThrow();
  isLost = false;
  const [plain, usual, unknown] = await Promise.all([
    loadPetPose("bunny", "walk"),
    loadPetPose("bunny", "walk", { coat: "white", sex: "" }),
    loadPetPose("bunny", "walk", { coat: "toad" }),
  ]);
  expect(usual.data).toBe(plain.data);
  expect(unknown.data).toBe(plain.data);
  expect((await loadPetPose("bunny", "walk", { coat: "mint" })).data).not.toBe(plain.data);

  isLost = true;
  await expect(loadPetPose("bunny", "walk", { sex: "f" })).rejects.toThrow();
  isLost = false;
  await loadPetPose("bunny", "walk", { sex: "f" });
  // The manifest comes twice, since the first try failed there before any pose was asked for.
  // `walk.json` comes once for four looks, as mint is painted from the file already loaded.
  // `walk-f.json` failed once and was asked for again.
  expect(asked).toEqual([
    "/pets/bunny/manifest.json",
    "/pets/bunny/manifest.json",
    "/pets/bunny/walk.json?r=11",
    "/pets/bunny/walk-f.json?r=11",
    "/pets/bunny/walk-f.json?r=11",
  ]);
  expect((await loadPetPose("bunny", "periscope")).pose.file).toBe("sit.json");
});

it("knows every species that has pictures", () => {
  // Sorted on both sides, because the catalogue has an order of its own.
  expect(readdirSync("public/pets").sort()).toEqual([...PET_SPECIES].sort());
});
