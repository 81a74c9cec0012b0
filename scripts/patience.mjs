import { availableParallelism, loadavg } from "node:os";

/** Some systems don't tell their load, and short peaks say little. */
const MOST = 8;

/**
 * How much longer things may take now than on a machine that has nothing else to do: there a test that runs into its
 * limit waits for something that doesn't come. Only the crowd on the machine makes the limits longer.
 */
const crowding = Math.min(MOST, Math.max(1, (loadavg()[0] ?? 0) / availableParallelism()));

/** @param {number} ms What it may take on a quiet machine. */
export const atMost = (ms) => Math.round(ms * crowding);
