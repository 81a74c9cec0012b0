/*
 * Drives the button and the dialog it opens in a real browser, from the clicks and typing to what
 * is posted and what the page's callbacks are told. `fetch` is replaced by a stub that looks its
 * answer up in `answers` by path and logs posts in `posted`, so a test first sets an answer, then
 * acts, then checks both. The store of chats and the two callbacks are shared by the tests: the
 * set-up refills the one, and the clean-up empties the others along with toasts and storage.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor, within } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toasts } from "@/platform/toast";
import type { Chat } from "@/server/api/records";
import { NewChatButton } from ".";
import "./NewChatDialog"; // loaded beforehand: the tests need not wait for it

interface Answer {
  /**
   * Left out, it counts as 200.
   */
  status?: number;
  body: unknown;
}

/** What the server answers to each path, at once or later. */
let answers: Record<string, (query: string | null) => Answer | Promise<Answer>>;
/** What was posted, with the path. */
let posted: unknown[];
/**
 * Both callbacks live as long as the module; their calls are cleared after each test, so "called
 * once" means once in that test.
 */
const onSelectChat = vi.fn();
const onChatCreated = vi.fn();

const member = (id: string, fields = {}) => ({ id, username: id, ...fields });
const withMe = (who: ReturnType<typeof member>): Chat => ({
  id: `with-${who.id}`,
  participants: [member("me"), who],
});
/**
 * The bot sits between the two people, so a list that let bots in would show three rows. None of
 * the chats has a date, so nothing ranks one above another and this order stays.
 */
const CHATS = [withMe(member("Анна")), withMe(member("Робот", { is_bot: true })), withMe(member("Борис"))];
const chats = createStore<readonly Chat[]>(CHATS);
const saidToasts = () => toasts.get().map(({ text }) => text);

const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>("button", { name });
const press = (name: string | RegExp) => userEvent.click(button(name));
const type = (label: string, text: string) => userEvent.fill(screen.getByLabelText(label), text);
const choose = (mode: string) => userEvent.click(screen.getByRole("tab", { name: mode }));
const open = async () => {
  await press("Новый чат");
  return screen.findByRole("dialog");
};
const isClosed = () => waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
/**
 * Only the open panel is searched, and an empty result is a list of length 0, not an error.
 */
const results = () => within(screen.getByRole("tabpanel")).queryAllByRole("listitem");

beforeEach(() => {
  // The tests find everything by its Russian label, so the language has to stand before the first
  // render.
  setLanguage("ru");
  localStorage.setItem("access_token", "token");
  answers = {};
  posted = [];
  chats.set(CHATS);
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit = {}) => {
    const { pathname, searchParams } = new URL(url);
    // Keys of `answers` are written without the prefix: "/api/chats/" is looked up as "/chats/".
    const path = pathname.replace("/api", "");
    // Logged before the answer is awaited, so a test can see a post whose answer it still holds
    // back.
    if (method === "POST") posted.push([path, JSON.parse(String(body))]);
    // A path without an entry gets an empty list and 200, so requests a test doesn't care about go
    // through. An entry that returns a promise keeps the request open until the test resolves it.
    const answer = await answers[path]?.(searchParams.get("q"));
    return new Response(JSON.stringify(answer?.body ?? []), { status: answer?.status ?? 200 });
  });
  render(
    <NewChatButton
      userId="me"
      chats={chats}
      participantsOf={({ participants = [] }) => participants}
      onSelectChat={onSelectChat}
      onChatCreated={onChatCreated}
    />,
  );
});
afterEach(() => {
  // Unmounts first, while the stubbed `fetch` and the stored token are still in place.
  cleanup();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  toasts.set([]);
});

it("makes a group of the people one writes with, named after them, and opens it", async () => {
  answers["/chats/"] = () => ({ body: { id: "new", name: "Борис, Анна" } });
  await open();
  await choose("Группа");
  expect(results().map(({ textContent }) => textContent)).toEqual(["Анна", "Борис"]);
  await press("Борис");
  expect(button("Создать группу (1)").disabled).toBe(true);
  // Filling the field also leaves the focus in it, so the Enter below goes to the form. The blank
  // counts as no name, which is why the group ends up named after its members.
  await type("Название группы", " ");
  // The button is disabled with one member, but Enter gets past it: the form has to check the
  // count itself and say what is lacking.
  await userEvent.keyboard("{Enter}");
  expect(saidToasts()).toEqual(["Выберите хотя бы двух участников"]);

  await press("Анна");
  await press("Создать группу (2)");
  await isClosed();
  // Members and name follow the order of picking, Борис before Анна, though the list shows Анна
  // first.
  const body = { participants: ["Борис", "Анна"], is_group: true, name: "Борис, Анна" };
  expect(posted).toEqual([["/chats/", body]]);
  expect(onChatCreated).toHaveBeenCalledOnce();
  expect(onSelectChat.mock.calls).toEqual([["new", "Борис, Анна"]]);

  // Once a group was made, the dialog starts afresh: on its first tab and with nobody picked.
  await open();
  expect(screen.getByRole("dialog", { name: "Найти" })).toBeTruthy();
  await choose("Группа");
  expect(button("Создать группу (0)")).toBeTruthy();
});

it("holds the people still while they are picked", async () => {
  const names = () => results().map(({ textContent }) => textContent);
  await open();
  await choose("Группа");
  expect(names()).toEqual(["Анна", "Борис"]);
  const [anna, , boris] = CHATS;
  // The store changes outside any user event, so `act` makes React finish rendering before the
  // next check. Борис now has the latest chat, yet the rows must not move under the pointer;
  // leaving the tab and coming back puts him first.
  act(() => chats.set([{ ...boris!, last_message_at: "2026-01-01T12:00:00Z" }, anna!]));
  expect(names()).toEqual(["Анна", "Борис"]);
  await choose("Личный");
  await choose("Группа");
  expect(names()).toEqual(["Борис", "Анна"]);
});

it("makes one channel however often it is told to, and keeps what was typed when refused", async () => {
  let answer = (_: Answer) => {};
  // Each request puts its own resolver into `answer`, so calling `answer` settles the latest one.
  answers["/channels/"] = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  await open();
  await choose("Канал");
  // One letter is too short for a name, so the button stays disabled.
  await type("Название канала", "Д");
  expect(button("Создать канал").disabled).toBe(true);
  await type("@username (необязательно)", "dvor");
  await type("Название канала", " Двор ");
  // The second Enter comes while the first request is still open, and must not post again.
  await userEvent.keyboard("{Enter}{Enter}");
  answer({ status: 400, body: { error: "Это имя канала уже занято" } });
  await expect.poll(saidToasts).toEqual(["Это имя канала уже занято"]);
  expect(posted).toEqual([["/channels/", { name: "Двор", username: "dvor", sign_posts: false }]]);

  // An emptied handle leaves `username` out of the body altogether instead of sending an empty
  // string. The name is not typed again: it survived the refusal.
  await type("@username (необязательно)", "");
  await userEvent.click(screen.getByLabelText("Показывать авторов постов"));
  await press("Создать канал");
  answer({ body: { channel: { id: "c", name: "Двор" } } });
  await isClosed();
  expect(posted[1]).toEqual(["/channels/", { name: "Двор", sign_posts: true }]);
  expect(onSelectChat.mock.calls).toEqual([["c", "Двор", "channel"]]);
});

it("leaves the user alone who closed the dialog before the channel was there", async () => {
  let answer = (_: Answer) => {};
  answers["/channels/from-telegram/"] = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  await open();
  await choose("Канал");
  await type("Ссылка на публичный канал или @имя", " @news ");
  await press("Добавить по ссылке");
  // Closes the dialog while the request is still open.
  await userEvent.keyboard("{Escape}");
  await isClosed();
  answer({ body: { channel: { id: "n", name: "news", tg_state: "pending" } } });
  await expect.poll(saidToasts).toEqual(["Подключаем — посты появятся в течение минуты"]);
  expect(posted).toEqual([["/channels/from-telegram/", { url: "@news" }]]);
  // The page still learns that there is a new chat and the toast still appears, but nothing is
  // selected in place of what the user went on to.
  expect(onChatCreated).toHaveBeenCalledOnce();
  expect(onSelectChat).not.toHaveBeenCalled();
});

it("shows what the last text found, people first, and opens the chat that is there already", async () => {
  let answerLate = (_: Answer) => {};
  // "м" is answered only when the test says so, any other text at once, so the answers arrive in
  // reverse order.
  answers["/people/search/"] = (query) =>
    query === "м"
      ? new Promise((resolve) => {
          answerLate = resolve;
        })
      : { body: [member("мира")] };
  // The query goes into the channel's name, which shows what was asked: channels get the text with
  // its "@", people are asked for without it.
  answers["/channels/discover/"] = (query) => ({
    body: { channels: [{ id: "c", name: `Канал ${query}`, username: "mir", subscribers_count: 21 }] },
  });
  answers["/chats/"] = () => ({ status: 400, body: { detail: "Chat exists", chat_id: "old" } });
  await open();
  const field = "Ник человека или название канала";
  await type(field, "м");
  await type(field, "@ми");
  const shown = ["Ммира", "Канал @миканал · 21 подписчик · @mir"];
  await expect.poll(() => results().map(({ textContent }) => textContent)).toEqual(shown);
  answerLate({ body: [member("маша")] });

  await press(/мира/);
  await isClosed();
  // The refusal carries the id of the existing chat, which is selected by that id alone, without a
  // title or kind.
  expect(onSelectChat.mock.calls).toEqual([["old"]]);
  expect(onChatCreated).not.toHaveBeenCalled();
  await open();
  expect(results().map(({ textContent }) => textContent)).toEqual(shown);
});
