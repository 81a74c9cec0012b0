/*
 * Tests going back against the browser's real history, with a small Screen that can open a menu
 * and an inner screen. A press must close what is open before it leaves a route. Screen assigns
 * go, openMenu and openScreen anew at each render, so a test may call them only after rendering.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { useState } from "react";
import { BrowserRouter, useLocation, useNavigate } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { nextPaint } from "@/platform/after-paint";
import { on } from "@/platform/events";
import { navigate } from "@/platform/links";
import { historyIndex, useBackAction } from "@/platform/viewport";
import { openBugReportDialog } from "@/server/crash";
import { openChat } from "@/stores/chats";
import { BackNavigationHandler } from "./BackNavigationHandler";
import { GlobalNavigationHandler } from "./GlobalNavigationHandler";

const home = location.href;
afterEach(() => {
  cleanup();
  openChat.set(null);
  vi.restoreAllMocks();
  // Changes the address of the current entry only; the entries that a test pushed stay in the
  // history.
  history.replaceState(null, "", home);
});

let go: (path: string) => void;
let openMenu: () => void;
let openScreen: () => void;
function Screen() {
  const navigate = useNavigate();
  const [hasMenu, setMenu] = useState(false);
  go = (path) => void navigate(path);
  openMenu = () => setMenu(true);
  useBackAction(hasMenu, () => setMenu(false));
  const [hasScreen, setScreen] = useState(false);
  openScreen = () => setScreen(true);
  useBackAction(hasScreen, () => setScreen(false), true);
  return (
    <output>{`${useLocation().pathname}${hasMenu ? " with a menu" : ""}${hasScreen ? " with a screen" : ""}`}</output>
  );
}
/**
 * Compares the router's path and the browser's address, which differ if only one of them moved. An
 * open menu or screen would add words to the output, so a match also shows that both are closed.
 */
const shows = (text: string) =>
  vi.waitFor(() => expect([screen.getByRole("status").textContent, location.pathname]).toEqual([text, text]));
/** What a phone's browser does. */
const pressBack = () =>
  act(async () => {
    history.back();
    // history.back() returns before its popstate comes, and closing something may then step
    // forward again: this leaves time for both.
    await new Promise((resolve) => setTimeout(resolve, 100));
  });

it("closes what is open before it leaves a screen, from the client's first entry on", async () => {
  const ask = window.matchMedia.bind(window);
  // Makes the browser pass for a phone's, where going back closes menus too. Other queries still
  // get their real answer.
  vi.spyOn(window, "matchMedia").mockImplementation((query) =>
    query === "(pointer: coarse)" ? ({ matches: true } as MediaQueryList) : ask(query),
  );
  history.replaceState(null, "", "/terms");
  render(
    <BrowserRouter>
      <BackNavigationHandler />
      <Screen />
    </BrowserRouter>,
  );
  const first = historyIndex();
  act(openMenu);
  await pressBack();
  await shows("/terms");
  // The press used up the guard below the first entry, which carries the same index, so the
  // router's position hasn't changed.
  expect(historyIndex()).toBe(first);

  act(() => openBugReportDialog());
  await pressBack();
  expect(document.querySelector("dialog")).toBeNull();
  await shows("/terms");

  act(() => go("/profile"));
  act(openMenu);
  await pressBack();
  await shows("/profile");
  // The entry of /profile lies one above /terms. The press went down to first, closed the menu and
  // stepped forward to first + 1; only the next press, with nothing open, stays at /terms.
  expect(historyIndex()).toBe(first + 1);
  await pressBack();
  await shows("/terms");
});

it.each([
  ["the list", () => {}],
  ["another chat", () => navigate("/chat", { state: { chatId: "c" } })],
])("closes a chat opened from %s before it leaves the client, also where a mouse is", async (_, lead) => {
  history.replaceState(null, "", "/chat");
  // Plays the chat page's part: it takes the press only while a chat is open.
  const stop = on("velk:back", (_, event) => {
    if (openChat.get()) event.preventDefault();
    openChat.set(null);
  });
  render(
    <BrowserRouter>
      <BackNavigationHandler />
      <GlobalNavigationHandler />
      <Screen />
    </BrowserRouter>,
  );
  act(() => openChat.set({ id: "c", kind: "direct" }));
  // Without a coarse pointer the guard for an open chat is laid only after a paint; a press before
  // that would find none.
  await act(nextPaint);
  act(lead);
  await pressBack();
  stop();
  expect(openChat.get()).toBeNull();
  await shows("/chat");
});

it("leaves a screen that has no address of its own also where a mouse is, and the page only after it", async () => {
  history.replaceState(null, "", "/terms");
  render(
    <BrowserRouter>
      <BackNavigationHandler />
      <Screen />
    </BrowserRouter>,
  );
  act(() => go("/music"));
  // matchMedia is left alone here: an action registered as a screen takes the press with a mouse
  // as well, unlike a menu.
  act(openScreen);
  expect(screen.getByRole("status").textContent).toBe("/music with a screen");
  await pressBack();
  await shows("/music");
  await pressBack();
  await shows("/terms");
});
