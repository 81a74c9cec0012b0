import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { forgetSharedReads } from "@/server/http";
import { SendTrackSheet } from "./sending";

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it("asks for the chats again when they didn't come", async () => {
  setLanguage("ru");
  forgetSharedReads();
  localStorage.setItem("access_token", "token");
  let status = 400;
  vi.stubGlobal("fetch", async () => Response.json([{ id: "1", name: "Дача", is_group: true }], { status }));
  render(<SendTrackSheet track={{ id: "a", title: "Песня", file_url: "/a" }} onClose={() => {}} />);
  await screen.findByText("Не удалось загрузить чаты");
  status = 200;
  fireEvent.click(screen.getByRole("button", { name: "Повторить" }));
  await screen.findByText("Дача");
});
