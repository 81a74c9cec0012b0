import type { PetSex } from "@/server/api/records";
import type { PetPack } from "./records";

/** A pose file: the player's own tree of layers and shapes. */
export type PetAnimationData = Record<string, unknown>;

type Dress = Pick<PetPack, "accessories">;
type Paint = Pick<PetPack, "palette" | "coats">;

/** The table's own entry. Ids come from records, and one like "constructor" would find what every object has. */
export const ownEntry = <T>(table: Record<string, T> | undefined, key: string | undefined): T | undefined =>
  table && key !== undefined && Object.hasOwn(table, key) ? table[key] : undefined;

/** Which accessories a pet wears, one a slot; `acc` is its own list, null for what the species usually wears. */
export function resolvePetAccessories(
  { accessories = {} }: Dress,
  { sex, acc }: { sex?: PetSex | ""; acc?: readonly string[] | null },
): string[] {
  const chosen = acc ?? Object.keys(accessories).filter((id) => accessories[id]?.default === true);
  const worn = new Map<string, string>();
  for (const id of chosen) {
    const accessory = ownEntry(accessories, id);
    if (accessory && (!accessory.sex || accessory.sex.includes(sex || "m"))) worn.set(accessory.slot, id);
  }
  return [...worn.values()];
}

type Tree = unknown;

/**
 * A copy of the tree. `keep` chooses the elements of lists, `change` has the last word on each record. Written in
 * loops: a pose has thousands of nodes, and a list of entries for each would be thrown away at once.
 */
function copyTree(
  node: Tree,
  keep: (element: Tree) => boolean,
  change: (record: Record<string, Tree>) => Record<string, Tree>,
): Tree {
  if (node === null || typeof node !== "object") return node;
  if (Array.isArray(node)) {
    const list: Tree[] = [];
    for (const element of node) if (keep(element)) list.push(copyTree(element, keep, change));
    return list;
  }
  const record: Record<string, Tree> = {};
  const original = node as Record<string, Tree>;
  for (const key of Object.keys(original)) record[key] = copyTree(original[key], keep, change);
  return change(record);
}

const asIs = <T>(value: T): T => value;

/** The animation without accessories that the pet doesn't wear and without what only the other sex has. */
export function filterPetLayers(
  animation: PetAnimationData,
  accessories: readonly string[],
  sex: PetSex,
): PetAnimationData {
  const isShown = (element: Tree): boolean => {
    const name = (element as { nm?: unknown } | null)?.nm;
    if (typeof name !== "string") return true;
    if (name.startsWith("acc:")) return accessories.includes(name.slice(4));
    return !name.startsWith("sex:") || name.slice(4) === sex;
  };
  return copyTree(animation, isShown, asIs) as PetAnimationData;
}

/** Half a step of 1/255: dark parts of a drawing differ by a single step. */
const TOLERANCE = 0.0015;

const channelsOf = (hex: string): number[] =>
  [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255);

interface Painted {
  ty?: unknown;
  c?: { a?: unknown; k?: unknown };
}

/** A copy of the animation in one of its species' coats. */
export function recolorPetAnimation(
  animation: PetAnimationData,
  { palette, coats }: Paint,
  coat: string,
): PetAnimationData {
  const paints = Object.entries(ownEntry(coats, coat)?.colors ?? {}).flatMap(([part, colour]) => {
    const drawn = ownEntry(palette, part);
    return drawn ? [{ from: channelsOf(drawn), to: channelsOf(colour) }] : [];
  });
  if (paints.length === 0) return animation;
  const paint = (record: Record<string, Tree>) => {
    const { ty, c } = record as Painted;
    if ((ty !== "fl" && ty !== "st") || !c || c.a || !Array.isArray(c.k)) return record;
    const colour = c.k as number[];
    const found = paints.find(({ from }) =>
      from.every((channel, at) => Math.abs(channel - (colour[at] ?? -1)) < TOLERANCE),
    );
    return found ? { ...record, c: { ...c, k: [...found.to, colour[3] ?? 1] } } : record;
  };
  return copyTree(animation, () => true, paint) as PetAnimationData;
}
