/*
 * Checks which sounds groupSounds lists, and in what order, for several searches and settings over
 * one small catalogue.
 */
import { expect, it } from "vitest";
import type { NotificationSound } from "@/server/api/records";
import { groupSounds, type SoundSearch } from "./groups";

/**
 * The pack's name equals its id unless overridden, as for c and d: two packs sharing a name.
 */
const sound = (
  id: string,
  pack: string | null,
  more: Partial<NotificationSound> = {},
): NotificationSound => ({
  id,
  name: `Звук ${id}`,
  url: `/media/${id}`,
  pack,
  pack_name: pack,
  ...more,
});
const catalogue = [
  sound("a", "Ящик"),
  sound("b", null),
  sound("c", "1", { pack_name: "Мемы" }),
  sound("d", "2", { pack_name: "Мемы" }),
  sound("e", "Чужой", { pack_mine: false }),
  sound("f", "Чужой", { pack_mine: false }),
  sound("g", "Ночь", { pack_adult: true }),
];

// Each string is one group. In the second case f appears without e: only the chosen sound of an
// unoffered pack is listed.
it.each<[Partial<SoundSearch>, string[]]>([
  [{}, ["c", "d", "a", "b"]],
  [{ current: "f", withAdult: true }, ["c", "d", "g", "f", "a", "b"]],
  [{ search: " МЕМ" }, ["c", "d"]],
  [{ search: "звук b" }, ["b"]],
  [{ search: "звук e" }, []],
])("with %j lists %j", (how, ids) => {
  const groups = groupSounds(catalogue, { search: "", withAdult: false, ...how });
  expect(groups.map(({ sounds }) => sounds.map(({ id }) => id).join())).toEqual(ids);
});
