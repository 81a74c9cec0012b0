/**
 * `npm run soak`: two people write 10,000 messages to each other while the local service fails in every way that
 * networks and servers know. None may get lost, come twice or change places. Then 1,000 more against a service that has
 * never heard of `client_id`.
 * "npm run soak -- 500" sends fewer, "npm run soak -- 500 7" with the troubles of seed 7.
 * `npm run soak -- calls`: three people call each other 300 times, with no plan and on bad networks. No call may get
 * stuck, no device stay open, nobody ring for a call that is over. "npm run soak -- calls 15 7" as above.
 */
import { runnerImport } from "vite";

/** Both soaks may run side by side. */
const LAB_FOLDER = process.argv[2] === "calls" ? ".local/soak-calls" : ".local/soak";
const EXAMPLES = 20;

const words = process.argv.slice(2);
const isOfCalls = words[0] === "calls";
const [count = isOfCalls ? 300 : 10_000, seed = Math.floor(Math.random() * 1e6)] = words
  .slice(isOfCalls ? 1 : 0)
  .map(Number);

/** @param {string} file @returns {Promise<any>} */
const load = async (file) => (await runnerImport(new URL(file, import.meta.url).pathname)).module;

const startedAt = Date.now();
await (await load("../e2e/lab/build.ts")).buildLab(LAB_FOLDER);
console.log(`Seed ${seed}`);
if (isOfCalls) process.exit(await runCalls());
const { soak } = /** @type {typeof import("../e2e/lab/soak")} */ (await load("../e2e/lab/soak.ts"));

async function runCalls() {
  const { soakCalls } = /** @type {typeof import("../e2e/lab/soak-calls")} */ (
    await load("../e2e/lab/soak-calls.ts")
  );
  const { talks, stuck, open, ringing, errors } = await soakCalls(count, seed, LAB_FOLDER);
  for (const [fault, cases] of Object.entries({ stuck, "left open": open, "left over": ringing, errors })) {
    if (cases.length > 0) console.log(`${fault}:\n  ${cases.slice(0, EXAMPLES).join("\n  ")}`);
  }
  console.log(`Somebody was answered in ${talks}; ${Math.round((Date.now() - startedAt) / 1000)} s`);
  console.log(
    `${count} calls: ${stuck.length} stuck, ${open.length} microphones left open, ${ringing.length} rings left over`,
  );
  return stuck.length + open.length + ringing.length + errors.length > 0 || talks === 0 ? 1 : 0;
}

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
