/** What a pack says of its species: names, coats, what it wears, and which file shows which pose. */
import { CANVAS, GROUND } from "./figure.mjs";

/** A text in the three languages. */
export const text = (/** @type {any} */ ru, /** @type {any} */ en, /** @type {any} */ ko) => ({ ru, en, ko });

const WARDROBE = {
  bow_tie: { name: text("Бабочка", "Bow tie", "나비넥타이"), slot: "neck" },
  beads: { name: text("Бусы", "Beads", "목걸이"), slot: "neck" },
  collar: { name: text("Ошейник", "Collar", "목줄"), slot: "neck" },
  bandana: { name: text("Бандана", "Bandana", "반다나"), slot: "neck" },
  bow_head: { name: text("Бантик", "Bow", "리본"), slot: "head" },
  flower: { name: text("Цветок", "Flower", "꽃"), slot: "head" },
  crown: { name: text("Корона", "Crown", "왕관"), slot: "head" },
  hat: { name: text("Шляпа", "Hat", "모자"), slot: "head" },
  headband: { name: text("Повязка", "Headband", "머리띠"), slot: "head" },
};

/**
 * @typedef {{
 *   species: string, name: object, defaultName: object, defaultNameOfGirls: object, tap: object, sounds: object, speed: number,
 *   palette: Record<string, string>, coats: Record<string, [object, Record<string, string>?]>,
 *   wears: Partial<Record<keyof typeof WARDROBE, { sex?: string[], default?: true }>>, extras?: object, revision?: number,
 *   poses: Record<string, (sex: "m" | "f") => import("./figure.mjs").Figure>, hasGirls?: boolean, alike?: Record<string, string>
 * }} Species `revision` goes up when published drawings change, so that clients ask for them again; `alike` names poses that show another one's file; `hasGirls`: each sex has files of its own
 */

/** @param {Species} species */
export function manifestOf({
  species,
  poses,
  alike = {},
  hasGirls,
  coats,
  wears,
  speed,
  extras,
  revision = 1,
  ...rest
}) {
  const entries = [...Object.keys(poses), ...Object.keys(alike)].map((pose) => {
    const file = alike[pose] ?? pose;
    const entry = {
      file: `${file}.json`,
      ...(hasGirls && { files: { f: `${file}-f.json` } }),
      loop: true,
      ...(pose === "walk" && { speed, facing: "right" }),
    };
    return [pose, entry];
  });
  return {
    format: 2,
    species,
    rev: revision,
    name: rest.name,
    defaultName: rest.defaultName,
    defaultNameBySex: { f: rest.defaultNameOfGirls },
    sexes: ["m", "f"],
    accessories: Object.fromEntries(
      Object.entries(wears).map(([id, who]) => [id, { ...WARDROBE[/** @type {"hat"} */ (id)], ...who }]),
    ),
    texts: { tap: rest.tap },
    sounds: rest.sounds,
    scale: 0.3,
    canvas: CANVAS,
    anchor: [CANVAS[0] / 2, GROUND],
    palette: rest.palette,
    defaultCoat: Object.keys(coats)[0],
    coats: Object.fromEntries(
      Object.entries(coats).map(([id, [name, colors = {}]]) => [id, { name, colors }]),
    ),
    poses: Object.fromEntries(entries),
    ...(extras && { extras }),
  };
}
