/*
 * Runs the whole composer in a real browser, through its field and buttons and through the window
 * state, which the tests also set directly. The network is replaced before each test: JSON bodies
 * of POST requests are gathered in posted, and answer decides the response for a path. A test
 * calls show first, since that renders the composer and fills the shared state. Drafts lie in
 * localStorage, which is cleared each time, while conversations and composers outlive the window;
 * several tests close and reopen one chat to check what is kept.
 */
import { createWindowState, EMPTY_COMPOSER, type WindowState } from "@/components/conversation/state";
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { replaceEditedPhoto } from "@/components/media/tray";
import { raise } from "@/platform/events";
import { refuseStrayFiles } from "@/platform/files";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { Chat, Track } from "@/server/api/records";
import { rowsIn } from "@/stores/conversation";
import { readDraft, saveDraft } from "@/stores/drafts";
import { patchOwnProfile } from "@/stores/profile";
import { Composer, sendActionMessage } from ".";
import { trayOf } from "./AttachmentTray";
import { stickerPicker } from "./panel/picker";
import { sendComposed, sendTrackFromLibrary } from "./sending";

const heart = { id: "h", file_url: "/media/heart.svg", emoji: "❤️" };
let state: WindowState;
let posted: Array<Record<string, unknown>>;
let answer: (path: string) => Response | undefined;

function openWindow(chatId: string): WindowState {
  // No feed is rendered here, so the two methods that may be called on it do nothing.
  return { ...createWindowState(chatId), feed: { current: { scrollToBottom() {}, jumpToMessage() {} } } };
}

const person = (username: string) => ({ id: username, username });
let rooms = 0;
/** Each in a chat of its own: conversations outlive their windows. */
function show(chat: Partial<Chat> = {}): HTMLTextAreaElement {
  // A given id reopens that chat. Otherwise the counter gives room-1, room-2 and so on, and
  // nothing that one test left in a store reaches the next.
  const id = chat.id ?? `room-${(rooms += 1)}`;
  state = openWindow(id);
  const participants = ["me", "anna", "hanna"].map(person);
  // Described before rendering, so that kind and participants are there from the first render. The
  // spread comes last and lets a test override them, for example with a secret chat.
  state.conversation.describe({ id, kind: "group", participants, ...chat });
  render(
    <section className="relative h-full">
      <Composer state={state} isActive />
    </section>,
  );
  return screen.getByRole("textbox");
}
const bold = (text: string) => `**${text}**`;

beforeEach(async () => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  posted = [];
  answer = () => undefined;
  // Held before the stub takes its place, so that the stub can pass requests on without calling
  // itself.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (url: string, options?: RequestInit) => {
    const path = url.replace(/.*\/api/, "");
    // An address without /api is left unchanged by the replacement, which is how it is told apart.
    // Media get an empty picture; the rest, such as the blob addresses of attachments, goes to the
    // real fetch.
    if (path === url) return /\/media\//.test(url) ? new Response("<svg/>") : fetch(url, options);
    // Uploads whose body isn't a string are not recorded, so the counts in the tests leave them
    // out.
    if (options?.method === "POST" && typeof options.body === "string")
      posted.push({ path, ...JSON.parse(options.body) });
    // Unless the test answers, lists of packs and stickers are empty and everything else succeeds
    // with an empty object.
    return answer(path) ?? Response.json(/packs|stickers/.test(path) ? [] : {});
  });
  // The same id as the first participant and as the sender_id of the messages that the tests edit.
  patchOwnProfile({ id: "me", username: "me" });
  await page.viewport(1000, 700);
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  // The picker is kept in a module-wide object, so one set by a test would otherwise stay for the
  // next.
  stickerPicker.Part = null;
});

it("sends what was written with its marks, and leaves Enter to whoever composes with it", async () => {
  const field = show();
  await userEvent.click(field);
  await userEvent.keyboard("now {Shift>}{Enter}{/Shift}or never");
  // The text is 13 characters long, so 14 is cut to its end. The selection starts at the line
  // break, at 4, yet the mark has to begin after it, at 5.
  field.setSelectionRange(4, 14);
  await userEvent.keyboard("{Control>}b{/Control}");
  expect(field.value).toBe(`now \n${bold("or never")}`);
  expect(field.value.slice(field.selectionStart, field.selectionEnd)).toBe("or never");
  // Input methods use Enter to accept a word. Browsers tell of it by isComposing or by the key
  // code 229, and either must keep the message from going out.
  fireEvent.keyDown(field, { key: "Enter", isComposing: true });
  fireEvent.keyDown(field, { key: "Enter", keyCode: 229 });
  expect(posted).toEqual([]);
  await userEvent.keyboard("{Enter}");
  expect(field.value).toBe("");
  expect(document.activeElement).toBe(field);
  await waitFor(() => expect(posted).toHaveLength(1));
  // Counted in the text without its asterisks: the line break is at 4, so the bold part starts at
  // 5 and is 8 long.
  const entities = [{ type: "bold", offset: 5, length: 8 }];
  expect(posted[0]).toMatchObject({ content: "now \nor never", entities });
});

it("gives the keys to the list of people while it is open", async () => {
  const field = show();
  await userEvent.click(field);
  await userEvent.keyboard("hi @an");
  const people = () => screen.queryAllByRole("option").map(({ textContent }) => textContent);
  // The letters may stand anywhere in the name: hanna matches too, after the name that begins with
  // them.
  expect(people()).toEqual(["@anna", "@hanna"]);
  await userEvent.keyboard("{Escape}");
  expect([people(), document.activeElement]).toEqual([[], field]);
  // Moving the caret away and back must not reopen a list that was closed with Escape.
  await userEvent.keyboard("{ArrowLeft}{ArrowRight}");
  expect(people()).toEqual([]);
  // Another letter opens the list again with anna chosen; the arrow goes on to hanna, and Enter
  // takes the name instead of sending.
  await userEvent.keyboard("n{ArrowDown}{Enter}");
  expect(field.value).toBe("hi @hanna ");
  expect(posted).toEqual([]);
});

it("sends only the edit when one presses twice, and not the draft that comes back into the field", async () => {
  const field = show();
  const message = { id: "m", sender_id: "me", created_at: "2026-01-01T10:00:00Z", content: "old" };
  const { conversation, composer } = state;
  // The message must be in the list before it can be edited, as its words are taken from there.
  act(() => conversation.take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false }));
  await userEvent.type(field, "half a thought");
  act(() => composer.set((held) => ({ ...held, editing: "m" })));
  await userEvent.fill(field, "new");
  fireEvent.keyDown(field, { key: "Enter" });
  // By now the edit is sent and the draft is back in the field, so this press finds a text that it
  // could send. Desk drops it because the text is still the one that has just returned.
  fireEvent.keyDown(field, { key: "Enter" });
  expect(field.value).toBe("half a thought");
  // Repeated by waitFor until the settling time is over. Until then the plain Enter is dropped and
  // the last check fails; the held key must not send at any time, so its check stands between the
  // two.
  const pressAgain = () => {
    fireEvent.keyDown(field, { key: "Enter", repeat: true });
    expect(field.value).toBe("half a thought");
    fireEvent.keyDown(field, { key: "Enter" });
    expect(field.value).toBe("");
  };
  await waitFor(pressAgain);
  expect(posted.map(({ content }) => content)).toEqual(["new", "half a thought"]);
});

it("keeps what was being written while a message is changed, also when that fails", async () => {
  const field = show();
  const { conversation, composer, chatId } = state;
  // These marks show in the field as asterisks, so the edit starts from the bold form of the old
  // text.
  const entities = [{ type: "bold", offset: 0, length: 3 }];
  const message = { id: "m", sender_id: "me", created_at: "2026-01-01T10:00:00Z", content: "old", entities };
  act(() => conversation.take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false }));
  const edit = (editing: string | null) => act(() => composer.set((held) => ({ ...held, editing })));

  await userEvent.type(field, "half a thought");
  edit("m");
  // While the field shows the message, the stored draft still has the unsent text.
  expect([field.value, readDraft(chatId)]).toEqual([bold("old"), "half a thought"]);
  edit(null);
  expect(field.value).toBe("half a thought");

  edit("m");
  // From here the server refuses edits, until answer is set again below.
  answer = (path) => (path.endsWith("/edit/") ? Response.json({ error: "Нет" }, { status: 400 }) : undefined);
  await userEvent.fill(field, "new");
  await userEvent.keyboard("{Enter}");
  await waitFor(() => expect(posted).toMatchObject([{ path: "/messages/m/edit/", content: "new" }]));
  // The refused edit opens again with the new words, and the draft beneath it is untouched.
  await waitFor(() => expect(composer.get().editing).toBe("m"));
  expect([field.value, readDraft(chatId)]).toEqual(["new", "half a thought"]);

  answer = (path) => (path.endsWith("/edit/") ? Response.json({ id: "m" }) : undefined);
  await userEvent.keyboard("{Enter}");
  await waitFor(() =>
    expect(conversation.list.get()?.byKey.get("m")).toMatchObject({ content: "new", is_edited: true }),
  );
  expect(field.value).toBe("half a thought");

  // somebody deletes it while it is being changed
  edit("m");
  await userEvent.type(field, " and more");
  // The edit has nothing left to change, so its words are added to the draft on a line of their
  // own rather than lost.
  act(() => conversation.remove(["m"]));
  expect([composer.get().editing, field.value]).toEqual([null, "half a thought\nnew and more"]);
});

/** A chat with two own messages, of which one begins to change the first. */
async function changeOne() {
  const field = show();
  const { composer, conversation } = state;
  const messages = ["one", "two"].map((id) => ({ id, content: id, created_at: "2026-01-01T10:00:00Z" }));
  act(() => conversation.take({ from: "newest", messages, hasOlder: false, hasNewer: false }));
  const edit = (editing: string | null) => act(() => composer.set((held) => ({ ...held, editing })));
  await userEvent.type(field, "half a thought");
  edit("one");
  await userEvent.fill(field, "ONE");
  return { field, edit };
}

it("keeps the new words of a message while one turns to another", async () => {
  const { field, edit } = await changeOne();
  edit("two");
  expect(field.value).toBe("two");
  edit("one");
  expect(field.value).toBe("ONE");
  // Turning to a reply ends the edit but keeps its words, unlike the plain cancelling below, after
  // which the message starts from its old text.
  act(() => state.composer.set((held) => ({ ...held, editing: null, replyTo: { key: "two" } })));
  expect(field.value).toBe("half a thought");
  edit("one");
  expect(field.value).toBe("ONE");
  edit(null);
  edit("one");
  expect(field.value).toBe("one");
});

it("says refused words where another edit or another window has the field", async () => {
  const { field, edit } = await changeOne();
  // Filled anew by each edit request, so that the test chooses the moment of refusal. Calling it
  // refuses the latest request.
  let refuse = () => {};
  const refusal = () =>
    new Promise<Response>((resolve) => {
      refuse = () => resolve(Response.json({ error: "Нет" }, { status: 400 }));
    });
  answer = (path) => (path.endsWith("/edit/") ? (refusal() as never) : undefined);
  const submit = async () => {
    const before = posted.length;
    act(() => sendComposed(state));
    // Waits until the request is out; before that, refuse would still belong to an earlier one or
    // do nothing.
    await waitFor(() => expect(posted).toHaveLength(before + 1));
  };
  const said = () => toasts.get().find(({ description }) => description)?.description;
  await submit();
  edit("two");
  await userEvent.fill(field, "TWO");
  refuse();
  // The field holds the words of the other edit, so the refused ones are told in a toast instead
  // of overwriting them.
  await waitFor(() => expect(said()).toBe("ONE"));
  expect([field.value, state.composer.get().editing]).toEqual(["TWO", "two"]);

  await submit();
  cleanup();
  const next = show({ id: state.chatId });
  refuse();
  // The second refusal arrives after its window was closed and the chat reopened. Its words join
  // the first ones in the same toast, and the field keeps the draft.
  await waitFor(() => expect(said()).toBe("ONE\nTWO"));
  expect([next.value, state.composer.get().editing]).toEqual(["half a thought", null]);
});

it("sends a track without the words of the message that is being changed", async () => {
  const { field } = await changeOne();
  act(() => sendTrackFromLibrary(state, { id: "t", title: "Song", file_url: "/media/t.mp3" } as Track));
  await waitFor(() => expect(posted).toHaveLength(1));
  // The words in the field belong to the edit, so the track goes without content and they stay.
  expect([posted[0]!.content, field.value]).toEqual([null, "ONE"]);
});

it("finds what was being written as it was left, after another chat and another page", async () => {
  const field = show();
  const { chatId, conversation, composer } = state;
  const message = { id: "m", sender_id: "me", created_at: "2026-01-01T10:00:00Z", content: "old" };
  const read = () =>
    act(() => conversation.take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false }));
  const edit = (editing: string | null) => act(() => composer.set((held) => ({ ...held, editing })));
  // The helpers transfer and file are constants further down; they can be used here because test
  // bodies run after the module has been evaluated.
  const clipboardData = transfer([file("a.txt", "text/plain")]);
  read();
  const replyTo = { key: "m", quote: "ol" };
  const chosenSound = { id: "s", url: "/media/s.mp3", name: "Гонг" };
  const sendAs = { silent: true };
  act(() => composer.set((held) => ({ ...held, replyTo, chosenSound, sendAs })));
  await userEvent.type(field, "caption");
  const customEmojiRanges = [{ offset: 0, length: 1, emoji_id: "h", url: heart.file_url }];
  act(() => composer.set((held) => ({ ...held, customEmojiRanges })));
  fireEvent(field, new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  cleanup();
  expect(show({ id: chatId }).value).toBe("caption");
  // Attachments come back a little later than the text, hence the wait.
  await waitFor(() => expect(tray()).toEqual(["a.txt file"]));
  expect(screen.queryByRole("button", { name: "Отменить ответ" })).not.toBeNull();

  edit("m");
  await userEvent.fill(screen.getByRole("textbox"), "new");
  cleanup();
  // An unfinished edit outlives its window as well, and comes before the draft.
  expect(show({ id: chatId }).value).toBe("new");
  cleanup();
  // as after a reload: only what is stored on the device is left
  composer.set(EMPTY_COMPOSER);
  // With its message gone from the list, the stored edit can't be shown, so the field falls back
  // to the draft. Reading the message again below brings the edit back.
  conversation.remove(["m"]);
  expect(show({ id: chatId }).value).toBe("caption");
  read();
  expect([screen.getByRole<HTMLTextAreaElement>("textbox").value, composer.get().editing]).toEqual([
    "new",
    "m",
  ]);
  edit(null);
  expect(screen.getByRole<HTMLTextAreaElement>("textbox").value).toBe("caption");
  const whole = { replyTo, customEmojiRanges, chosenSound, sendAs };
  expect(composer.get()).toMatchObject(whole);
  cleanup();
  // the answered message is too far back to be loaded
  composer.set(EMPTY_COMPOSER);
  conversation.remove(["m"]);
  expect(show({ id: chatId }).value).toBe("caption");
  // A reply is restored even though its message isn't in the list, and the sending below still
  // names it with its quote.
  expect(composer.get()).toMatchObject(whole);
  act(() => sendComposed(state));
  await waitFor(() => expect(posted.at(-1)).toMatchObject({ reply_to_id: "m", reply_quote: "ol" }));
});

it("takes back step by step what was put into the field", async () => {
  const field = show();
  await userEvent.click(field);
  await userEvent.keyboard("hi @ann{Enter}");
  expect(field.value).toBe("hi @anna ");
  await userEvent.keyboard("yes");
  // The chosen name with its space takes 9 characters, so the typed word lies from 9 to 12.
  field.setSelectionRange(9, 12);
  await userEvent.keyboard("{Control>}b{/Control}");
  expect(field.value).toBe(`hi @anna ${bold("yes")}`);
  const undo = () => userEvent.keyboard("{Control>}z{/Control}");
  await undo();
  // Undo is the browser's own change of the field, so the store has to follow it: both must have
  // the same text.
  expect([field.value, state.composer.get().composerText]).toEqual(Array(2).fill("hi @anna yes"));
  // One step takes back the typed word, the next the inserted name, which leaves the letters typed
  // before the choice.
  await undo();
  await undo();
  expect(field.value).toBe("hi @ann");
});

it("leaves a draft alone that another tab has changed or sent", async () => {
  const field = show();
  const { chatId } = state;
  await userEvent.type(field, "one");
  cleanup();
  expect(readDraft(chatId)).toBe("one");
  show({ id: chatId });
  // Written straight to the storage, as another tab would do it. Closing the window must not put
  // its older text over this.
  saveDraft(chatId, "one and two");
  cleanup();
  expect(readDraft(chatId)).toBe("one and two");
});

it("sends a refused text again as it was sent: without a sound", async () => {
  const field = show();
  await userEvent.type(field, "hush");
  answer = (path) => (path === "/messages/" ? Response.json({ error: "Нет" }, { status: 400 }) : undefined);
  act(() => sendComposed(state, { silent: true }));
  expect(field.value).toBe("");
  // The field is emptied on sending and filled again when the refusal arrives.
  await waitFor(() => expect(field.value).toBe("hush"));
  expect(screen.getByText("Без звука")).toBeVisible();
  // the message comes back while its chat is closed
  act(() => sendComposed(state));
  cleanup();
  const { chatId } = state;
  await waitFor(() => expect(readDraft(chatId)).toBe("hush"));
  expect(show({ id: chatId }).value).toBe("hush");
  expect(screen.getByText("Без звука")).toBeVisible();
  answer = () => undefined;
  act(() => sendComposed(state));
  await waitFor(() => expect(posted).toHaveLength(3));
  // Only the first call asked for silence. The second took it from the text that came back into
  // the field, the third from the stored draft after reopening.
  expect(posted.map(({ silent }) => silent)).toEqual([true, true, true]);
  expect(screen.queryByText("Без звука")).toBeNull();
});

it("still answers a message when the list shows another part of the history, but not a deleted one", async () => {
  const field = show();
  const { conversation, composer } = state;
  // The day comes from the length of the id: old is of the 3rd, latest of the 6th, so their order
  // in time is right.
  const message = (id: string) => ({ id, content: id, created_at: `2026-01-0${id.length}T10:00:00Z` });
  const read = (from: "jump" | "newest", id: string) =>
    act(() => conversation.take({ from, messages: [message(id)], hasOlder: false, hasNewer: false }));
  const answerTo = (key: string) =>
    act(() => {
      // Has the conversation keep the row, so that the reply still finds it once the list shows
      // another part.
      conversation.remember(key);
      composer.set((held) => ({ ...held, replyTo: { key } }));
    });
  const chip = () => screen.queryByRole("button", { name: "Отменить ответ" });

  read("jump", "old");
  answerTo("old");
  read("newest", "latest");
  expect(chip()).not.toBeNull();
  await userEvent.type(field, "yes{Enter}");
  await waitFor(() => expect(posted).toMatchObject([{ content: "yes", reply_to_id: "old" }]));

  answerTo("latest");
  // A sync that names the message as deleted, unlike a list that merely doesn't contain it, has to
  // end the reply.
  act(() => conversation.take({ from: "sync", messages: [], deleted: ["latest"] }));
  await waitFor(() => expect(chip()).toBeNull());
  expect(composer.get().replyTo).toBeNull();
});

it("knows sounds that are still to come from none", async () => {
  const shown: unknown[] = [];
  // A picker that draws nothing and notes the sounds it is given at each render.
  stickerPicker.Part = ({ sounds }) => {
    shown.push(sounds);
    return null;
  };
  answer = (path) => {
    // The kind of error that fetch throws when there is no connection, as against a response with
    // an error status.
    if (path.startsWith("/sounds/")) throw new TypeError("Failed to fetch");
    return undefined;
  };
  show();
  const toggle = () => userEvent.click(screen.getByRole("button", { name: "Стикеры" }));
  await toggle();
  await waitFor(() => expect(shown.at(-1)).toBe("failed"));
  // Closing and opening the panel has to ask again, as the failure must not stick.
  await toggle();
  answer = (path) => (path.startsWith("/sounds/") ? Response.json([{ id: "s" }]) : undefined);
  await toggle();
  await waitFor(() => expect(shown.at(-1)).toEqual([{ id: "s" }]));
  // An empty list would tell the picker that there are no sounds, so it must not appear even for
  // one render while they load.
  expect(shown).not.toContainEqual([]);
});

it("gives a question to a bot back when its answer couldn't be posted", async () => {
  answer = (path) => {
    // The request yields just an id; the results follow as an event that carries the same id.
    if (path === "/bots/inline/query/") return Response.json({ query_id: "q" });
    return path === "/bots/inline/q/choose/" ? Response.json({ error: "Нет" }, { status: 400 }) : undefined;
  };
  const field = show();
  await userEvent.fill(field, "@dice two of them"); // typed slowly, it would be asked more than once
  await waitFor(() => expect(posted).toHaveLength(1));
  act(() => void raise("velk:inline", { query_id: "q", results: [{ id: "r", title: "5 and 6" }] }));
  await userEvent.click(await screen.findByText("5 and 6"));
  await waitFor(() => expect(posted).toHaveLength(2));
  // The field was emptied when the result was chosen, so this text can only have come from giving
  // the question back.
  await waitFor(() => expect(field.value).toBe("@dice two of them"));
});

it("says an action at once in the words of each language", () => {
  show();
  const hug = { id: "hug", emoji: "🤗", name: "Обнять", verb: "обнимает", phrase_en: "{who} hugs {whom}" };
  act(() => sendActionMessage(state, hug));
  // Read without waiting: the row has to be there before the server has answered. It holds the
  // action itself, with the phrases of both languages.
  const rows = rowsIn(state.conversation.list.get());
  expect(rows.map(({ action }) => action)).toMatchObject([hug]);
});

it("never writes down what is typed in a secret chat, nor asks anybody about it", async () => {
  const field = show({ kind: "secret" });
  // In another chat this text would be a query to a bot and would be saved as a draft on closing.
  await userEvent.type(field, "@dice secret word");
  cleanup();
  expect(JSON.stringify(localStorage)).not.toContain("secret word");
  await new Promise((resolve) => setTimeout(resolve, 500)); // as long as a bot's query waits
  expect(posted).toEqual([]);
});

it("draws custom emoji exactly over the characters that stand for them", async () => {
  answer = (path) => {
    if (path.startsWith("/sticker-packs/")) return Response.json([{ id: "p", name: "p", kind: "emoji" }]);
    return path.startsWith("/stickers/") ? Response.json([heart]) : undefined;
  };
  const field = show();
  // 16 times 11 characters make 176, which is where the emoji starts. It counts as 2, since it is
  // a heart followed by a variation selector.
  await userEvent.type(field, `${"long words ".repeat(16)}❤️`);
  await userEvent.click(await screen.findByRole("button", { name: "❤️" }));
  await userEvent.keyboard(" and{Shift>}{Enter}{/Shift}");
  const mirror = document.querySelector<HTMLElement>(".compose-mirror")!;
  const box = ({ scrollHeight, clientWidth }: HTMLElement) => [scrollHeight, clientWidth];
  // Equal width and height mean that the lines break alike in both; otherwise the pictures would
  // drift away from their characters.
  expect(box(mirror)).toEqual(box(field));
  const place = (element: HTMLElement) => [
    element.getBoundingClientRect().x,
    element.getBoundingClientRect().y,
  ];
  expect(place(mirror)).toEqual(place(field));
  // The field's own letters are transparent, so that the text isn't seen twice, once in the field
  // and once in the mirror.
  expect(getComputedStyle(field).color).toBe("rgba(0, 0, 0, 0)");
  await userEvent.keyboard("{Enter}");
  await waitFor(() => expect(posted).toHaveLength(1));
  expect(posted[0]).toMatchObject({
    entities: [{ type: "custom_emoji", offset: 176, length: 2, emoji_id: "h" }],
  });
});

const file = (name: string, type: string) => new File(["x"], name, { type });
const transfer = (files: File[], text = "") => {
  const held = new DataTransfer();
  for (const one of files) held.items.add(one);
  if (text) held.setData("text/plain", text);
  return held;
};
const tray = () => state.composer.get().attachments.map(({ file: { name }, mode }) => `${name} ${mode}`);

it("takes dropped and pasted files into the tray, but a copied text as text", async () => {
  const field = show();
  // Gives false when a handler has prevented the default, which is what the checks on dragover,
  // drop and paste rely on.
  const drag = (type: string, dataTransfer: DataTransfer, target: Element = field) =>
    fireEvent(target, new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }));
  const zone = () => screen.queryByText("Отпусти — отправлю в чат");
  const stop = refuseStrayFiles();
  // Outside the composer a file is refused by the page-wide guard, so that the browser doesn't
  // open it.
  expect(drag("dragover", transfer([file("a.txt", "text/plain")]), document.body)).toBe(false);
  stop();
  drag("dragenter", transfer([], "words"));
  expect(zone()).toBeNull();
  const files = transfer([file("a.txt", "text/plain"), file("b.mp3", "audio/mpeg")]);
  // The order a browser uses: the inner element is entered before the outer is left. The depth
  // goes 1, 2, 1, so the zone stays.
  drag("dragenter", files, field.closest("section")!);
  drag("dragenter", files);
  drag("dragleave", files, field.closest("section")!);
  expect(zone()).not.toBeNull();
  expect(drag("drop", files)).toBe(false);
  expect(zone()).toBeNull();
  await waitFor(() => expect(tray()).toEqual(["a.txt file", "b.mp3 audio"]));

  const paste = (clipboardData: DataTransfer) =>
    fireEvent(field, new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  // A cell copied from a spreadsheet brings a picture besides its text. The default isn't
  // prevented, so the text is pasted.
  expect(paste(transfer([file("image.png", "image/png")], "a cell"))).toBe(true);
  // Here the text is merely the name of the file, so the file is taken.
  expect(paste(transfer([file("c.pdf", "application/pdf")], "c.pdf"))).toBe(false);
  await waitFor(() => expect(tray()).toHaveLength(3));

  const [first] = state.composer.get().attachments;
  await userEvent.click(screen.getByRole("button", { name: "Убрать a.txt" }));
  expect(tray()).toEqual(["b.mp3 audio", "c.pdf file"]);
  // Removing an attachment releases its object address, and reading that must fail.
  await expect(fetch(first!.url)).rejects.toThrow();

  // the old photo goes at once: sending right away mustn't send it
  void replaceEditedPhoto(trayOf(state), state.composer.get().attachments[0]!.id, file("d.png", "image/png"));
  // Checked without waiting, because the replacement has to be in the tray before any asynchronous
  // work is done.
  expect(tray()[0]).toMatch("d.png");
});

it("sends photos that were still becoming small, and leaves the field to the next text", async () => {
  const field = show();
  const { chatId, conversation } = state;
  await userEvent.type(field, "look");
  const clipboardData = transfer([file("a.png", "image/png")]);
  fireEvent(field, new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  expect(tray()).toEqual(["a.png photo"]);
  // Pressed while the photo is still being prepared: the text and the tray leave the composer at
  // once, and the message follows when the photo is ready.
  fireEvent.keyDown(field, { key: "Enter" });
  expect([field.value, tray()]).toEqual(["", []]);
  await userEvent.type(field, "next");
  cleanup();
  const copies = () => rowsIn(conversation.list.get());
  // The window is closed by now, so the sending must not depend on it. The next text stays behind
  // as the draft.
  await waitFor(() => expect(copies()).toMatchObject([{ content: "look", source: { mode: "photo" } }]));
  expect(readDraft(chatId)).toBe("next");
});

it("lets the panel and the phone's keyboard take each other's place", async () => {
  // Says yes to queries about a coarse pointer, so that the composer behaves as on a phone.
  vi.stubGlobal("matchMedia", (query: string) => ({
    matches: /coarse/.test(query),
    addEventListener() {},
    removeEventListener() {},
  }));
  // A fixed height gives the panel a size that can be checked.
  stickerPicker.Part = () => <p style={{ height: 300 }}>picker</p>;
  const field = show();
  const panel = () => screen.queryByText("picker")?.parentElement;
  const toggle = () => userEvent.click(screen.getByRole("button", { name: "Стикеры" }));
  const keyboard = (height: number) => act(() => raise("velk:keyboard", { height, duration: 100 }));

  await userEvent.click(field);
  keyboard(280);
  await toggle();
  // The keyboard is still up, so the panel is there without height; it grows when the keyboard
  // reports 0. Its inline height is removed once the motion is over.
  expect([document.activeElement === field, panel()?.offsetHeight]).toEqual([false, 0]);
  keyboard(0);
  await waitFor(() => expect(panel()?.offsetHeight).toBe(300));
  await waitFor(() => expect(panel()?.style.height).toBe(""));

  await userEvent.click(field);
  // Focusing the field doesn't close the panel yet. It keeps its place until the keyboard has
  // come, so that the field doesn't jump.
  expect(panel()?.offsetHeight).toBe(300);
  keyboard(280);
  await waitFor(() => expect(panel()).toBeUndefined());

  // without keyboard events, as in a browser
  keyboard(0);
  await toggle();
  expect(panel()?.offsetHeight).toBe(300);
  await userEvent.click(field);
  await waitFor(() => expect(panel()).toBeUndefined());
});

it("sends once for a touch, and opens the options for a long one", async () => {
  const field = show();
  await userEvent.type(field, "hi");
  const button = await screen.findByRole("button", { name: "Отправить" });
  const { x, y } = button.getBoundingClientRect();
  const touch = new Touch({ identifier: 1, target: button, clientX: x + 9, clientY: y + 9 });
  const press = (type: string) =>
    fireEvent(button, new TouchEvent(type, { changedTouches: [touch], bubbles: true, cancelable: true }));
  // The default of the touch is prevented, so that the browser doesn't add mouse events and a
  // click of its own.
  expect(press("touchstart")).toBe(false);
  await waitFor(() => expect(state.overlays.get()).toEqual([{ kind: "send-options", refocus: false }]));
  // The press has already opened the options, so letting go must not send as well.
  press("touchend");
  expect(field.value).toBe("hi");

  // a mouse held down does the same
  state.overlays.set([]);
  fireEvent.mouseDown(button, { button: 0 });
  await waitFor(() => expect(state.overlays.get()).toHaveLength(1));
  fireEvent.mouseUp(button);
  // After a mouse is released the browser still sends a click, and after a long press that one has
  // to be ignored too.
  fireEvent.click(button, { detail: 1 });
  expect(field.value).toBe("hi");

  press("touchstart");
  press("touchend");
  // A click that comes after a short touch must not send a second time.
  fireEvent.click(button);
  await waitFor(() => expect(posted.map(({ content }) => content)).toEqual(["hi"]));
  expect(field.value).toBe("");
});
