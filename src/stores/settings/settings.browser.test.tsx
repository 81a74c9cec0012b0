/*
 * Runs the settings stores against a fetch that answers only when a test says so, which lets tests
 * look at the state while a request is open. `waiting` queues the requests and `heard` logs the
 * events; both are emptied before each test. What the stores hold in module variables isn't reset
 * there.
 */
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { on } from "@/platform/events";
import type { ProfileRecord } from "@/server/api/records";
import { loadOwnProfile, ownProfile } from "@/stores/profile";
import {
  adoptProfileSettings,
  DEFAULT_QUICK_REACTION,
  getQuickReaction,
  readSetting,
  setQuickReaction,
  setSectionVisible,
  useQuickReaction,
  useSections,
  useSetting,
  writeSetting,
} from ".";

const anna: ProfileRecord = { id: "1", username: "anna" };
const fire = { key: "🔥", emoji: "🔥" };

/** Requests that wait for the test's answer, oldest first. */
let waiting: Array<{ body: unknown; answer: (status: number, reply?: object) => void }>;
const heard: string[] = [];

async function answerNext(status: number, reply?: object): Promise<unknown> {
  // A request may go out some turns after the call that causes it.
  await vi.waitFor(() => expect(waiting.length).toBeGreaterThan(0));
  const { body, answer } = waiting.shift()!;
  answer(status, reply);
  return body;
}

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  waiting = [];
  // Emptied in place, since the listeners below are registered once and push into this same array.
  heard.length = 0;
  vi.spyOn(window, "fetch").mockImplementation(
    (_, options) =>
      new Promise((resolve) => {
        const answer = (status: number, reply = {}) => resolve(Response.json(reply, { status }));
        // A request without a body is recorded as null, because the text "null" parses to null.
        waiting.push({ body: JSON.parse(String(options?.body ?? null)), answer });
      }),
  );
});
// Otherwise a `setItem` made to throw would also break the next test's setup.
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
    // The write is lost, so reading the storage again would give the default, true; the hook turns
    // false from the event's value alone.
    act(() => writeSetting("wallpaper_anim", false));
    expect(result.current).toBe(false);
  });
});

it("follows what another tab has switched and chosen", () => {
  const { result } = renderHook(() => [useSetting("sfx_send"), useQuickReaction().key]);
  expect(result.current).toEqual([true, DEFAULT_QUICK_REACTION.key]);
  // The browser sends no storage event to the window that wrote, so it is dispatched by hand,
  // after the write, because the listeners read the storage and not `newValue`.
  const store = (key: string, newValue: string) => {
    localStorage.setItem(key, newValue);
    act(() => void window.dispatchEvent(new StorageEvent("storage", { key, newValue })));
  };
  store("velk:setting:sfx_send", "0");
  store("velk:setting:quick_reaction", JSON.stringify(fire));
  expect(result.current).toEqual([false, fire.key]);
  // Clearing the storage leaves the pick held in memory, and a later test expects the default at
  // its start.
  localStorage.clear();
  setQuickReaction(null, { sync: false });
  heard.length = 0;
});

it("hides a section at once and brings it back when the server refuses", async () => {
  ownProfile.set(null);
  expect(await setSectionVisible("wall", false)).toBe(false);
  ownProfile.set(anna);
  const { result } = renderHook(() => useSections());
  expect(result.current).toEqual({ wall: true, ideabox: true });
  let change: Promise<boolean> | undefined;
  act(() => {
    change = setSectionVisible("wall", false);
  });
  expect(result.current).toEqual({ wall: false, ideabox: true });
  await answerNext(400);
  await act(() => change!);
  expect([await change, result.current.wall]).toEqual([false, true]);
  // Anna's record has no `wall_enabled`, so undefined is put back, and JSON leaves that out: the
  // second patch prints as {}.
  expect(heard).toEqual(['{"wall_enabled":false}', "{}"]);
});

it("keeps the quick reaction on the device and in the account", async () => {
  ownProfile.set(anna);
  expect(getQuickReaction()).toBe(DEFAULT_QUICK_REACTION);
  setQuickReaction(fire);
  // Choosing the same again raises no event, hence the single "reaction" below.
  setQuickReaction(fire);
  // a record from before the choice
  await vi.waitFor(() => expect(waiting[0]?.body).toEqual({ quick_reaction: fire }));
  // Held back unanswered, so that the record loaded next, still with null, arrives while the
  // choice is on its way and must not undo it.
  const change = waiting.shift()!;
  const loading = loadOwnProfile();
  await answerNext(200, { ...anna, quick_reaction: null });
  await loading;
  change.answer(200);
  expect([getQuickReaction(), ownProfile.get()?.quick_reaction, heard]).toEqual([fire, fire, ["reaction"]]);

  // Without a `quick_reaction` field the choice stays; the null in the next record clears it.
  adoptProfileSettings(anna);
  expect(getQuickReaction()).toEqual(fire);
  adoptProfileSettings({ ...anna, quick_reaction: null, aura_anim: false });
  expect([getQuickReaction(), readSetting("aura_anim")]).toEqual([DEFAULT_QUICK_REACTION, false]);
  expect(localStorage.getItem("velk:setting:quick_reaction")).toBeNull();
  expect(waiting).toEqual([]);
});
