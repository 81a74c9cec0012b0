import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { on } from "@/platform/events";
import type { ProfileRecord } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import {
  adoptProfileSettings,
  changeProfile,
  DEFAULT_QUICK_REACTION,
  getQuickReaction,
  readSetting,
  setQuickReaction,
  setSectionVisible,
  useSections,
  useSetting,
  withNewerChanges,
  writeSetting,
} from ".";

const anna: ProfileRecord = { id: "1", username: "anna" };
const fire = { key: "🔥", emoji: "🔥" };

/** Requests that wait for the test's answer, oldest first. */
let waiting: Array<{ body: unknown; answer: (status: number) => void }>;
const heard: string[] = [];

async function answerNext(status: number): Promise<unknown> {
  await vi.waitFor(() => expect(waiting.length).toBeGreaterThan(0));
  const { body, answer } = waiting.shift()!;
  answer(status);
  return body;
}

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  waiting = [];
  heard.length = 0;
  vi.spyOn(window, "fetch").mockImplementation(
    (_, options) =>
      new Promise((resolve) => {
        const answer = (status: number) => resolve(new Response("{}", { status }));
        waiting.push({ body: JSON.parse(String(options?.body)), answer });
      }),
  );
});
afterEach(() => vi.restoreAllMocks());
on("velk:quick-reaction", () => heard.push("reaction"));
on("velk:setting", ({ key, value }) => heard.push(`${key} ${value}`));
on("velk:profile-patch", (patch) => heard.push(JSON.stringify(patch)));

describe("a device setting", () => {
  it("has its default until it is written", () => {
    expect(["sfx_send", "aura_anim", "anything"].map(readSetting)).toEqual([true, true, false]);
    writeSetting("sfx_send", false);
    expect(readSetting("sfx_send")).toBe(false);
  });

  it("takes effect even when the storage is full", () => {
    const { result } = renderHook(() => useSetting("wallpaper_anim"));
    vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
      throw new DOMException("full", "QuotaExceededError");
    });
    act(() => writeSetting("wallpaper_anim", false));
    expect(result.current).toBe(false);
  });
});

describe("a change of the own record", () => {
  it("takes back only what the server refused", async () => {
    writeCache("user", anna);
    const first = changeProfile("hide_online", true);
    const second = changeProfile("notify_pet", false);
    expect(readCache("user")).toMatchObject({ hide_online: true, notify_pet: false });
    expect(await answerNext(400)).toEqual({ hide_online: true });
    expect(await answerNext(200)).toEqual({ notify_pet: false });
    expect([await first, await second]).toEqual([false, true]);
    expect(readCache("user")).toEqual({ ...anna, notify_pet: false });
  });

  it("ends where the server stands when a switch is tapped twice", async () => {
    writeCache("user", anna);
    const changes = [changeProfile("hide_online", true), changeProfile("hide_online", false)];
    await answerNext(200);
    await changes[0];
    expect(readCache("user")?.hide_online).toBe(false);
    await answerNext(400);
    expect(await Promise.all(changes)).toEqual([true, false]);
    expect(readCache("user")?.hide_online).toBe(true);
  });

  it("is newer than a profile that was read before the server had it", async () => {
    writeCache("user", { ...anna, bio: "old", vibe: 1 });
    const change = changeProfile("language", "ko");
    const before = readCache("user");
    writeCache("user", { ...before!, bio: "new" });
    const reply = { ...anna, language: "ru", bio: "old", vibe: 2 };
    expect(withNewerChanges(reply, before)).toEqual({ ...anna, language: "ko", bio: "new", vibe: 2 });
    await answerNext(200);
    await change;
    expect(withNewerChanges(reply, readCache("user"))).toEqual(reply);
    expect(withNewerChanges({ ...reply, id: "2" }, before)).toEqual({ ...reply, id: "2" });
    // a record that came into being meanwhile
    expect(withNewerChanges(reply, null)).toMatchObject({ language: "ko", bio: "new" });
  });

  it("leaves another account alone", async () => {
    writeCache("user", anna);
    const change = changeProfile("hide_online", true);
    const boris = { id: "2", username: "boris" };
    writeCache("user", boris);
    await answerNext(400);
    await change;
    expect(readCache("user")).toEqual(boris);
  });
});

it("hides a section at once and brings it back when the server refuses", async () => {
  expect(await setSectionVisible("wall", false)).toBe(false);
  writeCache("user", anna);
  const { result } = renderHook(() => useSections());
  expect(result.current).toEqual({ wall: true, ideabox: true });
  let change: Promise<boolean> | undefined;
  act(() => {
    change = setSectionVisible("wall", false);
  });
  expect(result.current).toEqual({ wall: false, ideabox: true });
  await answerNext(500);
  await act(() => change!);
  expect([await change, result.current.wall]).toEqual([false, true]);
  expect(heard).toEqual(['{"wall_enabled":false}', "{}"]);
});

it("keeps the quick reaction on the device and in the account", async () => {
  writeCache("user", anna);
  expect(getQuickReaction()).toBe(DEFAULT_QUICK_REACTION);
  setQuickReaction(fire);
  setQuickReaction(fire);
  expect(await answerNext(500)).toEqual({ quick_reaction: fire });
  // a record from before the choice
  adoptProfileSettings({ ...anna, quick_reaction: null });
  expect([getQuickReaction(), readCache("user")?.quick_reaction, heard]).toEqual([fire, fire, ["reaction"]]);
  await answerNext(200);

  adoptProfileSettings(anna);
  expect(getQuickReaction()).toEqual(fire);
  await vi.waitFor(() => {
    adoptProfileSettings({ ...anna, quick_reaction: null, aura_anim: false });
    expect([getQuickReaction(), readSetting("aura_anim")]).toEqual([DEFAULT_QUICK_REACTION, false]);
  });
  expect(localStorage.getItem("velk:setting:quick_reaction")).toBeNull();
  expect(waiting).toEqual([]);
});
