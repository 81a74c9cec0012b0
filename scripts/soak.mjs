/**
 * `npm run soak`: two people write 10,000 messages to each other while the local service fails in every way that
 * networks and servers know. None may get lost, come twice or change places. Then 1,000 more against a service that has
 * never heard of `client_id`.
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

/** @param {number} messages @param {boolean} ignoresClientId */
async function run(messages, ignoresClientId) {
  const { lost, doubled, outOfOrder } = await soak(messages, seed, LAB_FOLDER, { ignoresClientId });
  for (const [fault, texts] of Object.entries({ lost, doubled, "out of order": outOfOrder })) {
    if (texts.length > 0) console.log(`${fault}: ${texts.slice(0, EXAMPLES).join(", ")}`);
  }
  console.log(`${Math.round((Date.now() - startedAt) / 1000)} s`);
  const faults = `${lost.length} lost, ${doubled.length} doubled, ${outOfOrder.length} out of order`;
  console.log(`${messages} messages${ignoresClientId ? " without client_id" : ""}: ${faults}`);
  return lost.length + doubled.length + outOfOrder.length;
}

const faults = (await run(count, false)) + (await run(Math.min(count, 1000), true));
process.exit(faults > 0 ? 1 : 0);
