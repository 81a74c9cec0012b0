/**
 * `npm run soak`: two people write 10,000 messages to each other while the local service fails in every way that
 * networks and servers know. None may get lost, come twice or change places.
 * "npm run soak -- 500" sends fewer, "npm run soak -- 500 7" with the troubles of seed 7.
 */
import { runnerImport } from "vite";

const LAB_FOLDER = ".local/soak";
const EXAMPLES = 20;

const [count = 10_000, seed = Math.floor(Math.random() * 1e6)] = process.argv.slice(2).map(Number);

/** @param {string} file @returns {Promise<any>} */
const load = async (file) => (await runnerImport(new URL(file, import.meta.url).pathname)).module;

const startedAt = Date.now();
await (await load("../e2e/lab/build.ts")).buildLab(LAB_FOLDER);
const { soak } = /** @type {typeof import("../e2e/lab/soak")} */ (await load("../e2e/lab/soak.ts"));
console.log(`Seed ${seed}`);
const { lost, doubled, outOfOrder } = await soak(count, seed, LAB_FOLDER);

for (const [fault, texts] of Object.entries({ lost, doubled, "out of order": outOfOrder })) {
  if (texts.length > 0) console.log(`${fault}: ${texts.slice(0, EXAMPLES).join(", ")}`);
}
console.log(`${Math.round((Date.now() - startedAt) / 1000)} s`);
console.log(
  `${count} messages: ${lost.length} lost, ${doubled.length} doubled, ${outOfOrder.length} out of order`,
);
process.exit(lost.length + doubled.length + outOfOrder.length > 0 ? 1 : 0);
