import { vi } from "vitest";

/** On a busy machine a second is nothing: waiting ends when the thing has happened, this only limits it. */
const LIMIT_MS = 30_000;

type Options = Parameters<typeof vi.waitFor>[1];

const withPatience = (options: Options): Options =>
  typeof options === "number" ? options : { timeout: LIMIT_MS, ...options };

const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options) => waitFor(callback, withPatience(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withPatience(options));
