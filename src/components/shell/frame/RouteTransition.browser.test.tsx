/*
 * Tests RouteTransition against the browser's real history, and KeptDuringCalls on its own.
 * LentRouter hands the router's navigate function to the links module, so `go` can move from
 * outside React, while `travel` steps through the history. The tests judge by the wrapper's class,
 * by the focused element and by `mounted`, which counts how often Chats was built anew.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { useEffect } from "react";
import { BrowserRouter, Route, Routes, useNavigate } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { currentLanguage, setLanguage } from "@/platform/i18n";
import { lendNavigator, navigate } from "@/platform/links";
import { markBusy } from "@/platform/log";
import { KeptDuringCalls } from "./CallHostMount";
import { RouteTransition } from "./RouteTransition";

const mounted = vi.fn();
function Chats({ tab }: { tab: string }) {
  // Runs once per mount, so a mere change of `tab` isn't counted.
  useEffect(() => mounted("chats"), []);
  return <p>{tab}</p>;
}
/**
 * Read at render, so a test can change the button's label while the settings screen is away.
 */
let language = "Русский";
const Settings = () => (
  <>
    <button type="button">Тема</button>
    <button type="button">
      <span>{currentLanguage() === "ru" ? "Язык" : "Language"}</span> {language}
    </button>
  </>
);
function LentRouter() {
  const go = useNavigate();
  useEffect(() => lendNavigator((path, options) => void go(path, options)), [go]);
  return null;
}
const home = location.href;

beforeEach(() => {
  mounted.mockClear();
  setLanguage("ru");
  history.replaceState(null, "", "/chat");
  render(
    <BrowserRouter>
      <LentRouter />
      <RouteTransition>
        <Routes>
          <Route path="/chat" element={<Chats tab="chat" />} />
          <Route path="/saved" element={<Chats tab="saved" />} />
          <Route path="/wall" element={<Chats tab="wall" />} />
          <Route path="/profile" element={<Settings />} />
          <Route path="*" element={null} />
        </Routes>
      </RouteTransition>
    </BrowserRouter>,
  );
});
afterEach(() => {
  cleanup();
  history.replaceState(null, "", home);
});

const move = () =>
  document.querySelector(".route-transition")!.className.match(/screen-\w+|route-tab/)?.[0] ?? "";
const go = (path: string) => act(async () => navigate(path));
async function travel(steps: number) {
  // history.go returns before the move happens, so the listener has to be in place first.
  const arrived = new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
  await act(async () => {
    history.go(steps);
    await arrived;
  });
}

it("moves as the user does", async () => {
  expect(move()).toBe("");
  await go("/music");
  expect(move()).toBe("route-tab");
  await go("/profile/edit");
  expect(move()).toBe("screen-push");
  // Only the query changes, so the class of the last move stays.
  await go("/profile/edit?x=1");
  expect(move()).toBe("screen-push");
  await go("/profile/email");
  expect(move()).toBe("");
  await travel(-1);
  expect(move()).toBe("screen-pop");
  // This adds a new entry, yet it leads from /profile/edit up to its parent and therefore looks
  // like a way back.
  await go("/profile");
  expect(move()).toBe("screen-pop");
  await travel(-1);
  await go("/u/anna");
  await travel(-1);
  // A step forward in the history, to /u/anna again, gets no move.
  await travel(1);
  expect(move()).toBe("");
});

it("keeps the chat page among its three tabs", async () => {
  await go("/saved");
  await go("/wall");
  expect(screen.getByText("wall")).toBeTruthy();
  // The one mount is that of /chat in beforeEach; the two later tabs reuse it. Leaving for /music
  // ends it, hence 2 after the return.
  expect(mounted).toHaveBeenCalledTimes(1);
  await go("/music");
  await go("/chat");
  expect(mounted).toHaveBeenCalledTimes(2);
});

it("gives the focus back to the button by which somebody left with the keyboard", async () => {
  await go("/profile");
  await userEvent.tab();
  // The second Tab reaches the language button, whose label then changes before the way back.
  await userEvent.tab();
  language = "English";
  await go("/profile/language");
  await travel(-1);
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe("Язык English"));

  await go("/profile/language");
  setLanguage("en"); // by which the button has another name
  await travel(-1);
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe("Language English"));
  setLanguage("ru");

  // Left with the pointer this time, so no button gets the focus back.
  await userEvent.click(screen.getByText("Тема"));
  await go("/profile/appearance");
  await travel(-1);
  await new Promise(requestAnimationFrame);
  expect(document.activeElement).toBe(document.body);
});

it("rebuilds the call's host with the language, but not under a call", () => {
  const host = (revision: number) => (
    <KeptDuringCalls revision={revision}>
      <Chats tab="call" />
    </KeptDuringCalls>
  );
  // beforeEach has already mounted Chats once at /chat.
  mounted.mockClear();
  const { rerender } = render(host(0));
  markBusy("upload", true);
  rerender(host(1));
  markBusy("upload", false);
  // Being busy with an upload holds nothing back: one mount for revision 0, one for revision 1.
  expect(mounted).toHaveBeenCalledTimes(2);
  markBusy("call", true);
  rerender(host(2));
  expect(mounted).toHaveBeenCalledTimes(2);
  markBusy("call", false);
  // The end of a call renders nothing by itself; the next render sees it and builds revision 3,
  // while 2 was never built.
  rerender(host(3));
  expect(mounted).toHaveBeenCalledTimes(3);
});
