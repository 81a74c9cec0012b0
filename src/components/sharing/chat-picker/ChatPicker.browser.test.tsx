/*
 * Drives the chat picker through its buttons and fields, and checks what it lists, what it sends
 * and what outlives a failure. A stub stands in for `fetch`: it asks `answer` for the chats and
 * `receive` for the fate of a message, and gathers the bodies in `sent`. The stores outlive a
 * test, so they are filled anew before each one. A test that needs another reply swaps these
 * functions before the request goes out.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { loadDictionary, setLanguage } from "@/platform/i18n";
import type { Chat } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { chatList, isChatListKnown } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { ChatPickerSheet, type ChatPickerSheetProps, forwardTargets } from ".";

const group = (id: string, name: string): Chat => ({ id, name, is_group: true });
/**
 * Each chat is a case of its own: 1 is a group by its flag alone, 2 has no name and takes that of
 * the other member, 3 has a name but no other member, 4 and 5 are channels, 6 must not be offered
 * at all, and 7 gets its title from the app.
 */
const chats: Chat[] = [
  group("1", "Дача"),
  {
    id: "2",
    participants: [
      { id: "me", username: "я" },
      { id: "9", username: "Анна" },
    ],
  },
  { id: "3", kind: "direct", participants: [{ id: "me", username: "я" }], name: "Поддержка" },
  { id: "4", kind: "channel", is_group: true, name: "Новости" },
  { id: "5", kind: "channel", name: "Чужой" },
  { id: "6", kind: "secret", name: "Тайна" },
  { id: "7", kind: "saved" },
];
const titles = (targets: Array<{ title: string }>) => targets.map(({ title }) => title);

let answer: () => Response;
/** What becomes of a sent message. */
let receive: () => Response;
/** The bodies of sent messages. */
let sent: unknown[];

beforeEach(() => {
  setLanguage("ru");
  forgetSharedReads();
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  ownProfile.set({ id: "me", username: "я" });
  chatList.set(chats);
  isChatListKnown.set(true);
  sent = [];
  answer = () => Response.json(chats);
  receive = () => Response.json({ id: "m" });
  // Bodies are noted before the reply is made, so failed sends count too. Whatever is neither a
  // request for channels nor for chats gets the reply for a sent message.
  vi.stubGlobal("fetch", async (url: string, request?: RequestInit) => {
    if (request?.method === "POST") sent.push(JSON.parse(String(request.body)));
    // Channel 4 comes with a role and 5 without one: the sheet leaves 5 out, though
    // `forwardTargets` by itself lists both.
    if (url.includes("/channels/"))
      return Response.json({ channels: [{ id: "4", my_role: "admin" }, { id: "5" }] });
    return url.includes("/chats/") ? answer() : receive();
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/**
 * Buttons without text drop out. With two chats selected the send button shows their number and
 * would be counted as a row, so read the rows before that.
 */
const rows = () =>
  screen
    .getAllByRole("button")
    .map((row) => row.textContent)
    .filter(Boolean);
const onClose = vi.fn();
const open = (props: Partial<ChatPickerSheetProps>) =>
  render(<ChatPickerSheet open title="Переслать" onClose={onClose} {...props} />);
const choose = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

it("makes targets of chats", () => {
  // Saved messages lead although they come last in `chats`. The call after this one lets channels
  // in and leaves out chat 1.
  expect(titles(forwardTargets(chats, "me"))).toEqual(["Избранное", "Дача", "Анна", "Поддержка"]);
  expect(titles(forwardTargets(chats, "me", true, "1"))).toEqual([
    "Избранное",
    "Анна",
    "Поддержка",
    "Новости",
    "Чужой",
  ]);
});

it("sends nothing to whoever comes to stand under a double tap", async () => {
  open({ text: "Привет" });
  await screen.findByRole("button", { name: "Анна" });
  // The first opening was just to load the sheet's code. Now the row can be read in the same tick,
  // before its rest is over.
  cleanup();
  open({ text: "Привет" }); // its code is there: it opens at once
  const row = screen.getByRole("button", { name: "Анна" });
  expect(getComputedStyle(row).pointerEvents).toBe("none");
  await vi.waitFor(() => expect(getComputedStyle(row).pointerEvents).toBe("auto"));
});

it("sends to several chats with a comment, and stays when that failed", async () => {
  const onSend = vi.fn<(...sent: unknown[]) => Promise<boolean>>(async () => false);
  open({ onSend, includeChannels: true, includeWall: true });
  await screen.findByText("Новости");
  expect(rows()).toEqual(["Стена", "Избранное", "Дача", "Анна", "Поддержка", "Новости"]);
  // Six targets are still within the limit; a seventh would bring the search field.
  expect(screen.queryByRole("searchbox")).toBeNull();

  await choose("Анна");
  await choose("Дача");
  await choose("Новости");
  // A second press takes the chat out again, which leaves Анна and Новости in the order they were
  // picked.
  await choose("Дача");
  const comment = screen.getByLabelText("Комментарий");
  fireEvent.change(comment, { target: { value: " Гляньте " } });
  fireEvent.keyDown(comment, { key: "Enter" });
  const targets = [
    { id: "2", title: "Анна", kind: "direct" },
    { id: "4", title: "Новости", kind: "channel" },
  ];
  // The comment arrives without the spaces around it, and the targets carry nothing beyond id,
  // title and kind.
  expect(onSend.mock.calls).toEqual([[targets, "Гляньте"]]);
  expect(onClose).not.toHaveBeenCalled();
  onSend.mockResolvedValue(true);
  // The 2 in the label shows that the selection outlived the failed try. The button is disabled
  // until that try has ended, and a click before then would be lost.
  const again = screen.getByRole("button", { name: "Отправить в чаты: 2" });
  await vi.waitFor(() => expect(again).toBeEnabled());
  fireEvent.click(again);
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
});

it("keeps the comment while one chooses another chat", async () => {
  open({ onSend: vi.fn() });
  await choose("Анна");
  // Looked up anew each time: dropping the last selected chat removes the field, and the next
  // choice mounts another one.
  const comment = () => screen.getByLabelText("Комментарий");
  fireEvent.change(comment(), { target: { value: "Гляньте" } });
  await choose("Анна");
  await choose("Дача");
  expect(comment()).toHaveValue("Гляньте");
});

it("holds its rows still while chats rise, so that a tap sends where it was meant", async () => {
  open({ text: "привет", includeChannels: true });
  await screen.findByText("Новости");
  const before = rows();
  // The new chat comes first in the store and the others change their order, yet it has to be
  // added below the rows already shown. Chats 5 and 6 can be missing here because they had no row.
  act(() => chatList.set([group("8", "Новая"), chats[3]!, chats[2]!, chats[1]!, chats[0]!, chats[6]!]));
  expect(rows()).toEqual([...before, "Новая"]);
});

it("finds a chat among many, and sends its own text there", async () => {
  // With the wall and saved messages this makes seven targets, enough for the search field.
  chatList.set([...chats, group("8", "Работа"), group("10", "Школа")]);
  open({ text: "Привет", includeWall: true });
  // The space and the small letters check that the query is trimmed and that case doesn't matter.
  fireEvent.change(await screen.findByRole("searchbox"), { target: { value: " шк" } });
  receive = () => new Response("", { status: 500 });
  await choose("Школа");
  await vi.waitFor(() =>
    expect(sent).toEqual([{ chat: "10", client_id: expect.any(String), content: "Привет" }]),
  );
  // the first try may have arrived: the second one has the same id, so the message can't come twice
  await vi.waitFor(() => expect(screen.getByRole("button", { name: "Школа" })).toBeEnabled());
  await choose("Школа");
  await vi.waitFor(() => expect(sent).toEqual([sent[0], sent[0]]));
});

it("gives a chat once to whoever presses it twice", async () => {
  const onPick = vi.fn();
  const sheet = (isOpen: boolean) => (
    <ChatPickerSheet open={isOpen} title="Отправить" onPick={onPick} onClose={() => rerender(sheet(false))} />
  );
  const { rerender } = render(sheet(true));
  const row = await screen.findByRole("button", { name: "Дача" });
  fireEvent.click(row);
  expect(row.isConnected, "the sheet takes a moment to go").toBe(true);
  // `onClose` has already rendered the sheet as closed, but the row is still in the page and gets
  // this click. `choose` must ignore it because `open` is false.
  fireEvent.click(row);
  expect(onPick).toHaveBeenCalledTimes(1);
});

it("waits for the own profile, and names chats as the list does", async () => {
  // Without the own id nobody can tell which member is the other one, and a chat could be listed
  // under the user's own name.
  ownProfile.set(null);
  // The other member is called just what the idea box is called in Russian, so it takes the switch
  // to English to show that the title doesn't come from the member.
  const members = [
    { id: "me", username: "я" },
    { id: "b", username: "Долгий ящик" },
  ];
  chatList.set([...chats, { id: "11", kind: "ideabox", participants: members }]);
  // Loaded ahead, so that the switch below shows at once.
  await loadDictionary("en");
  open({ onPick: () => {} });
  expect(screen.queryByText("я")).toBeNull();
  act(() => ownProfile.set({ id: "me", username: "я" }));
  await screen.findByText("Анна");
  expect(rows()).toEqual(["Избранное", "Дача", "Анна", "Поддержка", "Долгий ящик"]);
  act(() => setLanguage("en"));
  expect(rows()).toEqual(["Saved", "Дача", "Анна", "Поддержка", "Idea box"]);
});

it("asks again when the chats didn't come", async () => {
  chatList.set([]);
  isChatListKnown.set(false);
  answer = () => Response.json({ error: "Нет" }, { status: 400 });
  open({ onPick: () => {} });
  await screen.findByText("Не удалось загрузить чаты");
  // Swapped before the press, since the stub calls `answer` at the moment of the request.
  answer = () => Response.json(chats);
  await choose("Повторить");
  await screen.findByText("Дача");
});
