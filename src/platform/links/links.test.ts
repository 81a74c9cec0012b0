/*
 * Checks which addresses may open a screen of the client, and what sharing a link answers and
 * produces. The sharing cases swap the global `navigator`, and the last test sends a profile link
 * through the markup parser to see that the name survives.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { findCardLink, parseProfileLink } from "@/platform/markup";
import { profileShareText, readIncomingUrl, safeNextPath, shareProfileLink } from ".";

// `safeNextPath` reads `location.href` at each call when it gets no page, so the stub has to be
// there before the test runs.
beforeEach(() => vi.stubGlobal("location", { href: "https://ovk.example/auth?next=x" }));
afterEach(() => vi.unstubAllGlobals());

it.each([
  ["/c/news?post=7#end", "/c/news?post=7#end"],
  ["//evil.example/x", null],
  ["/\\evil.example", null],
  ["/\t/evil.example", null],
  ["/.//evil.example", null],
  ["https://ovk.example/chat", null],
  ["chat", null],
  [null, null],
])("leads from %j to %j", (value, path) => {
  expect(safeNextPath(value)).toBe(path);
  // The same answers under an app scheme, where only protocol and host can be compared.
  expect(safeNextPath(value, "app://velk/chat")).toBe(path);
});

it.each([
  ["velkox://u/anna?x=1", { open: "path", path: "/u/anna?x=1" }],
  ["velkox://share", { open: "share-inbox" }],
  ["velkox://kt/abc", null],
  ["https://ovk.example/kt/5#key", { open: "path", path: "/kt/5#key" }],
  ["https://ovk.example/air/5", null],
  ["no link", null],
])("reads %s", (url, target) => expect(readIncomingUrl(url)).toEqual(target));

const refuse = (name: string) => async () => {
  throw new DOMException("", name);
};
// A refused sheet and a missing one both fall back to the clipboard; only a cancelled one ends
// there.
it.each([
  ["shared", async () => {}],
  ["cancelled", refuse("AbortError")],
  ["copied", refuse("NotAllowedError")],
  ["copied", undefined],
])("answers %s", async (outcome, share) => {
  vi.stubGlobal("navigator", { share, clipboard: { writeText: async () => {} } });
  expect(await shareProfileLink("anna")).toBe(outcome);
});

// Names ending in signs that a link reader would drop: "Ура!" travels with its last sign as %21,
// "Анна К." with %2e.
it.each(["Анна К.", "Ура!", "Саша :)", "O'Neil"])("shares a link that leads to %s", (name) => {
  expect(parseProfileLink(findCardLink(profileShareText(name))!.url)).toBe(name);
});
