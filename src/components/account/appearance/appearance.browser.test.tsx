/*
 * Runs the theme editor and the appearance page in a real browser, with the stylesheet loaded,
 * since one test depends on where buttons really lie. A stubbed `fetch` stands in for the server:
 * reads get whatever `answer` returns, and writes are recorded in `sent` and echoed back. Tests
 * replace `answer` to delay or refuse a read. Stores and localStorage outlive a test, so they are
 * reset around each one.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { SharedTheme } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { ownProfile } from "@/stores/profile";
import {
  getChosenTheme,
  getCustomThemes,
  getThemeTryOn,
  normalizeTheme,
  OFFERED_THEMES,
  selectTheme,
  setCustomThemes,
  setThemeTryOn,
} from "@/stores/theme";
import ThemeEditor from "./editor/ThemeEditor";
import ProfileAppearance from "./ProfileAppearance";

/**
 * Private on purpose: a save that forgot the flag, or sent a default, would show up in the first
 * test.
 */
const autumn: SharedTheme = {
  ...normalizeTheme({ id: "77", name: "Осень", mine: true, colors: { background: "#FFF4E5" } }),
  is_public: false,
};
let sent: Array<Record<string, unknown>>;
/** The service's answer to a request for the theme. */
let answer: () => Response | Promise<Response>;

beforeEach(async () => {
  localStorage.clear();
  forgetSharedReads();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  setCustomThemes([]);
  selectTheme(OFFERED_THEMES[0]!, false);
  sent = [];
  // A function and not a ready response, because the body of a Response can be read only once.
  answer = () => Response.json(autumn);
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit = {}) => {
    if (!url.includes("/themes/")) return Response.json({});
    // A request without a body counts as a read. A write gets the theme with its own fields laid
    // over it, so even a newly created theme comes back with the id 77.
    if (!body) return answer();
    const fields = JSON.parse(String(body));
    sent.push({ method, ...fields });
    return Response.json({ ...autumn, ...fields });
  });
  await page.viewport(390, 844);
});
afterEach(() => {
  cleanup();
  setThemeTryOn(null);
  vi.unstubAllGlobals();
  toasts.set([]);
});

/**
 * Prints the path of any route but the editor's, so that a test can wait for a navigation by
 * looking for its text.
 */
const Place = () => <output>{useLocation().pathname}</output>;
const open = (id: string) =>
  render(
    <MemoryRouter initialEntries={[`/profile/themes/${id}`]}>
      <Routes>
        <Route path="/profile/themes/:id" element={<ThemeEditor />} />
        <Route path="*" element={<Place />} />
      </Routes>
    </MemoryRouter>,
  );
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
/**
 * A colour input opens the browser's own picker, which a test can't drag in, so the change event
 * is sent directly.
 */
const drag = (label: string, color: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value: color } });

it("keeps a private theme private, and saves what was changed by hand", async () => {
  open("77"); // this device has never heard of it
  expect(screen.getByText("Загрузка…")).toBeTruthy();
  const name = (await screen.findByLabelText("Название")) as HTMLInputElement;
  expect(name.value).toBe("Осень");
  expect(screen.getByRole("switch", { name: "Открыть по ссылке" }).ariaChecked).toBe("false");
  await userEvent.click(screen.getByRole("radio", { name: "Все цвета" }));
  drag("Фон экрана", "#ffeecc");
  await press("Готово");
  await screen.findByText("/profile/appearance");
  // The array has to match in length too, so this also proves that a single request was sent. The
  // colour typed in small letters is expected in capitals, and the untouched ones go along
  // unchanged.
  expect(sent).toMatchObject([
    { method: "PATCH", name: "Осень", is_public: false, colors: { ...autumn.colors, background: "#FFEECC" } },
  ]);
  // Saving also chooses the theme and adds it to the list, which was empty at the start.
  expect([getChosenTheme().id, getCustomThemes().map(({ id }) => id)]).toEqual(["77", ["77"]]);
});

it("doesn't take back what one changes while the server thinks", async () => {
  let release = (_: Response) => {};
  answer = () => new Promise((resolve) => (release = resolve));
  // With the theme already in the store the form is there at once, while the server's answer is
  // still held back by `release`.
  setCustomThemes([normalizeTheme(autumn)]);
  open("77");
  const name = screen.getByLabelText("Название") as HTMLInputElement;
  await userEvent.fill(name, "Листопад");
  release(Response.json({ ...autumn, name: "Старая осень" }));
  // The switch becoming usable is the sign that the late answer has arrived. Checking the name
  // earlier would prove nothing.
  await waitFor(() =>
    expect(screen.getByRole("switch", { name: "Открыть по ссылке" })).toHaveProperty("disabled", false),
  );
  expect(name.value).toBe("Листопад");
});

it("has nothing to save for a theme that isn't there", async () => {
  answer = () => Response.json({ error: "Такой темы нет" }, { status: 404 });
  open("77");
  await screen.findByText("Тема не найдена или приватная");
  expect(screen.queryByRole("button", { name: "Готово" })).toBeNull();
});

it("shows a theme on the whole client, goes on with it when one comes back, and wants a name", async () => {
  open("new");
  drag("Фон", "#102030");
  // The switch starts out on for a new theme, so this click makes it private, as the request at
  // the end confirms.
  await userEvent.click(screen.getByRole("switch", { name: "Открыть по ссылке" }));
  await press("Примерить на приложение");
  await screen.findByText("/chat");
  expect(getThemeTryOn()).toMatchObject({ from: "/profile/themes/new", theme: { name: "" } });
  // Takes the editor off the page, as going to the chat would. The draft can now come back only
  // from the try-on in the store.
  cleanup();
  open("new");
  expect((screen.getByLabelText("Фон") as HTMLInputElement).value).toBe("#102030");
  drag("Фон", "#203040");
  expect(getThemeTryOn()?.theme.colors.background).toBe("#203040");
  await press("Готово");
  expect(toasts.get().at(-1)?.text).toBe("Придумайте название темы");
  await userEvent.fill(screen.getByLabelText("Название"), " Ночь ");
  await press("Готово");
  await screen.findByText("/profile/appearance");
  // One request in all: the earlier press without a name sent nothing. The spaces around the name
  // are gone.
  expect(sent).toMatchObject([{ method: "POST", name: "Ночь", is_public: false }]);
  expect([getThemeTryOn(), getChosenTheme().name]).toEqual([null, "Ночь"]);
});

it("sharing a theme, or adding a tab, presses nothing that moves up under the finger", async () => {
  setCustomThemes(["1", "2"].map((id) => normalizeTheme({ ...autumn, id })));
  // A read that never ends keeps the server from replacing the two themes set above during the
  // test.
  answer = () => new Promise(() => {});
  // The wall is left out of the tabs, so that there is a button to add it.
  ownProfile.set({ id: "me", username: "Анна", nav_tabs: ["chat", "profile"] });
  render(<ProfileAppearance />, { wrapper: MemoryRouter });
  await userEvent.click(screen.getAllByRole("button", { name: "Действия" })[0]!);
  for (const name of ["Стена", "Поделиться"]) {
    const button = await screen.findByRole("button", { name });
    button.scrollIntoView({ block: "center" });
    const { x, y, width, height } = button.getBoundingClientRect();
    const pressable = () => document.elementFromPoint(x + width / 2, y + height / 2)?.closest("button");
    // Makes sure that the button itself lies under the point at first; otherwise the check after
    // the click could pass for nothing.
    expect(pressable()).toBe(button);
    // Clicked from code, so the pointer and the scroll position stay put. `act` has the new layout
    // in place before the same point is tested again.
    act(() => button.click());
    expect(pressable() ?? null).toBeNull();
  }
});
