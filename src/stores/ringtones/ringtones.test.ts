/*
 * Checks the label and the address for each sort of choice, with a stubbed fetch as the catalogue.
 */
import { afterEach, expect, it, vi } from "vitest";
import { resolveRingtoneUrl, ringtoneLabel } from ".";

afterEach(() => vi.unstubAllGlobals());

const SOUNDS = [{ id: 7, name: "Дождь", url: "/media/rain.mp3" }];

it.each([
  ["", "Стандартный", "/sounds/ringtone-default.mp3"],
  ["classic", "Классический", "/sounds/ringtone-classic.mp3"],
  ["sound:7", "Дождь", "/media/rain.mp3"],
  ["sound:8", "Дождь", "/sounds/ringtone-default.mp3"],
  ["something", "Стандартный", "/sounds/ringtone-default.mp3"],
])("rings for %j as %s", async (choice, label, url) => {
  vi.stubGlobal("fetch", async () => Response.json(SOUNDS));
  expect(ringtoneLabel(choice, "Дождь")).toBe(label);
  expect(await resolveRingtoneUrl(choice)).toContain(url);
});

it("rings all the same without a catalogue", async () => {
  vi.resetModules(); // the catalogue is read once for a while
  // The failed request is caught while the choice is resolved, so the standard address comes out.
  vi.stubGlobal("fetch", async () => Response.error());
  const fresh = await import(".");
  expect(await fresh.resolveRingtoneUrl("sound:7")).toBe("/sounds/ringtone-default.mp3");
});
