/**
 * Draws the pets: public/pets/<species>, a manifest and an animation for each pose.
 * `node scripts/assets/pets.mjs frog --sheet film` draws one species and then its sheets whose names begin so.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { bunny } from "./pets/bunny.mjs";
import { cat } from "./pets/cat.mjs";
import { dog } from "./pets/dog.mjs";
import { frog } from "./pets/frog.mjs";
import { kitty } from "./pets/kitty.mjs";
import { manifestOf } from "./pets/manifest.mjs";
import { rabbit } from "./pets/rabbit.mjs";
import { drawSheets } from "./pets/sheet.mjs";

const [words, sheets] = [process.argv.slice(2), process.argv.indexOf("--sheet") - 2];
const wanted = sheets < 0 ? words : words.slice(0, sheets);
for (const pet of [cat, kitty, rabbit, bunny, dog, frog]) {
  if (wanted.length && !wanted.includes(pet.species)) continue;
  const folder = `public/pets/${pet.species}`;
  mkdirSync(folder, { recursive: true });
  for (const [pose, draw] of Object.entries(pet.poses)) {
    const write = (/** @type {"m" | "f"} */ sex, ending = "") =>
      writeFileSync(`${folder}/${pose}${ending}.json`, JSON.stringify(draw(sex).toAnimation()));
    write("m");
    if (pet.hasGirls) write("f", "-f");
  }
  writeFileSync(`${folder}/manifest.json`, `${JSON.stringify(manifestOf(pet), null, 2)}\n`);
  if (sheets >= 0) await drawSheets(pet.species, words.slice(sheets + 1));
}
