/*
 * Runs the gallery in a real browser, where layout and scroll heights exist, against a stubbed
 * fetch that makes up the pages. The tests check that it goes on loading by itself, leaves out
 * blocked senders and keeps its place in the viewer when photos are deleted.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { raise } from "@/platform/events";
import { forgetSharedReads } from "@/server/http";
import { setBlockedLocal } from "@/stores/blocked";
import { ChatMediaGallery } from ".";

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it("loads older files although the first page leaves nothing to scroll, and jumps to a message", async () => {
  // High enough that three file rows leave nothing to scroll, so a second page can't come from a
  // scroll event.
  await page.viewport(600, 1000);
  forgetSharedReads();
  vi.stubGlobal("fetch", async (url: string) => {
    // The first request has no "before" and counts as 2027, which gives rows of 2026 and promises
    // more. The next carries the oldest row's date, 2026-05-01, and gives rows of 2025 and the
    // end.
    const before = Number(new URL(url).searchParams.get("before")?.slice(0, 4) ?? 2027);
    // The days run 3, 2, 1, so each page is newest first, as the gallery expects.
    const rows = [1, 2, 3].map((n) => ({
      id: `${before - 1}-${n}`,
      created_at: `${before - 1}-05-0${4 - n}T10:00:00Z`,
      file_name: `${before - 1}-${n}.pdf`,
    }));
    return Response.json({ results: rows, counts: { file: 6 }, has_more: before > 2026 });
  });
  const onJump = vi.fn();
  render(<ChatMediaGallery chatId="c" initialTab="file" onClose={() => {}} onJump={onJump} />);
  await waitFor(() => expect(screen.getAllByText(/\.pdf$/)).toHaveLength(6));
  const months = screen.getAllByRole("heading", { level: 3 });
  // Only the year at the end of each heading is compared.
  expect(months.map(({ textContent }) => textContent?.slice(-4))).toEqual(["2026", "2025"]);
  // There is one such button per row, and index 4 is the fifth: after three rows of 2026 comes
  // 2025-1, then 2025-2.
  await userEvent.click(screen.getAllByRole("button", { name: "Показать в чате" })[4]!);
  expect(onJump).toHaveBeenCalledWith("2025-2");
});

it("shows nothing that a blocked person sent, and loads on until there is something else", async () => {
  forgetSharedReads();
  setBlockedLocal("b", true); // the list may have been asked for before
  vi.stubGlobal("fetch", async (url: string) => {
    if (url.includes("/blocks/")) return Response.json({ blocked: [{ id: "b", username: "Борис" }] });
    // The first page holds just the blocked person's file but promises more, so the gallery must
    // ask on although it has nothing to show.
    const isFirst = !new URL(url).searchParams.has("before");
    const [id, file_name] = isFirst ? ["b", "чужое.pdf"] : ["a", "своё.pdf"];
    const row = { id, sender: { id, username: id }, created_at: "2026-05-01T10:00:00Z", file_name };
    return Response.json({ results: [row], counts: { file: 2 }, has_more: isFirst });
  });
  render(<ChatMediaGallery chatId="d" initialTab="file" onClose={() => {}} onJump={() => {}} />);
  await waitFor(() =>
    expect(screen.getAllByText(/\.pdf$/).map((name) => name.textContent)).toEqual(["своё.pdf"]),
  );
});

it("lets go of a photo that is deleted, also while one looks at it", async () => {
  forgetSharedReads();
  vi.stubGlobal("fetch", async (url: string) => {
    const results = ["a", "b", "c"].map((id) => ({ id, created_at: "2026-05-01T10:00:00Z" }));
    // Requests other than the one for media get an empty object.
    return Response.json(url.includes("/media/") ? { results, has_more: false } : {});
  });
  render(<ChatMediaGallery chatId="e" onClose={() => {}} onJump={() => {}} />);
  const tiles = () => screen.queryAllByLabelText("Фото");
  await waitFor(() => expect(tiles()).toHaveLength(3));
  await userEvent.click(tiles()[1]!);
  await screen.findByText("2 из 3");
  // Photo "a" lies before the open "b". The viewer stays on "b", whose place moves from 2 of 3 to
  // 1 of 2, because the gallery remembers the id and not the index.
  act(() => raise("velk:gone", { ids: ["a"] }));
  expect(screen.getByText("1 из 2")).toBeVisible();
  // Now the open photo itself goes: its id is no longer found, the viewer closes, and "c" is the
  // one tile left.
  act(() => raise("velk:gone", { ids: ["b"] }));
  expect(screen.queryByRole("dialog", { name: "Просмотр фото" })).toBeNull();
  expect(tiles()).toHaveLength(1);
});
