/*
 * Tests the navigation as a whole through AppNav, in a real browser: the window's width and the
 * theme decide between floating bar, plain bar and rail. Each test opens a path in a memory router
 * and reads order, labels, focus and measured boxes from the page. Pill index, rail position and
 * pressed tab are kept in modules, so they outlive an unmount; some tests rely on that to play a
 * change of screen with cleanup and a second open.
 */
import { act, cleanup, fireEvent, render, screen, within } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { on, raise } from "@/platform/events";
import { stopPlayer } from "@/stores/player";
import { ownProfile } from "@/stores/profile";
import { BUILTIN_THEMES, OFFERED_THEMES, selectTheme } from "@/stores/theme";
import { AppNav, setRailPosition } from ".";
import "@/styles/index.css";

// Must run before the imports, because the rail's store reads its position once, while loading.
// "sideways" is no valid position, so the rail falls back to the middle.
vi.hoisted(() => {
  localStorage.setItem("velk:setting:rail_pos", "sideways");
  localStorage.setItem("velk:lang", "ru");
});

const narrow = () => page.viewport(390, 844);
const wide = () => page.viewport(1280, 800);

const open = (path: string) =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <div className="flex h-dvh">
        <AppNav />
      </div>
    </MemoryRouter>,
  );
const bar = () => screen.getByRole("navigation", { name: "Разделы" });
const tabNames = () =>
  within(bar())
    .getAllByRole("link")
    .map((link) => link.getAttribute("aria-label"));
/**
 * Reads the style of the pill's box, where usePill writes the index and the number of tabs.
 */
const pillAt = () => {
  const style = bar().querySelector<HTMLElement>("[data-pill]")!.parentElement!.style;
  return `${style.getPropertyValue("--i")} of ${style.getPropertyValue("--n")}`;
};

// Each test starts narrow and in the soft look; those about the rail or the plain bar switch by
// themselves.
beforeEach(async () => {
  await narrow();
  selectTheme(OFFERED_THEMES[0]!, false);
});
afterEach(() => {
  cleanup();
  stopPlayer();
  act(() => ownProfile.set({ id: "1", username: "anna" }));
});

describe("the floating bar", () => {
  it("starts its pill where the last bar's stood, and moves it to the active tab", async () => {
    open("/chat");
    // Chats are third in the soft order, so index 2. It stands there at once only because no
    // earlier bar has left an index behind: this test has to stay the first to open one.
    expect(pillAt()).toBe("2 of 5");
    fireEvent.click(screen.getByRole("link", { name: "Музыка" }));
    await vi.waitFor(() => expect(pillAt()).toBe("0 of 5"));
    cleanup();
    open("/profile/privacy");
    // The new bar starts at the music's 0 and moves on to the profile's 4 a frame later.
    expect(pillAt()).toBe("0 of 5");
    await vi.waitFor(() => expect(pillAt()).toBe("4 of 5"));
  });

  it("tells how much room it takes, and when it is gone", () => {
    const spaces: string[] = [];
    const space = () => document.documentElement.style.getPropertyValue("--mint-nav-space");
    // The listener is taken off only after cleanup, so that it hears the bar go. The first value
    // is then the bar's height, the last one empty.
    const stop = on("velk:nav-space", () => spaces.push(space()));
    open("/chat");
    const height = Math.ceil(bar().getBoundingClientRect().height);
    expect(height).toBeGreaterThan(60);
    cleanup();
    stop();
    expect([spaces[0], spaces.at(-1)]).toEqual([`${height}px`, ""]);
  });

  it("gives every tab the room a finger needs", () => {
    open("/chat");
    for (const link of within(bar()).getAllByRole("link")) {
      const { width, height } = link.getBoundingClientRect();
      expect(Math.min(width, height)).toBeGreaterThanOrEqual(44);
    }
  });

  it("follows the user's order, without a hidden Wall", () => {
    open("/chat");
    expect(tabNames()).toEqual(["Музыка", "Избранное", "Чаты", "Стена", "Профиль"]);
    // A stored list leaves out the tabs that it doesn't name, here music and saved.
    act(() => ownProfile.set({ id: "1", username: "anna", nav_tabs: ["profile", "wall", "chat"] }));
    expect(tabNames()).toEqual(["Профиль", "Стена", "Чаты"]);
    act(() =>
      ownProfile.set({
        id: "1",
        username: "anna",
        nav_tabs: ["profile", "wall", "chat"],
        wall_enabled: false,
      }),
    );
    // The Wall is still in the list, but switched off in the profile.
    expect(tabNames()).toEqual(["Профиль", "Чаты"]);
  });

  it("counts new posts on the Wall's tab", () => {
    open("/chat");
    const shown = [0, 3, 100].map((new_count) => {
      act(() => void raise("velk:wall", { id: "w", name: "", new_count } as never));
      // Looked up by the full number, so 100 is found although the badge reads "99+". For 0 there
      // is no badge and the result is undefined.
      return screen.queryByRole("img", { name: `Новых постов: ${new_count}` })?.textContent;
    });
    expect(shown).toEqual([undefined, "3", "99+"]);
  });
});

it("is a plain bar in the plain look and a rail on wide screens, in one order", async () => {
  // The plain order, where the profile tab is called settings.
  const order = ["Чаты", "Стена", "Избранное", "Музыка", "Настройки"];
  open("/chat");
  act(() => selectTheme(BUILTIN_THEMES.find(({ id }) => id === "light")!, false));
  expect(tabNames()).toEqual(order);
  expect(document.documentElement.style.getPropertyValue("--mint-nav-space")).toBe("");
  await wide();
  // The rail is an aside, which has the role "complementary".
  await vi.waitFor(() => expect(screen.getByRole("complementary")).toBeTruthy());
  act(() => selectTheme(OFFERED_THEMES[0]!, false));
  // The soft look changes the rail's dress, not its order or labels.
  expect(tabNames()).toEqual(order);
});

it("places the rail's tabs where the user wants them, in the middle when nobody knows", async () => {
  await wide();
  open("/chat");
  // The middle of the tabs as a share of the window's height. Null comes first, to measure the
  // fallback before a position is set; "bottom" then stays in the store for the tests below.
  const middles = [null, "top", "bottom"].map((position) => {
    if (position) act(() => setRailPosition(position as "top"));
    const { top, height } = bar().getBoundingClientRect();
    return (top + height / 2) / innerHeight;
  });
  expect(middles[0]).toBeGreaterThan(0.3);
  expect(middles[0]).toBeLessThan(0.6);
  expect(middles[1]).toBeLessThan(0.25);
  expect(middles[2]).toBeGreaterThan(0.75);
});

it("gives the focus on to the bar of the screen that a tab has opened", () => {
  open("/chat");
  // Looked up anew each time, since the second bar has a link of its own.
  const music = () => screen.getByRole("link", { name: "Музыка" });
  // Focused by hand: a click made by fireEvent doesn't move the focus.
  music().focus();
  fireEvent.click(music());
  // Removing the focused link leaves the focus on the body, and only then does the new link take
  // it.
  cleanup();
  open("/music");
  expect(document.activeElement).toBe(music());
});

it("leads to the music while nothing plays", async () => {
  await wide();
  open("/chat");
  fireEvent.click(screen.getByRole("button", { name: "Ничего не воспроизводится" }));
  expect(within(bar()).getByRole("link", { name: "Музыка" }).getAttribute("aria-current")).toBe("page");
});

it("keeps the whole rail on the screen with text of double size", async () => {
  await wide();
  document.documentElement.style.fontSize = "200%";
  open("/chat");
  const { width } = screen.getByRole("complementary").getBoundingClientRect();
  const { bottom } = screen.getByText("Ничего не воспроизводится").getBoundingClientRect();
  // Taken back before the assertion, so that a failure doesn't leave the big text to later tests.
  document.documentElement.style.removeProperty("font-size");
  expect([width <= 100, bottom <= 800]).toEqual([true, true]);
});
