/** Dresses and paints a pose with the client's own functions, for the sheets. */
import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const looks = fileURLToPath(new URL("../../../src/stores/pet-packs/looks.ts", import.meta.url));
const { module } = await runnerImport(looks);
const { filterPetLayers, recolorPetAnimation, resolvePetAccessories } =
  /** @type {typeof import("../../../src/stores/pet-packs/looks")} */ (module);

/** @param {any} animation @param {any} pack @param {{ coat?: string, sex?: string, acc?: string[] }} look */
export function dressed(animation, pack, { coat = "", sex: given, acc }) {
  const sex = given === "f" ? "f" : "m";
  const worn = resolvePetAccessories(pack, { sex, acc });
  return recolorPetAnimation(filterPetLayers(animation, worn, sex), pack, coat);
}
