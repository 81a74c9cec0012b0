/*
 * Runs the sheets of a group chat in a browser and compares what the user sees with what is sent
 * to the server. The stubbed `fetch` records each request and leaves it pending, so a test decides
 * when, in which order and with which status it is answered; only routes listed in `usual` get
 * their reply at once. `open` renders a part with a small window state made by hand, `nextOf`
 * waits for a request, and `said` reads the toasts. Chats, profile, toasts and drafts live in
 * shared stores, so tests must set or clear what they rely on.
 */
import {
  EMPTY_COMPOSER,
  type Overlay,
  type OverlayProps,
  type WindowState,
} from "@/components/conversation/state";
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor, within } from "@testing-library/react";
import type { ReactElement } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toasts } from "@/platform/toast";
import type { Chat, TextEntity } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { chatList } from "@/stores/chats";
import { conversationOf } from "@/stores/conversation";
import { readDraft, saveDraft } from "@/stores/drafts";
import { ownProfile } from "@/stores/profile";
import AddPeople from "./AddPeople";
import GroupSettingsModal from "./group/GroupSettingsModal";
import ScheduledMessagesSheet from "./schedule/ScheduledMessagesSheet";
import ScheduleText from "./schedule/ScheduleText";
import Translation from "./Translation";

/**
 * The own profile set before each test has the id "anna" as well, so the user owns this group
 * unless a test overrides `creator`.
 */
const GROUP: Chat = {
  id: "dacha",
  kind: "group",
  is_group: true,
  name: "Дача",
  creator: "anna",
  pet_limit: 3,
};

interface Request {
  /**
   * Method, path after "/api" and decoded query, as in "GET /profiles/?search=бо".
   */
  route: string;
  // biome-ignore lint/suspicious/noExplicitAny: tests look into whatever was sent
  body: any;
  /**
   * The request stays pending until this is called. Only the first call counts, because a promise
   * settles once.
   */
  answer: (reply: unknown, status?: number) => void;
}

let requests: Request[];
/** Answers at once what a test doesn't care about. */
let usual: Record<string, unknown>;

beforeEach(() => {
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  requests = [];
  usual = {};
  forgetSharedReads();
  ownProfile.set({ id: "anna", username: "Анна" });
  chatList.set([GROUP]);
  vi.stubGlobal("fetch", (address: string, { method = "GET", body }: RequestInit = {}) => {
    const url = new URL(address, location.href);
    url.searchParams.delete("_"); // keeps browsers from answering out of their caches
    // The query is decoded so that tests can name it in plain letters:
    // "/api/profiles/?search=%D0%B1%D0%BE&_=5" becomes "GET /profiles/?search=бо".
    const route = `${method} ${url.pathname.replace(/^.*\/api/, "")}${decodeURIComponent(url.search)}`;
    return new Promise<Response>((resolve) => {
      const answer = (reply: unknown, status = 200) => resolve(Response.json(reply, { status }));
      requests.push({ route, body: typeof body === "string" ? JSON.parse(body) : null, answer });
      // Recorded first and answered second: requests that `usual` takes care of can still be found
      // and counted.
      if (route in usual) answer(usual[route]);
    });
  });
});
// Unmounting comes first, while `fetch` is still the stub, since a part may send something as it
// goes: the group settings save a name that way. Toasts would otherwise show up in the next test's
// `said`.
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  toasts.set([]);
});

const asked = (route: string) => requests.filter((request) => request.route === route);
/**
 * Waits for the first request of a route, compared as a whole string, so "search=б" isn't
 * satisfied by "search=бо". It doesn't wait for a later one: a test that needs the second polls
 * `asked` itself.
 */
const nextOf = async (route: string, at = 0) => {
  await vi.waitFor(() => expect(requests.map((request) => request.route)).toContain(route));
  return asked(route)[at]!;
};
const said = () => toasts.get().map(({ text }) => text);

/**
 * The state holds just the members listed here, and the cast hides that `view`, `marks` and
 * `overlays` are absent: a part that reads those needs them added. The composer is a new store
 * instead of the conversation's lasting one, so nothing written carries over from another test.
 */
function open<Kind extends Overlay["kind"]>(
  Part: (props: OverlayProps<Kind>) => ReactElement | null,
  overlay?: OverlayProps<Kind>["overlay"],
) {
  const field = { read: vi.fn(() => ({ text: "", entities: [] as TextEntity[] })), clear: vi.fn() };
  const state = {
    chatId: "dacha",
    conversation: conversationOf("dacha"),
    composer: createStore(EMPTY_COMPOSER),
    open: vi.fn(),
    field: { current: field },
  } as unknown as WindowState;
  const onClose = vi.fn();
  const shown = render(<Part state={state} overlay={overlay as never} onClose={onClose} />);
  return { ...shown, state, field, onClose };
}

it("finds people by the last letters only, and closes once somebody is added", async () => {
  const { onClose } = open(AddPeople);
  await userEvent.keyboard("бо");
  const names = () => screen.queryAllByRole("listitem").map(({ textContent }) => textContent);
  (await nextOf("GET /profiles/?search=бо")).answer([{ id: "b", username: "Борис" }]);
  await waitFor(() => expect(names()).toEqual(["Борис"]));
  // The answers arrive in reverse: the request for the first letter is answered after the one for
  // both. Its late result must not replace the list.
  (await nextOf("GET /profiles/?search=б")).answer([{ id: "x", username: "Бабушка" }]);
  await userEvent.click(screen.getByRole("button", { name: "Борис" }));
  await screen.findByRole("alertdialog", { name: "Сделать переписку группой?" });
  expect(requests.some(({ route }) => route.startsWith("POST"))).toBe(false);
  await userEvent.click(screen.getByRole("button", { name: "Добавить" }));
  const adding = await nextOf("POST /chats/dacha/add_participants/");
  // The names are read once more here, when the late answer has had the whole confirmation to do
  // its damage.
  expect([names(), adding.body]).toEqual([["Борис"], { participants: ["b"] }]);
  adding.answer({});
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(said()).toEqual(["Борис в чате"]);
});

it("puts a translation back that couldn't be saved", async () => {
  open(Translation);
  (await nextOf("GET /chats/dacha/translate/")).answer({
    my_language: "ru",
    peer_languages: ["ko", "en", "xx"],
  });
  // "xx" stands for a language without a known name: its code is shown as it came.
  expect(await screen.findByText(/Ваш язык: Русский · в группе: 한국어, English, xx/)).toBeVisible();
  const choice = screen.getByRole("checkbox", { name: "Переводить мои сообщения на языки участников" });
  await userEvent.click(choice);
  // Checked before the server has answered; the refusal below has to take it back.
  expect(choice).toBeChecked();
  (await nextOf("PATCH /chats/dacha/translate/")).answer({}, 400);
  await waitFor(() => expect(choice).not.toBeChecked());
  expect(said()).toEqual(["Не удалось сохранить"]);
});

it("saves both translations when the second is chosen before the first is answered", async () => {
  open(Translation);
  const route = "PATCH /chats/dacha/translate/";
  (await nextOf("GET /chats/dacha/translate/")).answer({});
  const [mine, theirs] = await screen.findAllByRole("checkbox");
  await userEvent.click(mine!);
  await userEvent.click(theirs!);
  // This reply still says false for the second choice, which was made after the first request went
  // out. Taking it over as it stands would uncheck the box that the user has just checked.
  (await nextOf(route)).answer({ translate_out: true, translate_in: false });
  await vi.waitFor(() => expect(asked(route)[1]?.body).toEqual({ translate_in: true }));
  expect(theirs).toBeChecked();
  // A refusal undoes only its own choice: the first one was accepted and stays.
  asked(route)[1]!.answer({}, 400);
  await waitFor(() => expect(theirs).not.toBeChecked());
  expect(mine).toBeChecked();
});

it("saves a group's name once, however its field is left", async () => {
  usual = { "GET /chats/dacha/participants/": [] };
  const route = "POST /chats/dacha/configure/";
  const { unmount } = open(GroupSettingsModal);
  const field = screen.getByRole("textbox", { name: "Название группы" });
  await userEvent.fill(field, "  Дача у озера ");
  // Enter and leaving the field are both occasions to save; together they may send one request,
  // with the spaces around the name removed.
  await userEvent.keyboard("{Enter}");
  await userEvent.keyboard("{Tab}");
  (await nextOf(route)).answer({ ...GROUP, name: "Дача у озера" });
  await waitFor(() => expect(chatList.get()[0]?.name).toBe("Дача у озера"));
  expect(asked(route).map(({ body }) => body)).toEqual([{ name: "Дача у озера" }]);

  await userEvent.fill(field, "Дом");
  unmount(); // Escape, the back action or another chat
  // The first save is skipped. `toMatchObject` also compares the length of arrays, so exactly one
  // more request must have gone out.
  await vi.waitFor(() => expect(asked(route).slice(1)).toMatchObject([{ body: { name: "Дом" } }]));
});

it("leaves a name alone that somebody else gave meanwhile", async () => {
  const { unmount } = open(GroupSettingsModal);
  const field = screen.getByRole<HTMLInputElement>("textbox", { name: "Название группы" });
  await userEvent.click(field);
  // The field has the focus but nothing was typed, so it takes over the new name. If it kept the
  // old one, closing would send that and undo the other person's change.
  act(() => chatList.set([{ ...GROUP, name: "Дом" }]));
  expect(field.value).toBe("Дом");
  unmount();
  expect(asked("POST /chats/dacha/configure/")).toEqual([]);
});

it("ends the line above a group's members where their own lines end", async () => {
  usual = { "GET /chats/dacha/participants/": [{ id: "anna", username: "Анна" }] };
  open(GroupSettingsModal);
  // Measures the text itself: an element's own box would include its padding, and the button and
  // the plain word differ in that. Fractions of a pixel are rounded off.
  const endOf = (word: Element) => {
    const range = document.createRange();
    range.selectNodeContents(word);
    return Math.round(range.getBoundingClientRect().right);
  };
  const role = await screen.findByText("владелец");
  expect(endOf(screen.getByRole("button", { name: "Добавить" }))).toBe(endOf(role));
});

it("shows members what they may not change", async () => {
  const notify_sound = { id: "1", name: "Гонг", url: "/media/gong.mp3" };
  chatList.set([{ ...GROUP, creator: "boris", my_rights: [], notify_sound }]);
  usual = {
    "GET /chats/dacha/participants/": [
      { id: "anna", username: "Анна" },
      { id: "boris", username: "Борис" },
    ],
  };
  const { state } = open(GroupSettingsModal);
  await userEvent.click(await screen.findByRole("button", { name: /Борис/ }));
  expect(state.open).toHaveBeenCalledWith({ kind: "profile", userId: "boris" });
  expect(screen.getByText("Звук группы: Гонг")).toBeVisible();
  const buttons = screen.getAllByRole("button").map((button) => button.getAttribute("aria-label"));
  // Exactly two buttons are left: the one that closes, and the other member's row, which has no
  // `aria-label`. There is none for adding people, and the user's own row isn't one.
  expect(buttons).toEqual(["Закрыть", null]);
  expect(screen.queryByRole("textbox")).toBeNull();
});

it("keeps what waits on screen while nobody knows whether it has gone out", async () => {
  const list = "GET /scheduled/?chat=dacha";
  const { state } = open(ScheduledMessagesSheet);
  const send_at = new Date(Date.now() + 3_600_000).toISOString();
  const message = { id: "1", content: "Купи семена", send_at, silent: true, error: "Чат закрыт" };
  (await nextOf(list)).answer({ scheduled: [message] });
  expect(await screen.findByText("Не отправилось: Чат закрыт")).toBeVisible();
  await userEvent.click(screen.getByRole("button", { name: "Перенести" }));
  expect(state.open).toHaveBeenCalledWith({ kind: "reschedule", message });

  await userEvent.click(screen.getByRole("button", { name: "Отправить сейчас" }));
  (await nextOf("POST /scheduled/1/send/")).answer({ error: "Сервер занят" }, 400);
  // After the refused attempt the sheet asks for the list again, and that fails too. The message
  // must stay, and the only toast is the reason given for the first failure.
  await vi.waitFor(() => expect(asked(list)).toHaveLength(2));
  asked(list)[1]!.answer({}, 400);
  await waitFor(() => expect(said()).toEqual(["Сервер занят"]));
  expect(screen.getByText("Купи семена")).toBeVisible();

  await userEvent.click(screen.getByRole("button", { name: "Удалить" }));
  const question = await screen.findByRole("alertdialog", { name: /Не отправлять это сообщение/ });
  // The message has a button of the same name, so the search is limited to the question.
  await userEvent.click(within(question).getByRole("button", { name: "Удалить" }));
  (await nextOf("DELETE /scheduled/1/")).answer({});
  expect(await screen.findByText("Отложенных сообщений нет")).toBeVisible();
});

// Each row gives the title, the text in the field when the answer arrives, and how often the field
// is then cleared. The text sent is "Купи семена" in both.
it.each([
  ["takes what is put off out of the field", "Купи семена", 1],
  ["leaves what was written meanwhile", "Купи семена и лейку", 0],
])("%s", async (_, textThen, cleared) => {
  const { field, onClose } = open(ScheduleText, { kind: "schedule" });
  field.read.mockReturnValue({ text: "Купи семена", entities: [] });
  await userEvent.click(screen.getByRole("button", { name: /^Отправить / }));
  const adding = await nextOf("POST /scheduled/");
  // The field changes between request and answer. Clearing it regardless would lose the words
  // added in the second case.
  field.read.mockReturnValue({ text: textThen, entities: [] });
  adding.answer({ id: "1", send_at: adding.body.send_at, content: "Купи семена", silent: false }, 201);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(field.clear).toHaveBeenCalledTimes(cleared);
});

it("leaves no draft of what is put off when its chat is closed before the answer", async () => {
  const { state, field, onClose } = open(ScheduleText, { kind: "schedule" });
  const composerText = "Купи семена";
  field.read.mockReturnValue({ text: composerText, entities: [] });
  state.composer.set({ ...EMPTY_COMPOSER, composerText });
  saveDraft("dacha", composerText);
  await userEvent.click(screen.getByRole("button", { name: /^Отправить / }));
  const adding = await nextOf("POST /scheduled/");
  // As when the window is gone: no field is left to be cleared, while the composer store and the
  // draft still hold the text. The draft has to be emptied without the field's help.
  state.field.current = null;
  adding.answer({ id: "1", send_at: adding.body.send_at, content: composerText, silent: false }, 201);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(readDraft("dacha")).toBe("");
});
