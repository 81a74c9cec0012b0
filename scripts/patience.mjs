import { availableParallelism, loadavg } from "node:os";

/** Upper limit, since short peaks of the load say little. */
const MOST = 8;

/**
 * How much longer things may take on this machine now than on a quiet one. A test should fail because something didn't
 * happen, and not because other programs are busy.
 */
const crowding = Math.min(MOST, Math.max(1, (loadavg()[0] ?? 0) / availableParallelism()));

/** @param {number} ms What it may take on a quiet machine. */
export const atMost = (ms) => Math.round(ms * crowding);
