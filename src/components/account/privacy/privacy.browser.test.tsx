/*
 * Runs the two privacy pages in a real browser against a stubbed fetch. Each test sets answers for
 * the requests it cares about, opens a page, acts as a user would, and then looks at the screen,
 * the focus, the toasts or the log of requests. The answers are looked up when a request arrives,
 * so a test can change them halfway or hold one back with a promise. The stores and the log are
 * module state, which is why they are set afresh before each test.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { chatList } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import ProfilePrivacy from "./ProfilePrivacy";
import ProfileSavedAccess from "./ProfileSavedAccess";

/**
 * The value "selected" makes the saved-access page show its list of viewers and the search.
 */
const me: ProfileRecord = { id: "me", username: "Анна", saved_visibility: "selected" };
/**
 * The id follows from the name, so two calls with one name mean the same person.
 */
const person = (username: string) => ({ id: `id-${username}`, username });

/** What the server answers, by "METHOD /path/"; everything else succeeds with nothing. */
let answers: Record<string, () => Response | Promise<Response>>;
/**
 * Entries read "METHOD /path/", followed by the search text or the body if there is one, as in
 * "GET /profiles/ гле".
 */
let requests: string[];
/**
 * A function and not one shared object, because the body of a Response can be read only once.
 */
const refuse = () => Response.json({ error: "Нельзя" }, { status: 400 });

beforeEach(async () => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  forgetSharedReads();
  setLanguage("ru");
  ownProfile.set(me);
  chatList.set([{ id: "1", kind: "group", participants: [me, person("Борис"), person("Аннабель")] }]);
  requests = [];
  answers = { "GET /profiles/current/": () => Response.json(me) };
  vi.stubGlobal("fetch", async (address: string, { method = "GET", body }: RequestInit = {}) => {
    const { pathname, searchParams } = new URL(address);
    // The key for answers has no query in it: one entry for "GET /profiles/" serves every search,
    // while the log below keeps the text.
    const request = `${method} ${pathname.replace("/api", "")}`;
    requests.push([request, searchParams.get("search") ?? body].filter(Boolean).join(" "));
    return (await answers[request]?.()) ?? Response.json({});
  });
  await page.viewport(390, 844);
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  toasts.set([]);
  chatList.set([]);
});

const open = (Page: typeof ProfilePrivacy) =>
  render(
    <MemoryRouter>
      <Page />
    </MemoryRouter>,
  );
const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
/**
 * Changes only: loading a list also hits the same path, and would spoil the counts.
 */
const sent = (path: string) =>
  requests.filter((request) => request.includes(path) && !request.startsWith("GET"));

it("never calls a list empty that didn't come", async () => {
  answers["GET /blocks/"] = refuse;
  open(ProfilePrivacy);
  await screen.findByText("Не удалось загрузить список");
  expect(screen.queryByText(/^Никого/)).toBeNull();
});

it("lets people in again, and gives the focus to the next one", async () => {
  answers["GET /blocks/"] = () => Response.json({ blocked: [person("Стас"), person("Глеб")] });
  open(ProfilePrivacy);
  await screen.findByText("Стас");
  // Replaced by the real resolver once the DELETE arrives, so calling it earlier would do nothing.
  let release = (_: Response) => {};
  answers["DELETE /blocks/"] = () => new Promise((resolve) => (release = resolve));
  await press("Разблокировать: Стас");
  // The row is still there while the request is pending, and the second press must not send
  // another.
  await press("Разблокировать: Стас");
  release(Response.json({}));
  await waitFor(() => expect(screen.queryByText("Стас")).toBeNull());
  expect(sent("/blocks/")).toHaveLength(1);
  expect(document.activeElement?.getAttribute("aria-label")).toBe("Разблокировать: Глеб");
  answers["DELETE /blocks/"] = refuse;
  await press("Разблокировать: Глеб");
  await expect.poll(() => toasts.get().length).toBe(2);
  expect(screen.getByText("Глеб")).toBeTruthy();
});

it("asks for one's age before it shows what is for adults, and never to hide it", async () => {
  open(ProfilePrivacy);
  const adult = screen.getByRole("switch", { name: "Показывать 18+" });
  await userEvent.click(adult);
  await press("Отмена");
  // Cancelling leaves the switch off and sends nothing. The later clicks give one change to true
  // after the confirmation, and one to false without a question.
  expect([adult.ariaChecked, sent("/profiles/")]).toEqual(["false", []]);
  await userEvent.click(adult);
  await press("Мне есть 18, включить");
  await userEvent.click(adult);
  await expect
    .poll(() => sent("/profiles/"))
    .toEqual([true, false].map((isOn) => `PATCH /profiles/me/ {"allow_adult":${isOn}}`));
});

it("finds people by a part of their name, and asks the server only for strangers", async () => {
  answers["GET /saved-viewers/"] = () => Response.json({ viewers: [] });
  // Never answers, so the text about searching can go away only because the query changed.
  answers["GET /profiles/"] = () => new Promise(() => {});
  open(ProfileSavedAccess);
  await screen.findByText(/^Пока никого/);
  const field = screen.getByRole("searchbox", { name: "Поиск человека" });
  // The sign is cut off and the case ignored: "анна" is found in Аннабель. The user, also called
  // Анна, is left out of the contacts.
  await userEvent.fill(field, "@АННА");
  expect(screen.getByText("Аннабель")).toBeTruthy();
  await userEvent.fill(field, "гл");
  await screen.findByText("Ищу…");
  // One letter is below the shortest search of two, so nothing is being asked any more.
  await userEvent.fill(field, "г");
  await waitFor(() => expect(screen.queryByText("Ищу…")).toBeNull());
  // The user is among the answers on purpose: the page has to filter that record out.
  answers["GET /profiles/"] = () => Response.json([me, person("Глеб")]);
  await userEvent.fill(field, "гле");
  await userEvent.click(await screen.findByText("Глеб"));
  expect(field).toHaveProperty("value", "");
  expect(screen.getByRole("button", { name: "Убрать: Глеб" })).toBeTruthy();
  // on a busy machine typing is slow, and the half-typed name is searched for as well
  const asked = requests.filter((request) => request.startsWith("GET /profiles/ "));
  expect(asked.filter((request) => request !== "GET /profiles/ гл")).toEqual(["GET /profiles/ гле"]);
});

it("takes one person off the list, however quick the second tap and however long the key is held", async () => {
  const people = ["Глеб", "Стас", "Яна", "Мина"].map(person);
  answers["GET /saved-viewers/"] = () => Response.json({ viewers: people });
  open(ProfileSavedAccess);
  const button = await screen.findByRole("button", { name: "Убрать: Глеб" });
  // Measured before the press, as the rows move up afterwards and the same point may then lie over
  // another person's button.
  const { x, y, width, height } = button.getBoundingClientRect();
  const pressable = () => document.elementFromPoint(x + width / 2, y + height / 2)?.closest("button");
  expect(pressable()).toBe(button);
  act(() => button.click());
  // A second tap at the same point must find no button, although the list has already moved up.
  expect(pressable()).toBeNull();

  screen.getByRole("button", { name: "Убрать: Стас" }).focus();
  // Holds Enter through three keydown events and then lets go. Two requests in all, one for Глеб
  // and one for Стас, mean that the repeats didn't reach Яна.
  await userEvent.keyboard("{Enter>3/}");
  expect(sent("/saved-viewers/")).toHaveLength(2);
});

it("puts back only whom the server didn't take off the list", async () => {
  answers["GET /saved-viewers/"] = () => Response.json({ viewers: [person("Глеб")] });
  let release = (_: Response) => {};
  answers["DELETE /saved-viewers/"] = () => new Promise((resolve) => (release = resolve));
  open(ProfileSavedAccess);
  await screen.findByText("Глеб");
  await press("Убрать: Глеб");
  // Added while the removal of Глеб is still pending. Restoring a copy of the old list on the
  // refusal would lose Борис, so this tells the two ways of undoing apart.
  await userEvent.click(screen.getByText("Борис"));
  expect(screen.queryByText("Глеб")).toBeNull();
  release(refuse());
  await screen.findByRole("button", { name: "Убрать: Глеб" });
  expect(screen.getByRole("button", { name: "Убрать: Борис" })).toBeTruthy();
  // the focus is on the row that took Борис's place
  expect(document.activeElement?.textContent).toMatch(/^Аннабель/);
});
