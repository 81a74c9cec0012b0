/*
 * Renders the sheet that sends a track, with fetch stubbed, and checks the retry after a failed
 * load and the clipping of a long chat name. The loaded chats live in a store of the module, so
 * they are forgotten before each test: otherwise the second one would find those of the first and
 * not ask its own stub.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { forgetSharedReads } from "@/server/http";
import { SendTrackSheet } from "./sending";
import { forgetChatTargets } from "./targets";

beforeEach(() => {
  setLanguage("ru");
  forgetSharedReads();
  forgetChatTargets();
  localStorage.setItem("access_token", "token");
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it("asks for the chats again when they didn't come", async () => {
  // The stub reads this at each call, so setting it to 200 lets the retry succeed.
  let status = 400;
  vi.stubGlobal("fetch", async () => Response.json([{ id: "1", name: "Дача", is_group: true }], { status }));
  render(<SendTrackSheet track={{ id: "a", title: "Песня", file_url: "/a" }} onClose={() => {}} />);
  await screen.findByText("Не удалось загрузить чаты");
  status = 200;
  fireEvent.click(screen.getByRole("button", { name: "Повторить" }));
  await screen.findByText("Дача");
});

it("cuts a long chat's name at the edge of the sheet", async () => {
  // 300 characters, far wider than the sheet.
  const name = "Дача ".repeat(60);
  vi.stubGlobal("fetch", async () => Response.json([{ id: "1", name, is_group: true }]));
  render(<SendTrackSheet track={{ id: "a", title: "Песня", file_url: "/a" }} onClose={() => {}} />);
  const row = await screen.findByRole("button", { name: /^Дача/ });
  expect(row.getBoundingClientRect().right).toBeLessThanOrEqual(innerWidth);
});
