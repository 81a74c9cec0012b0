/*
 * Runs loadIceServers with a stubbed fetch and a Map in place of localStorage. Each row puts a
 * list in storage, lets the server answer or fail, then checks the list with its source and what
 * storage holds afterwards.
 */
import { afterEach, expect, it, vi } from "vitest";
import type { IceServer } from "../quality";

/**
 * Has to equal the key in ice.ts, which isn't exported: with another one the stored rows would
 * find nothing.
 */
const KEY = "velk:ice-servers";
const storage = new Map<string, string>();
vi.stubGlobal("localStorage", {
  getItem: (key: string) => storage.get(key) ?? null,
  setItem: (key: string, value: string) => void storage.set(key, value),
  removeItem: (key: string) => void storage.delete(key),
});
/**
 * Imported here and not at the top, because static imports run before the localStorage stub is
 * set.
 */
const { loadIceServers } = await import("./ice");
const { config } = await import("@/platform/config");
const { forgetSharedReads } = await import("@/server/http");

afterEach(() => {
  storage.clear();
  forgetSharedReads();
});

const turn = (name: string): IceServer[] => [
  { urls: `turn:${name}.invalid`, username: "a", credential: "b" },
];
const STUN: IceServer[] = [{ urls: "stun:named.invalid" }];
const FALLBACK: IceServer[] = [{ urls: config.stunServer }];

// In the last row the stored list has no relay, so it isn't used, yet it stays in storage
// untouched.
it.each<[string, unknown, IceServer[] | null, string, IceServer[], IceServer[] | null]>([
  ["names a relay", turn("new"), turn("old"), "server", turn("new"), turn("new")],
  ["names none but a relay is stored", [], turn("old"), "cached", turn("old"), turn("old")],
  ["names none", [], null, "none", FALLBACK, null],
  ["names no relay", STUN, null, "server", STUN, null],
  ["fails", undefined, STUN, "none", FALLBACK, STUN],
])("the server %s", async (_name, iceServers, stored, source, list, storedThen) => {
  if (stored) storage.set(KEY, JSON.stringify(stored));
  // An empty array is truthy and goes out with status 200, so "names none" reaches the length
  // check; only undefined makes the request fail with 400.
  vi.stubGlobal("fetch", async () => Response.json({ iceServers }, { status: iceServers ? 200 : 400 }));
  expect(await loadIceServers()).toEqual({ source, list });
  expect(JSON.parse(storage.get(KEY) ?? "null")).toEqual(storedThen);
});
