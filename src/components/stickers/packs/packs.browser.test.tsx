/*
 * Draws the real pages in a browser, with a router in memory and a stub in place of fetch. A test
 * fills answers before the request that needs them, presses buttons as a user would, and then
 * checks the texts, the place, the toasts or the requests in sent. Storage, answers and toasts are
 * reset around each test, since they are shared by the whole module.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { StickerPack, StickerPackEntry } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { BUILTIN_THEMES, selectTheme } from "@/stores/theme";
import { packCoverUrl } from ".";
import ProfileStickerPacks from "./ProfileStickerPacks";
import StickerPackPage from "./StickerPackPage";

const anna = { id: "anna", username: "Анна" };
const boris = { id: "boris", username: "Борис" };
const cats: StickerPack = { id: "cats", name: "Коты", kind: "sticker", author: boris, stickers_count: 2 };

/** What the service answers by method and path; a number refuses. */
let answers: Record<string, unknown>;
/**
 * Requests other than GET, as method and path in the order they were made; loading a page leaves
 * it empty.
 */
let sent: string[];

// The token keeps openedByLink from redirecting, and with Anna as the own profile her packs count
// as own ones.
beforeEach(() => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  ownProfile.set(anna);
  sent = [];
  answers = {};
  // Kept before the stub replaces it, so that addresses outside the API still reach the real one.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (url: string, options: RequestInit = {}) => {
    // without the parameter that keeps caches from answering
    const [, path] = /\/api(\/.*?)[?&]?(?:_=\w+)?$/.exec(url) ?? [];
    // For "/api/stickers/?pack=cats&_=ab1" the path is "/stickers/?pack=cats"; an address without
    // "/api/" gives none.
    if (!path) return fetch(url, options);
    const request = `${options.method ?? "GET"} ${path}`;
    if (!request.startsWith("GET")) sent.push(request);
    // Awaiting lets a test put a promise here and hold the reply back. Without an entry a GET is
    // answered with 404 and anything else with an empty object.
    const answer = (await answers[request]) ?? (request.startsWith("GET") ? 404 : {});
    return typeof answer === "number"
      ? Response.json({ error: "Нельзя" }, { status: answer })
      : Response.json(answer);
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  toasts.set([]);
});

/**
 * Puts the router's path and query on the page, where place() reads them.
 */
const Place = () => <p data-testid="place">{useLocation().pathname + useLocation().search}</p>;
/**
 * The last route catches every other address, such as the sign-in page, and draws nothing, so only
 * Place is left to tell where one went.
 */
const open = (path: string) =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <Place />
      <Routes>
        <Route path="/stp/:id" element={<StickerPackPage />} />
        <Route path="/profile/stickerpacks" element={<ProfileStickerPacks />} />
        <Route path="*" element={null} />
      </Routes>
    </MemoryRouter>,
  );
const place = () => screen.getByTestId("place").textContent;
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole("button", { name }));
const said = () => toasts.get().map(({ text }) => text);

const show = (pack: Partial<StickerPack>, stickers: unknown = []) => {
  answers["GET /sticker-packs/cats/"] = { ...cats, ...pack };
  answers["GET /stickers/?pack=cats"] = stickers;
  return open("/stp/cats");
};

it("saves a pack of somebody else, and lets it go again", async () => {
  const item = { id: "1", file_url: "/media/1.svg", emoji: "😺" };
  show({}, [item, { ...item, id: "2" }]);
  await screen.findByText("Автор: Борис · 2 стикера");
  // The items come by their own request, so they may be drawn later than the author's line.
  await waitFor(() => expect(document.querySelectorAll("main .aspect-square")).toHaveLength(2));
  await press("Добавить себе");
  await press("Убрать из моих");
  // Set only after the first save has been answered, so just the second one is refused.
  answers["POST /sticker-packs/cats/save/"] = 400;
  await press("Добавить себе");
  await waitFor(() =>
    expect(said()).toEqual([
      "Пак добавлен — он появится в панели стикеров",
      "Пак убран",
      "Не удалось добавить пак",
    ]),
  );
  // The refusal must leave the pack unsaved, and so the button as it was.
  expect(screen.getByRole("button", { name: "Добавить себе" })).toBeTruthy();
  expect(sent).toHaveLength(3);
});

it("tells who may do what with a pack", async () => {
  const { unmount } = show({ author: anna, kind: "emoji", is_adult: true, adult_locked: true });
  await screen.findByRole("heading", { name: "Набор эмодзи" });
  for (const text of ["18+", "Пак для взрослых", "Это твой пак — он уже у тебя"]) screen.getByText(text);
  expect(screen.queryByRole("button", { name: "Добавить себе" })).toBeNull();
  // A locked pack leaves PackItems out altogether, so not even its waiting text may appear.
  expect(screen.queryByText("Эмодзи ещё грузятся")).toBeNull();
  await press("Удалить набор");
  await screen.findByText("Удалить набор «Коты» у всех, кто его сохранил?");
  // A name given as a string must match whole, so this finds the button of the question and not
  // "Удалить набор".
  await press("Удалить");
  await waitFor(() => expect(place()).toBe("/profile/stickerpacks"));
  expect(sent).toEqual(["DELETE /sticker-packs/cats/"]);
  // Without this both pages would stand in the document, and a search for a single element could
  // find two.
  unmount();

  show({ author: null });
  await screen.findByText(/^Без автора/);
  await screen.findByRole("button", { name: "Добавить себе" });
});

it("knows a pack that isn't there from a visitor who isn't signed in", async () => {
  // Nothing is set for this id, so the stub answers 404.
  const { unmount } = open("/stp/gone");
  await screen.findByText("Пак не найден или приватный");
  unmount();
  localStorage.removeItem("access_token");
  open("/stp/cats");
  await waitFor(() => expect(place()).toBe("/auth?next=%2Fstp%2Fcats"));
});

it("lists packs in either form, and removes what was asked about", async () => {
  const own: StickerPackEntry = { id: "own", name: "Мои", kind: "emoji", author: anna, stickers_count: 1 };
  // The list may hold a pack wrapped in an entry or the pack itself; one of each is given.
  answers["GET /sticker-packs/my_packs/"] = [{ pack: cats }, own];
  open("/profile/stickerpacks");
  await screen.findByText("1 эмодзи · Анна");
  let answer = (_reply: object) => {};
  // The reply stays open until the test calls answer, which gives time to see the disabled button.
  answers["POST /sticker-packs/cats/unsave/"] = new Promise((resolve) => {
    answer = resolve;
  });
  await press("Убрать из моих");
  await press("Убрать");
  await waitFor(() => expect(sent).toHaveLength(1));
  expect(screen.getByRole("button", { name: "Убрать из моих" })).toHaveProperty("disabled", true);
  answer({});
  await waitFor(() => expect(screen.queryByText("Коты")).toBeNull());
  // The pack is Boris's, so it is unsaved and not deleted.
  expect(sent).toEqual(["POST /sticker-packs/cats/unsave/"]);
  await press(/^Мои/);
  await waitFor(() => expect(place()).toBe("/stp/own"));
});

it("doesn't call a list empty that couldn't be had, and shows it when it can", async () => {
  answers["GET /sticker-packs/my_packs/"] = 500;
  open("/profile/stickerpacks");
  await screen.findByText("Не удалось загрузить паки");
  // The new answer has to be in place before the event, which makes the page ask again.
  answers["GET /sticker-packs/my_packs/"] = [];
  window.dispatchEvent(new Event("online"));
  await screen.findByText(/^Пока пусто/);
});

async function beginImport() {
  answers["GET /sticker-packs/my_packs/"] = [];
  answers["POST /sticker-packs/import-telegram/"] = {
    pack_id: "new",
    name: "Foxes",
    kind: "emoji",
    done: 0,
    total: 0,
  };
  answers["GET /sticker-packs/import-telegram/new/"] = { done: 0, total: 0, finished: false, failed: 0 };
  const page = open("/profile/stickerpacks");
  // Only these two timers are faked, and only once the page is drawn; the import's waits then pass
  // by advancing the clock.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const field = screen.getByRole("textbox");
  fireEvent.change(field, { target: { value: " https://t.me/addemoji/Foxes " } });
  const form = field.closest("form")!;
  // Two submits in a row must start one import: the second meets the isBusy ref, which is set
  // before any redraw.
  fireEvent.submit(form);
  fireEvent.submit(form);
  await vi.waitFor(() => expect(screen.getByText("«Foxes» — 0 из ?")).toBeTruthy());
  expect(sent).toHaveLength(1);
  return page;
}
/**
 * Sets the next reply, then moves the clock by 2500 ms, more than the 900 ms between two
 * questions.
 */
const progress = (fields: object) => {
  answers["GET /sticker-packs/import-telegram/new/"] = fields;
  return vi.advanceTimersByTimeAsync(2500);
};

it("follows an import to its end, and opens the pack", async () => {
  await beginImport();
  await progress({ done: 3, total: 12, finished: false, failed: 0 });
  await vi.waitFor(() => expect(screen.getByText("«Foxes» — 3 из 12")).toBeTruthy());
  // Three failed items make the toast name their number instead of the usual text for emoji.
  await progress({ done: 12, total: 12, finished: true, failed: 3 });
  await vi.waitFor(() => expect(place()).toBe("/stp/new"));
  expect(said()).toEqual(["Набор «Foxes» добавлен, не скачалось: 3"]);
});

it("lets an import go on by itself when its page is left", async () => {
  const { unmount } = await beginImport();
  unmount();
  // The server would now report the end, but the page is gone, so no toast may appear.
  await progress({ done: 12, total: 12, finished: true, failed: 0 });
  expect(said()).toEqual([]);
});

it("gives packs without a cover one in the theme's colours", () => {
  const show = (id: string) => selectTheme(BUILTIN_THEMES.find((theme) => theme.id === id)!, false);
  expect(packCoverUrl("/media/a.png")).toMatch(/^https?:.*\/media\/a\.png$/);
  show("neo");
  expect(packCoverUrl(null)).toMatch(/webp/);
  show("mint");
  const mint = packCoverUrl(null);
  expect(decodeURIComponent(mint)).toMatch(/fill="hsl\([\d.]+, [\d.]+%, [\d.]+%\)"/);
  // An empty cover counts as none, and unchanged colours give the same address again.
  expect(packCoverUrl("")).toBe(mint);
  // A hex colour doesn't fit the pattern of readThemeHsl, so its fallback must turn up in the
  // picture.
  document.documentElement.style.setProperty("--primary-deep", "#123456");
  expect(decodeURIComponent(packCoverUrl(null))).toContain("hsl(165, 32%, 27%)");
  show("dark");
  expect(packCoverUrl(null)).not.toBe(mint);
});
