import { inject, vi } from "vitest";

declare module "vitest" {
  interface ProvidedContext {
    waitingLimitMs: number;
  }
}

/** From the configuration. Waiting ends as soon as the thing has happened; this is only its limit. */
const LIMIT_MS = inject("waitingLimitMs");

type Options = Parameters<typeof vi.waitFor>[1];

const withPatience = (options: Options): Options =>
  typeof options === "number" ? options : { timeout: LIMIT_MS, ...options };

const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options) => waitFor(callback, withPatience(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withPatience(options));
