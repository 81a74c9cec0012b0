/*
 * Checks which of the two wallpapers `resolveChatWallpaper` picks, down to the same object.
 */
import { expect, it } from "vitest";
import type { ChatWallpaperInfo } from "@/server/api/records";
import { resolveChatWallpaper } from ".";

const shared: ChatWallpaperInfo = { kind: "image", url: "s3://shared" };
const own: ChatWallpaperInfo = { kind: "video", url: "s3://own" };

// The kind "none" hides the shared one, while an own wallpaper that merely lacks an address falls
// back to it. An empty address counts as lacking.
it.each<[string, ChatWallpaperInfo | null | undefined, ChatWallpaperInfo | null, ChatWallpaperInfo | null]>([
  ["nothing", undefined, null, null],
  ["the shared one", null, shared, shared],
  ["the own one", own, shared, own],
  ["the shared one while the own has no file", { kind: "image" }, shared, shared],
  ["nothing where the user hid it", { kind: "none" }, shared, null],
  ["nothing without a file", null, { kind: "video", url: "" }, null],
])("shows %s", (_, my_wallpaper, wallpaper, shown) => {
  expect(resolveChatWallpaper({ my_wallpaper, wallpaper })).toBe(shown);
});
