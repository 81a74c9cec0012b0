/*
 * Runs the widget in a browser against a stubbed fetch, to see how a raise looks while it waits
 * and after it is refused. Reads get fixed answers; each test sets its own reply to the raise.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { VibeState } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import Vibometer from "./Vibometer";

/**
 * The first read allows a vote, without which the raise button would not be drawn.
 */
const state: VibeState = { vibe: 3, voted: false, can_vote: true, can_adjust: false };
/** What the server answers to a raise. */
let raise: () => Promise<Response>;

beforeEach(() => {
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  // Shared reads outlive a single render, so they are dropped before each test.
  forgetSharedReads();
  vi.stubGlobal("fetch", async (address: string, { method = "GET" }: RequestInit = {}) => {
    if (method === "POST") return raise();
    // An empty list of levels keeps level names out of the card.
    return Response.json(address.includes("/vibe-levels/") ? { bar_length: 10, levels: [] } : state);
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  toasts.set([]);
});

/**
 * Waits for the button, since it appears only after the first read has arrived.
 */
const button = () => screen.findByRole("button", { name: "Поднять вайб +1" });

it("counts a raise at once, and takes it back when nothing came of it", async () => {
  let answer = (_: Response) => {};
  // The promise stays open until the test calls `answer`, which leaves time to look at the guessed
  // score.
  raise = () => new Promise((resolve) => (answer = resolve));
  render(<Vibometer profileId="boris" initial={3} />);
  await userEvent.click(await button());
  expect(await screen.findByText("4")).toBeTruthy();
  expect(await button()).toHaveProperty("disabled", true);
  // The empty body carries no state, so the widget has to undo its own guess.
  answer(Response.json({}, { status: 400 }));
  expect(await screen.findByText("3")).toBeTruthy();
  expect(await button()).toHaveProperty("disabled", false);
  expect(toasts.get().map(({ text }) => text)).toEqual(["Не получилось"]);
});

it("shows what the server knows better", async () => {
  // This refusal brings a score and flags, so 9 is shown rather than the guessed 4 or the former
  // 3.
  const known = { error: "Уже", vibe: 9, voted: true, can_vote: false };
  raise = async () => Response.json(known, { status: 409 });
  render(<Vibometer profileId="boris" initial={3} />);
  await userEvent.click(await button());
  expect(await screen.findByText("Вы подняли вайб")).toBeTruthy();
  expect(screen.getByText("9")).toBeTruthy();
});
