import { vi } from "vitest";
import type { TestService } from "./test-service";

/** Gives the client in this process a page of its own that speaks to the service, until `vi.unstubAllGlobals`. */
export function playPage(
  { service }: TestService,
  storage: Map<string, string>,
  hasFocus: () => boolean = () => true,
): void {
  const config = JSON.stringify({ apiOrigins: service.origins });
  const page = {
    documentElement: {},
    getElementById: () => ({ textContent: config }),
    hasFocus,
    visibilityState: "visible",
  };
  vi.stubGlobal("document", Object.assign(new EventTarget(), page));
  vi.stubGlobal("navigator", { userAgent: "", onLine: true });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
}
