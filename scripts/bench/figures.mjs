/** What was measured, each value beside its limit. */
import { availableParallelism, loadavg } from "node:os";

/** The value that this share of the others doesn't exceed. @param {number[]} values @param {number} share */
export const quantile = (values, share) =>
  [...values].sort((a, b) => a - b)[Math.ceil(values.length * share) - 1] ?? Number.NaN;
export const median = (/** @type {number[]} */ values) => quantile(values, 0.5);

export const ms = (/** @type {number} */ value) => `${Math.round(value)} ms`;
export const kB = (/** @type {number} */ bytes) => `${Math.round(bytes / 1000)} kB`;
export const growth = (/** @type {number} */ count) => (count > 0 ? `+${count}` : `${count}`);
export const wait = (/** @type {number} */ duration) =>
  new Promise((resolve) => setTimeout(resolve, duration));

/** @type {Array<[what: string, measured: string, limit: string]>} */
const table = [];

/** @param {string} what @param {string} measured @param {string} [limit] */
export const note = (what, measured, limit = "") => void table.push([what, measured, limit]);

/** @param {string} what @param {number[]} times @param {string} limit @param {number} [share] */
export const noteTimes = (what, times, limit, share = 0.5) => note(what, ms(quantile(times, share)), limit);

export function printTable() {
  const rows = [["", "Measured", "Limit"], ...table];
  const widths = [0, 1, 2].map((column) => Math.max(...rows.map((row) => row[column].length)));
  console.log();
  for (const row of rows) console.log(row.map((cell, column) => cell.padEnd(widths[column] + 2)).join(""));
  const [load] = loadavg();
  console.log(
    `\n${availableParallelism()} cores, load ${load.toFixed(1)}: above the number of cores all times stretch.`,
  );
}
