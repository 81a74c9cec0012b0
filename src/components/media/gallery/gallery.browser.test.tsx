import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { forgetSharedReads } from "@/server/http";
import { ChatMediaGallery } from ".";

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it("loads older files although the first page leaves nothing to scroll, and jumps to a message", async () => {
  await page.viewport(600, 1000);
  forgetSharedReads();
  vi.stubGlobal("fetch", async (url: string) => {
    const before = Number(new URL(url).searchParams.get("before")?.slice(0, 4) ?? 2027);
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
  expect(months.map(({ textContent }) => textContent?.slice(-4))).toEqual(["2026", "2025"]);
  await userEvent.click(screen.getAllByRole("button", { name: "Показать в чате" })[4]!);
  expect(onJump).toHaveBeenCalledWith("2025-2");
});
