import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, test } from "vitest";
import { THING_COLOURS } from "./things.mjs";

const FOLDER = "public/pets";
const readJson = (path: string) => JSON.parse(readFileSync(`${FOLDER}/${path}`, "utf8"));

// biome-ignore lint/suspicious/noExplicitAny: pose files are trees of the player's own making
type Node = any;

function listNodes(node: Node): Node[] {
  if (!node || typeof node !== "object") return [];
  return [node, ...Object.values(node).flatMap(listNodes)];
}

const channels = (hex: string) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255);
/** The client takes two colours this close to each other for the same when it paints a coat. */
const isSame = (a: number[], b: number[]) => a.every((part, at) => Math.abs(part - b[at]!) < 0.0015);

/** Poses that show the whole animal; other ones shut its eyes, turn it round or put it to bed. */
const WHOLE = ["sit", "walk", "lie", "sad"];
/** The soles of its feet: only who sits shows them. */
const SOLE = "pad";

/** The movement around a moment: two keys and the way between them, seen from that moment. */
function stretchAt(keys: Node[], time: number) {
  const next = keys.findIndex((key) => key.t > time);
  const [from, to] = next < 0 ? keys.slice(-1) : keys.slice(next - 1, next + 1);
  if (from.t === time || !to) return from.s;
  const { t, ...rest } = from;
  return { ...rest, since: (time - t).toFixed(1), until: (to.t - time).toFixed(1), to: to.s };
}

describe.each(readdirSync(FOLDER))("%s", (species) => {
  const pack = readJson(`${species}/manifest.json`);
  const files = readdirSync(`${FOLDER}/${species}`).filter((file) => file !== "manifest.json");

  test("has a file for each pose, and no other", () => {
    const named = Object.values<Node>(pack.poses).flatMap(({ file, files }) => [
      file,
      ...Object.values(files ?? {}),
    ]);
    expect([...new Set(named)].sort()).toEqual(files.sort());
  });

  test("tells every part and thing apart by its colour", () => {
    const all = [...Object.values<string>(pack.palette), ...Object.values(THING_COLOURS)].map(channels);
    for (const [at, colour] of all.entries()) {
      expect(all.findIndex((other) => isSame(colour, other))).toBe(at);
    }
  });

  test.each(files)("%s can be painted and dressed, and goes round without a jump", (file) => {
    const animation = readJson(`${species}/${file}`);
    expect([animation.w, animation.h]).toEqual(pack.canvas);
    const nodes = listNodes(animation);

    const colours = nodes.filter(({ ty }) => ty === "fl" || ty === "st").map(({ c }) => c.k);
    const known = [...Object.values<string>(pack.palette), ...Object.values(THING_COLOURS)].map(channels);
    expect(colours.filter((colour) => !known.some((one) => isSame(one, colour)))).toEqual([]);
    const pose = file.replace(/(-f)?\.json$/, "");
    const missing = Object.entries<string>(pack.palette)
      .filter(([, hex]) => !colours.some((colour) => isSame(channels(hex), colour)))
      .map(([part]) => part);
    if (WHOLE.includes(pose)) expect(missing.filter((part) => pose === "sit" || part !== SOLE)).toEqual([]);
    expect(missing).not.toContain("ink");
    expect(missing).not.toContain("fur");
    expect(missing).not.toContain("skin");

    const names = new Set<string>(nodes.map(({ nm }) => nm).filter((name) => name?.startsWith("acc:")));
    const sex = pack.poses[pose].files && (file.endsWith("-f.json") ? "f" : "m");
    const worn = Object.entries<Node>(pack.accessories).filter(
      ([, one]) => !sex || !one.sex || one.sex.includes(sex),
    );
    expect([...names].sort()).toEqual(worn.map(([id]) => `acc:${id}`).sort());
    const rules = new Set(animation.layers.filter(({ nm }: Node) => nm).map(({ ind }: Node) => ind));
    expect(animation.layers.filter(({ parent }: Node) => rules.has(parent))).toEqual([]);

    for (const { k } of nodes.filter(({ a }) => a === 1)) {
      expect(stretchAt(k, animation.op)).toEqual(stretchAt(k, 0));
    }
  });
});
