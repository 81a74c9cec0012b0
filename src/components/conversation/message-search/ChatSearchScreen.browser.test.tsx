/*
 * Drives the search screen of one chat in a real browser, with `fetch` replaced by a stub. Before
 * each test a small window is rendered, its button clicked and the search box awaited, so both
 * tests begin with the screen open. The stub leaves a search request hanging and hands its
 * resolver to the test, which decides when the server answers and with what. One test follows the
 * status line up to a picked hit, the other follows Escape and the focus.
 */
import "@/styles/index.css";
import { cleanup, render, screen } from "@testing-library/react";
import { useState } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { ChatSearchScreen } from ".";
import "./ChatSearchScreen"; // loaded beforehand: the tests need not wait for it

const onPick = vi.fn();
/**
 * Unset until the first search request goes out and replaced by every later one, so a test calls
 * it inside `vi.waitFor`, which tries again after a throw.
 */
let answer: (body: object) => void;

function ChatWindow() {
  const [isSearching, setSearching] = useState(false);
  return (
    <section style={{ position: "relative", height: 400 }}>
      <button type="button" onClick={() => setSearching(true)}>
        open
      </button>
      {isSearching && <ChatSearchScreen chatId="chat" onPick={onPick} onClose={() => setSearching(false)} />}
    </section>
  );
}

beforeEach(async () => {
  setLanguage("ru");
  localStorage.setItem("access_token", "token");
  vi.stubGlobal(
    "fetch",
    (url: string) =>
      new Promise<Response>((resolve) => {
        if (url.includes("/messages/search/")) answer = (body) => resolve(new Response(JSON.stringify(body)));
        else resolve(new Response("[]")); // nobody is blocked
      }),
  );
  render(<ChatWindow />);
  await userEvent.click(screen.getByRole("button", { name: "open" }));
  await screen.findByRole("searchbox");
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  localStorage.clear();
});

it("says what it does and hands over the message picked", async () => {
  const says = () => screen.queryByRole("status")?.textContent;
  expect(document.activeElement).toBe(screen.getByRole("searchbox"));
  expect(says()).toBe("Введите хотя бы две буквы");
  await userEvent.keyboard("ча");
  expect(says()).toBe("Ищу…");
  await vi.waitFor(() => answer({ items: [], has_more: false }));
  await expect.poll(says).toBe("Ничего не найдено");

  await userEvent.keyboard("й");
  const sender = { id: "b", username: "Борис" };
  const hit = { id: "m", chat: { id: "chat" }, sender, text: "Чай, чай", created_at: "2020-01-01T12:00:00Z" };
  // Until the typing pause is over, `answer` still belongs to the first request, and resolving
  // that promise again does nothing. The call is therefore repeated until the hit has taken the
  // place of the status line.
  await vi.waitFor(() => {
    answer({ items: [hit], has_more: false });
    expect(says()).toBeUndefined();
  });
  const found = screen.getByRole("button", { name: /^Борис/ });
  expect(Array.from(found.querySelectorAll("mark"), ({ textContent }) => textContent)).toEqual([
    "Чай",
    "чай",
  ]);
  await userEvent.click(found);
  expect(onPick.mock.calls).toEqual([["m"]]);
});

it("keeps Escape and the focus from the window below, and gives the focus back", async () => {
  const opener = screen.getByText("open");
  const below = vi.fn();
  window.addEventListener("keydown", below);
  // The button is inert while the screen lies over it, so this call must not move the focus.
  opener.focus();
  expect(document.activeElement).not.toBe(opener);
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => screen.queryByRole("searchbox")).toBeNull();
  expect(below).not.toHaveBeenCalled();
  expect(document.activeElement).toBe(opener);
  window.removeEventListener("keydown", below);
});
