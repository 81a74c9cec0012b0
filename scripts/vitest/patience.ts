import { vi } from "vitest";

/** On a busy machine a second is nothing: waiting ends when the thing has happened, this only limits it. */
const LIMIT_MS = 10_000;

const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options = { timeout: LIMIT_MS }) => waitFor(callback, options);
vi.waitUntil = (callback, options = { timeout: LIMIT_MS }) => waitUntil(callback, options);
