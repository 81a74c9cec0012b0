/*
 * Checks what stands behind the messages and the sheet that changes it. Playback is steered
 * through a mocked `play` and the server through a stubbed `fetch`, so the tests look at elements,
 * calls and toasts, not at a moving picture.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { toasts } from "@/platform/toast";
import type { ChatWallpaperInfo } from "@/server/api/records";
import { writeSetting } from "@/stores/settings";
import { ChatWallpaper, ChatWallpaperSheet } from ".";

const still = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";
const film: ChatWallpaperInfo = { kind: "video", url: "data:video/webm,film", poster: still };

// Settings and toasts live outside the components, so unmounting alone would carry them into the
// next test.
beforeEach(() => {
  localStorage.clear();
  toasts.set([]);
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/**
 * The order is that of this list, not of the page: the video comes first although its still frame
 * precedes it in the document.
 */
const shown = () => ["video", "img"].filter((name) => document.querySelector(name));

it("shows a video's still frame while it may not move", () => {
  writeSetting("wallpaper_anim", false);
  const { container, rerender } = render(<ChatWallpaper info={{ wallpaper: film }} />);
  expect(shown()).toEqual(["img"]);
  act(() => writeSetting("wallpaper_anim", true));
  expect(shown()).toEqual(["video", "img"]);
  // The user's own "none" wins over the shared video, and then not even an empty layer is left.
  rerender(<ChatWallpaper info={{ wallpaper: film, my_wallpaper: { kind: "none" } }} />);
  expect(container.innerHTML).toBe("");
});

it("starts at the first touch what the platform refused to start", async () => {
  const play = vi
    .spyOn(HTMLMediaElement.prototype, "play")
    .mockRejectedValue(new DOMException("", "NotAllowedError"));
  render(<ChatWallpaper info={{ wallpaper: film }} />);
  document.querySelector("video")!.dispatchEvent(new Event("loadeddata"));
  expect(play).toHaveBeenCalledTimes(1);
  // Lets the rejected `play` reach the component, whose effect only then begins to listen for
  // touches.
  await act(async () => {});
  // The first touch removes the listeners before it plays, so the second finds none: one refused
  // try and one after a touch make two.
  for (let touch = 0; touch < 2; touch++) window.dispatchEvent(new PointerEvent("pointerdown"));
  expect(play).toHaveBeenCalledTimes(2);
  play.mockRestore();
});

it("offers what can be changed here, and stays open when that fails", async () => {
  const asked: string[] = [];
  // Handed out in order: the first request fails, the second succeeds.
  const answers = [Response.json({ error: "Нет" }, { status: 400 }), Response.json({})];
  vi.stubGlobal("fetch", async (url: string, { method }: RequestInit) => {
    asked.push(`${method} ${new URL(url).search}`);
    return answers.shift();
  });
  const [onClose, onChanged] = [vi.fn(), vi.fn()];
  const chat = { id: "c", kind: "channel", wallpaper: film, my_wallpaper: { kind: "none" } } as const;
  render(<ChatWallpaperSheet chat={chat} canShared={false} onClose={onClose} onChanged={onChanged} />);
  const rows = await screen.findAllByRole("button", { name: /себя|свои|для/ });
  expect(rows.map(({ textContent }) => textContent?.slice(0, 14))).toEqual([
    "Поставить толь",
    "Скрыть обои у ",
    "Убрать свои на",
  ]);
  await userEvent.click(rows[1]!);
  // The toast carries the server's own words, not the sheet's "Не вышло".
  await waitFor(() => expect(toasts.get().map(({ text }) => text)).toEqual(["Нет"]));
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.click(rows[2]!);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // Once for two requests: the failed one reported no change.
  expect(onChanged).toHaveBeenCalledOnce();
  expect(asked).toEqual(["DELETE ?scope=me&hide=1", "DELETE ?scope=me"]);
});
