/*
 * Tests the back handler in a real browser, through Escape key events and through a stubbed
 * Android back button. Each test renders the handler beside Screen in one BrowserRouter; Screen
 * lends its navigate function to the outer `go` and shows the pathname, which `path` reads back.
 * History begins anew at index 0 on /profile before each test, with empty storage and no minimized
 * app.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { BrowserRouter, useLocation, useNavigate } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { on } from "@/platform/events";
import type { BackNavigationHandler as Handler } from "./BackNavigationHandler";

/** The phone's back button, and whether the app went to the background. */
const phone = { pressBack: () => {}, minimized: 0 };

// a phone plays its part from the first module on
vi.stubGlobal("CapacitorCustomPlatform", {
  name: "android",
  plugins: {
    App: {
      // Keeps the latest listener whatever the event's name, so that a test can call pressBack as
      // the hardware would.
      addListener: async (_event: string, listener: () => void) => {
        phone.pressBack = listener;
        return {
          remove: () => {
            phone.pressBack = () => {};
          },
        };
      },
      minimizeApp: async () => {
        phone.minimized += 1;
      },
    },
  },
});

/**
 * Filled in beforeEach: a static import would be hoisted above stubGlobal and load the handler
 * before the phone exists.
 */
let BackNavigationHandler: typeof Handler;
let viewport: typeof import("@/platform/viewport");
let go: (path: string) => void;
const opened = window.location.pathname;

function Screen({ menu }: { menu?: () => void }) {
  const navigate = useNavigate();
  go = (path) => void navigate(path);
  viewport.useBackAction(menu !== undefined, () => menu?.());
  return (
    <>
      <output>{useLocation().pathname}</output>
      <input />
    </>
  );
}

const tree = (menu?: () => void) => (
  <BrowserRouter>
    <BackNavigationHandler />
    <Screen menu={menu} />
  </BrowserRouter>
);

/**
 * An output element has the implicit role "status".
 */
const path = () => screen.getByRole("status").textContent;

/** The decision falls a turn after the key. */
async function press(key = "Escape") {
  // Without cancelable, preventDefault would do nothing and the handler could never see that the
  // key was used.
  const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
  (document.activeElement ?? document.body).dispatchEvent(event);
  // This timer is set after the handler's own, so the decision has fallen by the time it fires.
  await new Promise((resolve) => setTimeout(resolve));
}

beforeEach(async () => {
  ({ BackNavigationHandler } = await import("./BackNavigationHandler"));
  viewport = await import("@/platform/viewport");
  // React Router keeps an entry's position in `idx`: the first push from here gets 1, which leaves
  // exactly one step to go back.
  window.history.replaceState({ idx: 0 }, "", "/profile");
  phone.minimized = 0;
  localStorage.clear();
});

afterEach(() => {
  cleanup();
  window.history.replaceState(null, "", opened);
});

it("leaves a field first, then goes back no further than this run began", async () => {
  render(tree());
  go("/profile/edit");
  await vi.waitFor(() => expect(path()).toBe("/profile/edit"));
  screen.getByRole("textbox").focus();
  await press();
  expect([path(), document.activeElement]).toEqual(["/profile/edit", document.body]);
  await press();
  await vi.waitFor(() => expect(path()).toBe("/profile"));
  await press();
  expect(path()).toBe("/profile");
  // nothing of this run lies behind, but a signed-in user has a chat list
  localStorage.setItem("access_token", "token");
  await press();
  await vi.waitFor(() => expect(path()).toBe("/chat"));
});

it("closes what was opened last and nothing else", async () => {
  const calls: string[] = [];
  const undo = on("velk:back", () => calls.push("asked"));
  const { rerender } = render(tree(() => calls.push("menu")));
  await press();
  // The menu stays open with a new callback; the next press must call that one, not the one from
  // the first render.
  rerender(tree(() => calls.push("menu, later")));
  await press();
  rerender(tree());
  await press();
  expect(calls).toEqual(["menu", "menu, later", "asked"]);
  undo();
});

it("stays when somebody used the key or the request", async () => {
  render(tree());
  go("/profile/edit");
  await vi.waitFor(() => expect(path()).toBe("/profile/edit"));
  const cancel = (event: Event) => event.preventDefault();
  // added after the handler's own listener, as an overlay's would be
  window.addEventListener("keydown", cancel);
  await press();
  window.removeEventListener("keydown", cancel);
  // A cancelled request makes closeOpened true, so goBack ends before it touches the history.
  const undo = on("velk:back", (_, event) => event.preventDefault());
  await press();
  undo();
  expect(path()).toBe("/profile/edit");
});

it("gives the phone's back button the same meaning", async () => {
  render(tree());
  go("/chat");
  await vi.waitFor(() => expect(path()).toBe("/chat"));
  // While somebody owns the button, the handler runs only backPreCheck, so even the root screen
  // /chat doesn't minimize the app.
  const release = viewport.ownPhoneBack(() => true);
  phone.pressBack();
  expect(phone.minimized).toBe(0);
  release();

  // Plays an open dialog: it cancels the synthetic Escape, and the handler stops there.
  const closeDialog = (event: Event) => event.preventDefault();
  document.addEventListener("keydown", closeDialog);
  phone.pressBack();
  document.removeEventListener("keydown", closeDialog);
  expect(phone.minimized).toBe(0);

  // Nothing is open and /chat is a root route, so goBack returns false and the app is minimized.
  phone.pressBack();
  expect(phone.minimized).toBe(1);
  go("/music");
  await vi.waitFor(() => expect(path()).toBe("/music"));
  phone.pressBack();
  await vi.waitFor(() => expect(path()).toBe("/chat"));
});
