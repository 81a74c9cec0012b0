/*
 * Drives the call screen in a real browser and checks what the user sees and can press. The tests
 * write into the callsState store through show, and the screen, rendered before each test, follows
 * the store. Positions and pointer events are measured on the live page, which is why the
 * stylesheet is loaded. The store and the toasts outlive a test and are put back after it.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor, within } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { on } from "@/platform/events";
import { toasts } from "@/platform/toast";
import { showPage } from "@/platform/viewport";
import type { Chat } from "@/server/api/records";
import { type CallMedia, type CallsState, callsState } from "@/stores/calls";
import { chatList } from "@/stores/chats";
import { CallScreen } from ".";

/**
 * Taken at load, before a test has written to the store; show and the clean-up both go back to it.
 */
const NOBODY = callsState.get();
const anna = { id: "anna", name: "Анна" };
const participants = [anna, { id: "boris", name: "Борис" }].map(({ id, name }) => ({ id, username: name }));
const ring = { callId: "1", chatId: "chat", fromUserId: "anna", fromUsername: "Анна", callType: "audio" };
/**
 * pair and group cast this object to the store's types, so the compiler won't report a field that
 * the type requires and that is missing here.
 */
const media = {
  ...{ localOn: false, localVideo: null, canScreen: true, screenOn: false },
  ...{ remoteScreen: null, remoteVideo: false, peerCanVideo: true, peerKnown: true },
};

/**
 * pair and group may be partial too, since show completes them. In place of since a test gives
 * talkedMs: how long the call has run, not when it began.
 */
type Changes = Partial<Omit<CallsState, "pair" | "group" | "since">> & {
  talkedMs?: number;
  pair?: Partial<CallsState["pair"]>;
  group?: Partial<CallsState["group"]>;
};

/**
 * Replaces the state instead of adding to it: what an earlier show has set is gone unless it is
 * passed again. talkedMs becomes a beginning in the past: 4503100 ms are 4503 whole seconds, shown
 * as 75:03. Without it since is null and the clock stays at 00:00.
 */
const show = ({ pair, group, talkedMs, ...changes }: Changes) =>
  act(() =>
    callsState.set({
      ...NOBODY,
      ...changes,
      since: talkedMs === undefined ? null : Date.now() - talkedMs,
      pair: { ...NOBODY.pair, ...pair },
      group: { ...NOBODY.group, ...group },
    }),
  );
const pair = (state: CallsState["pair"]["state"], fields: Partial<CallMedia> = {}) => ({
  state,
  peer: anna,
  media: { ...media, ...fields } as CallMedia,
});
/**
 * The outer peers is a list of ids, the one inside media a map by id. The map is empty, so nobody
 * in the group counts as broadcasting.
 */
const group = (state: CallsState["group"]["state"], peers: string[] = []) => ({
  state,
  peers,
  media: { ...media, peers: {} } as unknown as CallsState["group"]["media"],
});

beforeEach(async () => {
  await page.viewport(390, 844);
  // The group tests pass bare ids, and the names they expect are found through this chat. It is
  // also the only chat listed, so the call with the chat id "chat" has a chat key and the talking
  // group, whose id is "group", has none.
  chatList.set([{ id: "chat", kind: "direct", participants }] as Chat[]);
  render(<CallScreen />);
});
afterEach(() => {
  cleanup();
  callsState.set(NOBODY);
  toasts.set([]);
});

/**
 * The keys come in document order, so comparing the lists checks their order too. A button without
 * an aria-label would show up as null.
 */
const keys = () =>
  within(screen.getByLabelText("Звонок"))
    .getAllByRole("button")
    .map((key) => key.ariaLabel);

const OWN = ["Выключить микрофон", "Включить камеру", "Показать экран", "Включить громкую связь"];

// A row holds the title, the state, the text to find and the labels in order. Two peers make 3
// participants, since the user counts as well. In the last row the ringing group has to appear
// with its answer keys although minimized is true.
it.each<[string, Changes, RegExp, string[]]>([
  ["somebody calls", { pair: pair("incoming") }, /Анна.*Входящий звонок/, ["Отклонить", "Принять"]],
  [
    "one calls somebody",
    { pair: pair("outgoing") },
    /Анна.*Вызов…/,
    ["Свернуть звонок", "Настройки звонка", ...OWN, "Завершить"],
  ],
  [
    "two talk",
    { pair: pair("active"), chat: { id: "chat" }, talkedMs: 4_503_100 },
    /Анна.*75:03/,
    [
      ...["Свернуть звонок", "Чат звонка", "Настройки звонка", "Выключить Анна"],
      ...[...OWN, "Добавить участника", "Завершить"],
    ],
  ],
  [
    "a group begins its call",
    { group: group("outgoing"), chat: { id: "group", name: "Дача" } },
    /Дача.*Вызов…/,
    ["Свернуть звонок", "Настройки звонка", "Развернуть: Вы", ...OWN, "Завершить"],
  ],
  [
    "a group talks",
    { group: group("active", ["anna", "boris"]), chat: { id: "group", name: "Дача" }, talkedMs: 0 },
    /Дача.*00:00 · участников: 3/,
    [
      ...["Свернуть звонок", "Сетка", "Говорящий", "Настройки звонка"],
      ...["Развернуть: Анна", "Громкость: Анна", "Развернуть: Борис", "Громкость: Борис", "Развернуть: Вы"],
      ...[...OWN, "Добавить участника", "Завершить"],
    ],
  ],
  [
    "one reads on",
    { pair: pair("active"), minimized: true, talkedMs: 0 },
    /Анна.*Звонок · 00:00/,
    ["Вернуться к звонку", "Выключить микрофон", "Завершить"],
  ],
  [
    "a group rings over a folded call",
    {
      pair: pair("active"),
      group: { ...group("incoming"), incoming: { ...ring, chatName: "Дача" } },
      minimized: true,
    },
    /Дача.*Входящий звонок/,
    ["Отклонить", "Принять"],
  ],
])("has the keys that work while %s", (_, changes, text, expected) => {
  show(changes);
  expect(screen.getByLabelText("Звонок").textContent).toMatch(text);
  expect(keys()).toEqual(expected);
});

it.each(["100%", "130%", "200%"])("has its keys in one line on a phone with text of %s", (size) => {
  document.documentElement.style.fontSize = size;
  show({ pair: pair("active") });
  // Keys in one line share their top edge, so the set below keeps a single value; a wrapped key
  // would add a second.
  const lines = [...OWN, "Добавить участника", "Завершить"].map(
    (name) => screen.getByRole("button", { name }).getBoundingClientRect().top,
  );
  // The clean-up after a test removes what was rendered, not a style on the document's root.
  document.documentElement.style.fontSize = "";
  expect(new Set(lines).size).toBe(1);
});

it("says why a key doesn't work, folded as well", async () => {
  const busy = "Микрофон занят другой программой — вас не слышно. Можно отвечать в чате";
  const missing = { micMissing: true, micMissingReason: "NotReadableError" };
  for (const minimized of [false, true]) {
    // The toast of the unfolded round would otherwise still be listed in the folded one.
    toasts.set([]);
    show({ pair: pair("active", missing), minimized });
    await userEvent.click(screen.getByRole("button", { name: "Микрофон недоступен" }));
    expect(toasts.get().map(({ text }) => text)).toEqual([busy]);
  }
});

it("makes room for what a notification opens, but not while it rings", () => {
  // show starts from the idle state, so the second round doesn't inherit minimized from the first.
  const isFoldedAfter = (state: CallsState["pair"]["state"]) => {
    show({ pair: pair(state) });
    act(() => showPage("dialog"));
    return callsState.get().minimized;
  };
  expect([isFoldedAfter("incoming"), isFoldedAfter("active")]).toEqual([false, true]);
});

it("ends a film's full screen, below which nobody would see it", () => {
  // Both are faked because a browser grants full screen only on a user's gesture.
  const leave = vi.spyOn(document, "exitFullscreen").mockResolvedValue();
  const fullScreen = vi.spyOn(document, "fullscreenElement", "get").mockReturnValue(document.body);
  show({ pair: pair("incoming") });
  expect(leave).toHaveBeenCalled();
  for (const spy of [leave, fullScreen]) spy.mockRestore();
});

it("pauses a film with sound that it covers, and no silent one", () => {
  // The first film has sound and the second is muted, which is the order of the expected counts 1
  // and 0.
  const films = [false, true].map((muted) => Object.assign(document.createElement("video"), { muted }));
  document.body.append(...films);
  const pauses = films.map((film) => vi.spyOn(film, "pause"));
  show({ pair: pair("incoming") });
  expect(pauses.map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // These were added to the body by hand, so cleanup doesn't know them.
  for (const film of films) film.remove();
});

it("takes a double tap on the answer for one press", async () => {
  show({ pair: { ...pair("incoming"), incoming: ring } });
  // Answering emits this event. The listener moves the call on between the two taps, so the second
  // one meets other keys than the first.
  const stopAnswering = on("velk:call-taken", () => show({ pair: pair("connecting") }));
  // at its lower edge: a key of the running call comes to lie there
  await userEvent.dblClick(screen.getByRole("button", { name: "Принять" }), { position: { x: 34, y: 58 } });
  stopAnswering();
  // The second tap mustn't have switched the speaker on. The click that follows shows that the key
  // does work when it is meant.
  expect(callsState.get().speaker).toBe(false);
  await userEvent.click(screen.getByRole("button", { name: "Включить громкую связь" }));
  expect(callsState.get().speaker).toBe(true);
});

it("keeps the settings open while others come in; a press beside them hangs nothing up", async () => {
  show({ pair: pair("active") });
  await userEvent.click(screen.getByRole("button", { name: "Настройки звонка" }));
  await userEvent.click(screen.getByRole("radio", { name: "Видео" }));
  // The call of two gives way to a group's, and the chosen tab has to survive the change of
  // layout.
  show({ group: group("active", ["anna", "boris"]) });
  expect((await screen.findByRole("radio", { name: "Видео" })).ariaChecked).toBe("true");
  const end = screen.getByLabelText("Завершить");
  // elementFromPoint passes over elements that take no pointer events, so without this wait the
  // check below would hold even with nothing lying over the key.
  await waitFor(() => expect(getComputedStyle(end).pointerEvents).toBe("auto"));
  const { x, y } = end.getBoundingClientRect();
  const position = { x: x + 20, y: y + 20 };
  expect(end.contains(document.elementFromPoint(position.x, position.y))).toBe(false);
  // force skips the check that the target itself receives the press, as something else lies there.
  // The position counts from the corner of the call's element but was measured from that of the
  // viewport, so the two agree only while both corners coincide.
  await userEvent.click(screen.getByLabelText("Звонок"), { position, force: true });
  await waitFor(() => expect(screen.queryByRole("radio")).toBeNull());
});
