/*
 * Runs the message actions against a real window state with a stubbed fetch. openWith makes a chat
 * holding the message "m", each test sets what the server answers, and the checks look at the
 * requests made, the toasts shown and the row as it ends up. Toasts, the saved chat and the
 * pending deletion live in shared stores, so they outlast a single test unless they are reset.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createWindowState } from "@/components/conversation/state";
import { lendNavigator } from "@/platform/links";
import { toasts } from "@/platform/toast";
import type { Message } from "@/server/api/records";
import { openChat, savedChat } from "@/stores/chats";
import { pendingDelete, undoDelete } from "@/stores/conversation";
import { sendingOnce } from "@/stores/forwarding";
import { pressBotButton } from "./bots";
import { addToSaved, forwardToPicked } from "./forwarding";
import { perform } from "./performing";
import { transcribe, translateVoice } from "./translating";

let chats = 0;
/** A chat with one message, and what the server answers: a status for a refusal. */
function openWith(fields: Partial<Message>) {
  // A new id for each call keeps a test away from the rows of an earlier one.
  chats += 1;
  openChat.set({ id: `chat-${chats}`, kind: "direct" });
  const state = createWindowState(`chat-${chats}`);
  const message = { id: "m", sender_id: "b", created_at: "2026-01-01T12:00:00Z", ...fields };
  state.conversation.take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false });
  // A function, because a change replaces the row object: a row read once would go on showing the
  // old fields.
  return { state, row: () => state.conversation.list.get()!.byKey.get("m")! };
}

/**
 * Read anew at each request, so a test can replace it between two steps.
 */
let answer: () => Promise<Response> | Response;
let asked: string[];
beforeEach(() => {
  asked = [];
  answer = () => Response.json({});
  toasts.set([]);
  vi.stubGlobal("location", new URL("https://client.test/chat"));
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string) => {
    // Only requests about the message "m" are recorded and get the test's answer; any other gets
    // an empty object.
    const [, path] = /messages(\/m\/.*)$/.exec(url) ?? [];
    if (!path) return Response.json({});
    asked.push(path);
    return answer();
  });
});
afterEach(() => vi.unstubAllGlobals());

const said = () => toasts.get().map(({ text }) => text);
const done = { transcript_status: "done", voice_transcript: "Привет" } as const;

it("doesn't wait again for words that a live event brought before the answer", async () => {
  const { state, row } = openWith({ voice_url: "/v", voice_duration: 5 });
  // Runs while the request is under way. The row must already be pending; then the finished words
  // arrive by another path, and the late "pending" in the answer must not undo them.
  answer = () => {
    expect(row().transcript_status).toBe("pending");
    state.conversation.change("m", (held) => ({ ...held, ...done }));
    return Response.json({ id: "m", transcript_status: "pending" });
  };
  await transcribe(state, "m");
  expect(row()).toMatchObject(done);
});

it("reads no long recording, but translates what has been read of one", async () => {
  const { state, row } = openWith({ voice_url: "/v", voice_duration: 75 });
  await transcribe(state, "m");
  await translateVoice(state, "m");
  // At 75 seconds neither call sends a request. The set folds equal toasts into one, so the check
  // doesn't depend on how many were shown.
  expect([asked, new Set(said())]).toEqual([[], new Set(["Сообщение слишком длинное для расшифровки"])]);
  state.conversation.change("m", (held) => ({ ...held, ...done }));
  answer = () => Response.json({ ...done, transcript_translations: { ru: "Здравствуй" } });
  await translateVoice(state, "m");
  expect(row().transcript_translations).toEqual({ ru: "Здравствуй" });
  // the second time nothing is requested: only the text shown changes
  await translateVoice(state, "m");
  // One request for two translations: the second call only marks the original words as the ones to
  // show.
  expect([asked, [...state.marks.get().untranslatedShown]]).toEqual([["/m/translate/"], ["t:m"]]);
});

it("passes an album on and deletes it as a whole, counts it as one, and passes on alone the picture that is looked at", async () => {
  const { state } = openWith({ album_id: "a", file_url: "/1" });
  const messages = ["n", "o"].map((id) => ({
    id,
    album_id: "a",
    file_url: `/${id}`,
    created_at: "2026-01-01T12:00:01Z",
  }));
  state.conversation.take({ from: "sync", messages, deleted: [] });
  savedChat.set({ id: "saved", kind: "saved" });
  const sent: unknown[] = [];
  // A single forward carries its message id in the address, a forward of several in the body; both
  // end up in the same list.
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    const [, one] = /messages\/(\w)\/forward/.exec(url) ?? [];
    if (url.includes("/forward")) sent.push(one ?? JSON.parse(String(body)).message_ids);
    return Response.json({ messages: [] });
  });
  await addToSaved(state, ["m"]);
  // Only "m" was given, yet all three ids are sent, and the toast has no number because the album
  // counts as one.
  expect([sent, said()]).toEqual([[["m", "n", "o"]], ["Добавлено в избранное"]]);
  const targets = [{ id: "b", title: "Борис", kind: "direct" as const }];
  await forwardToPicked(state, { keys: ["n"], isAlone: true }, targets, "", sendingOnce());
  // With isAlone the album isn't filled up, so "n" goes out by the single forward.
  expect(sent.at(-1)).toBe("n");

  perform(state, "m", "deleteForAll");
  expect(pendingDelete.get()?.keys).toEqual(["m", "n", "o"]);
  // Takes the deletion back, so that none is left pending after the test.
  undoDelete();
});

it("presses one button of a bot at a time, and opens only what belongs to the client", async () => {
  const { state, row } = openWith({ content: "Голосуем?" });
  const opened: string[] = [];
  const takeBack = lendNavigator((path) => opened.push(path));
  // Presses a second button while the first still waits for its answer. The address in that answer
  // starts with a slash but is no link of the client.
  answer = () => {
    void pressBotButton(state, "m", { text: "Нет", data: "no" });
    return Response.json({ message: { id: "m", content: "Да: 1" }, toast: "Принято", open: "//evil.test/a" });
  };
  await pressBotButton(state, "m", { text: "Да", data: "yes" });
  // One request means the second press was dropped, and the empty list means nothing was opened.
  expect([asked.length, row().content, said(), opened]).toEqual([1, "Да: 1", ["Принято"], []]);

  answer = () => Response.json({ open: "/profile/ideas" });
  await pressBotButton(state, "m", { text: "Да", data: "yes" });
  answer = () => Response.json({}, { status: 400 });
  await pressBotButton(state, "m", { text: "Да", data: "yes" });
  expect([opened, said()]).toEqual([["/profile/ideas"], ["Принято", "Кнопка не сработала"]]);
  // The mark is cleared after a refusal as well, otherwise no button could be pressed again.
  expect(state.marks.get().pressingButton).toBeNull();
  takeBack();
});
