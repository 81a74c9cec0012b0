/*
 * Runs message rows in a real browser, as several checks need true layout, styles and animations.
 * Each test fills a conversation of its own, draws its rows inside a `RowContext` of mocked
 * actions and a marks store, then changes the conversation or the marks and looks at the page. A
 * `Profiler` around each row notes who was drawn, which shows that a change stays within its row.
 * As the actions are mocks, a press is only recorded: marks change when a test sets them.
 */
import { type RowMarks, UNMARKED } from "@/components/conversation/state";
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import { Profiler } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { createStore, type Store } from "@/platform/store";
import type { Message } from "@/server/api/records";
import { setBlockedLocal } from "@/stores/blocked";
import { type Conversation, conversationOf, type Row } from "@/stores/conversation";
import { MessageRow, RowContext, type RunPlace, swallowClick } from ".";

const ME = "me";
/**
 * A message that stands alone: first and last of its run, with no day or unread mark above it.
 */
const PLACE: RunPlace = {
  newDay: false,
  firstOfRun: true,
  lastOfRun: true,
  forwardRun: false,
  unreadMark: false,
};

const actions = {
  openMenu: vi.fn(),
  reply: vi.fn(),
  react: vi.fn(),
  jumpTo: vi.fn(),
  openMedia: vi.fn(),
  play: vi.fn(),
  press: vi.fn(),
  select: vi.fn(),
  openProfile: vi.fn(),
  toggleTranslation: vi.fn(),
  transcribe: vi.fn(),
  playSound: vi.fn(),
  addToPlaylist: vi.fn(),
  openOrigin: vi.fn(),
};
let conversation: Conversation;
let marks: Store<RowMarks>;
/**
 * Ids of the rows rendered since `draw` last emptied it, repeats included.
 */
let drawn: string[];
/**
 * Gives each test its own chat id, so that no rows are carried over from the one before.
 */
let count = 0;

beforeEach(() => {
  setLanguage("ru");
  conversation = conversationOf(`row-${count++}`);
  marks = createStore(UNMARKED);
  drawn = [];
  // Nothing reaches the network: whatever a row fetches is answered with 404.
  vi.stubGlobal("fetch", async () => new Response("", { status: 404 }));
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
  vi.restoreAllMocks();
});

/**
 * The id becomes the last digit of the seconds, so it has to be a single digit unless `created_at`
 * is given; "2" is a second later than "1".
 */
const message = (id: string, fields: Partial<Message> = {}): Message => ({
  id,
  sender: { id: "anna", username: "Анна" },
  created_at: `2027-01-01T10:00:0${id}Z`,
  ...fields,
});

/** Each entry is a row: one message, or an album. */
function show(...rows: Message[][]): void {
  // The conversation gets one flat list, and the grouping into rows lives only in the keys given
  // to `draw`. A loaded message's key is its id.
  conversation.take({ from: "newest", messages: rows.flat(), hasOlder: false, hasNewer: false });
  draw(rows.map((row) => row.map(({ id }) => id)));
}
function draw(rows: string[][], place = PLACE): void {
  render(
    <RowContext value={{ actions, marks, ownId: ME, kind: "direct", isSoft: false }}>
      <ol>
        {rows.map((keys) => (
          <Profiler key={keys[0]} id={keys[0]!} onRender={(id) => drawn.push(id)}>
            <MessageRow chatId={conversation.chatId} keys={keys} place={place} />
          </Profiler>
        ))}
      </ol>
    </RowContext>,
  );
  // Forgets the first render, which draws every row.
  drawn = [];
}
const change = (key: string, fields: Partial<Row>) =>
  conversation.change(key, (row) => ({ ...row, ...fields }));
const rows = () => screen.getAllByRole("listitem");
/**
 * Goes from the words up to the bubble around them, where the pointer handlers are tried.
 */
const bubble = (text: string) => screen.getByText(text).closest<HTMLElement>("[data-bubble]")!;

it("draws only the row that changes", async () => {
  show([message("1", { content: "Раз" })], [message("2", { content: "Два" })]);
  change("2", { reactions: [{ emoji: "🔥", count: 1 }] });
  await screen.findByRole("button", { name: "🔥" });
  // A set, because the row may render more than once; what counts is that "1" isn't there.
  expect(new Set(drawn)).toEqual(new Set(["2"]));
  fireEvent.click(screen.getByRole("button", { name: "🔥" }));
  expect(actions.react).toHaveBeenCalledWith("2", expect.objectContaining({ key: "🔥" }));
});

it("keeps the element of an own message when the server names it", async () => {
  // The spread brings the id "5", which the lines after it replace: an own copy has a temporary
  // id, and `_key` is what it keeps.
  const copy: Row = {
    ...message("5", { content: "Еду", sender: { id: ME } }),
    id: "pending-1",
    _key: "mine",
    client_id: "mine",
    delivery: { state: "sending" },
  };
  conversation.add([copy]);
  draw([["mine"]]);
  // Held from before the server's answer; if the row were mounted anew, this element would keep
  // its old id.
  const [row] = rows();
  expect(within(row!).getByRole("img", { name: "Отправляется" })).toBeVisible();
  conversation.settle("mine", message("5", { content: "Еду", sender: { id: ME } }));
  await waitFor(() => expect(row!.id).toBe("msg-5"));
  // Gives false instead of the class name if the element has left the page, and the check then
  // fails.
  expect(row!.isConnected && row!.className).toContain("msg-in-own");
  expect(within(row!).getByRole("img", { name: "Доставлено" })).toBeVisible();
});

it("offers to send again, or to let go, what couldn't be sent", async () => {
  const delivery = { state: "failed", cancelled: true } as const;
  conversation.add([{ ...message("1", { content: "Нет" }), _key: "1", delivery }]);
  draw([["1"]]);
  expect(screen.getByText("Отменено")).toBeVisible();
  // From here on the row must follow the delivery: there is a percentage while uploading, and no
  // offer to send again.
  change("1", { delivery: { state: "uploading", percent: 2 } });
  await screen.findByText("2%");
  expect(screen.queryByRole("button", { name: "Повторить" })).toBeNull();
  change("1", { delivery: { ...delivery, cancelled: false } });
  await screen.findByText("Не отправлено");
  fireEvent.click(screen.getByRole("button", { name: "Удалить" }));
  // The button has to take the message out of the conversation itself, not merely hide its row.
  await waitFor(() => expect(conversation.list.get()?.byKey.get("1")).toBeUndefined());
});

it("opens the menu at the mouse, and over the bubble for a finger, once", () => {
  show([message("1", { content: "Раз" })]);
  const element = bubble("Раз");
  const touch = { pointerType: "touch", isPrimary: true, clientX: 300, clientY: 20 };
  // The kind of the last pointer decides what the same `contextmenu` event means: a mouse gives
  // the place, a finger gives none.
  fireEvent.pointerDown(element, { pointerType: "mouse" });
  fireEvent.contextMenu(element, { clientX: 7, clientY: 9 });
  fireEvent.pointerDown(element, touch);
  fireEvent.contextMenu(element, { clientX: 7, clientY: 9 });
  // Comparing the whole list of calls also proves that the long press didn't open the menu twice.
  expect(actions.openMenu.mock.calls).toEqual([
    ["1", { x: 7, y: 9 }],
    ["1", undefined],
  ]);
});

it("is answered by a swipe, which moves nothing but this row", async () => {
  show([message("1", { content: "Раз" })], [message("2", { content: "Два" })]);
  const element = bubble("Раз");
  const at = (clientX: number) => ({
    pointerId: 1,
    pointerType: "touch",
    isPrimary: true,
    clientX,
    clientY: 20,
  });
  const row = rows()[0]!;
  // The browser throws on capturing a pointer that isn't really down, and these events are made
  // up.
  row.setPointerCapture = () => {};
  fireEvent.pointerDown(element, at(300));
  fireEvent.pointerMove(element, at(280));
  fireEvent.pointerMove(element, at(240));
  // The finger went from 300 to 240, and the content follows by the same 60 pixels.
  expect(getComputedStyle(row.firstElementChild!).translate).toBe("-60px");
  fireEvent.pointerUp(element, at(240));
  expect(actions.reply).toHaveBeenCalledWith("1");
  expect(new Set(drawn)).toEqual(new Set(["1"]));
});

it("takes part in a selection by pointer and by keyboard", async () => {
  show([message("1", { content: "Раз" })], [message("2", { content: "Два" })]);
  const [first, newest] = rows();
  // Only the newest message is a stop for Tab; the arrows lead to the others.
  expect([first!.tabIndex, newest!.tabIndex]).toEqual([-1, 0]);
  newest!.focus();
  fireEvent.keyDown(newest!, { key: "ArrowUp" });
  expect(document.activeElement).toBe(first);
  fireEvent.keyDown(first!, { key: "Enter" });
  expect(actions.openMenu).toHaveBeenCalledWith("1", expect.anything());

  marks.set((held) => ({ ...held, selection: new Set(["1"]) }));
  // The mock leaves the selection as it is, so "1" still shows as selected at the end, and "2"
  // doesn't.
  fireEvent.click(await screen.findByRole("button", { name: "Снять выбор" }));
  fireEvent.keyDown(newest!, { key: " " });
  expect(actions.select.mock.calls).toEqual([["1"], ["2"]]);
  expect([first!.dataset.selected, newest!.dataset.selected]).toEqual(["1", undefined]);
});

it("is reached by Tab below what the service says", () => {
  show(
    [message("1", { content: "Раз" })],
    [message("2", { content: "Анна теперь здесь", sender: undefined })],
  );
  // The service line comes last but can't take the focus, so the stop falls to the message above
  // it.
  expect(bubble("Раз").closest("li")!.tabIndex).toBe(0);
});

it("closes up after its deletion, and comes back whole", async () => {
  show([message("1", { content: "Раз" })], [message("2", { content: "Два" })]);
  const [, row] = rows();
  // Measured before collapsing, to compare with once the mark is gone.
  const { top, height } = row!.getBoundingClientRect();
  marks.set((held) => ({ ...held, collapsingIds: new Set(["2"]) }));
  await waitFor(() => expect(row).toHaveClass("msg-collapsing"));
  // The height is final only when the animations have run out.
  await Promise.all(row!.getAnimations().map(({ finished }) => finished));
  // The margin has to go as well, or a gap would stay where the row was.
  expect([row!.getBoundingClientRect().height, getComputedStyle(row!).marginTop]).toEqual([0, "0px"]);
  marks.set(() => UNMARKED);
  await waitFor(() => expect(row!.getBoundingClientRect()).toMatchObject({ top, height }));
});

it("shows a translation, and the words of a recording, until the reader wants the original", async () => {
  // The second message says just this, so toggles remain for the first and for the recording.
  const translations = { ru: "Привет" };
  show(
    [message("1", { content: "Hi", translations })],
    [message("2", { content: "Привет", translations })],
    [
      message("3", {
        voice_url: "s3://v",
        transcript_status: "done",
        voice_transcript: "Bye",
        transcript_translations: { ru: "Пока" },
      }),
    ],
  );
  // a translation that equals the text counts as none
  expect(screen.getAllByRole("button", { name: "перевод" })).toHaveLength(2);
  expect(screen.getByText("Пока")).toBeVisible();
  // A transcript has a mark of its own, "t:" and the key, apart from that of the message's text.
  marks.set((held) => ({ ...held, untranslatedShown: new Set(["1", "t:3"]) }));
  expect(await screen.findByText("Hi")).toBeVisible();
  expect(screen.getByText("Bye")).toBeVisible();
  fireEvent.click(screen.getByRole("button", { name: "Свернуть" }));
  expect(screen.queryByText("Bye")).toBeNull();
  fireEvent.click(screen.getByRole("button", { name: "Показать расшифровку" }));
  expect(screen.getByText("Bye")).toBeVisible();
  // Folding and unfolding words that are there already asks for no new transcript.
  expect(actions.transcribe).not.toHaveBeenCalled();
});

it("gives up a damaged message and no other, until a sound one comes in its place", async () => {
  // React reports the caught error to the console, which would only clutter the output.
  vi.spyOn(console, "error").mockReturnValue();
  // A number where a string belongs makes the drawing of this row throw; the cast gets it past the
  // types.
  show([message("1", { file_url: 42 as never })], [message("2", { content: "Два" })]);
  expect(rows().map(({ textContent }) => textContent)).toEqual([
    "Не удалось показать сообщение",
    expect.stringContaining("Два"),
  ]);
  // The row must try again when its message changes, and not stay given up.
  change("1", { file_url: null, content: "Раз" });
  expect(await screen.findByText("Раз")).toBeVisible();
});

it("covers the translation of a text that hides a word", () => {
  // These offsets count in the original, where they cover "the gard". They fit no word of the
  // translation, so all of it is covered.
  const entities = [{ type: "spoiler", offset: 7, length: 8 }];
  const content = "It was the gardener";
  show([message("1", { content, entities, translations: { ru: "Это был садовник" } })]);
  expect(screen.getByText("Это был садовник").closest("[inert]")).not.toBeNull();
  fireEvent.click(screen.getByRole("button", { name: "Спойлер" }));
  expect(screen.getByText("Это был садовник").closest("[inert]")).toBeNull();
});

it("draws a picture that doesn't load as a file", async () => {
  // The address carries its own data, which is no valid picture, so loading fails without any
  // request.
  show([message("1", { file_url: "data:image/png;base64,AAAA", file_name: "море.png" })]);
  expect(await screen.findByTitle("Сохранить файл")).toHaveTextContent("море.png");
});

it("keeps a place's map inside a narrow bubble, with the pin in its middle", () => {
  show([message("1", { geo_lat: 55.7, geo_lng: 37.5 })]);
  const map = screen.getByRole("button", { name: "Открыть геопозицию в картах" });
  // Narrower than the map and its surroundings need, so the preview has to shrink.
  map.closest("ol")!.style.width = "20rem";
  const whole = map.getBoundingClientRect();
  const pin = map.querySelector("svg")!.getBoundingClientRect();
  expect(whole.right).toBeLessThan(map.closest("[data-bubble]")!.getBoundingClientRect().right);
  // Left plus right is twice the centre, so the two centres are less than half a pixel apart.
  expect(Math.abs(pin.left + pin.right - whole.left - whole.right)).toBeLessThan(1);
});

it("says an action with both names, whatever they hold", () => {
  const action = { emoji: "😉", name: "Подмигнуть", verb: "подмигивает" };
  // A name that looks like a placeholder and like markup must come out letter by letter.
  const sender = { id: "x", username: "{whom} <b>" };
  show([message("1", { action, sender, action_target: { id: "y", username: "Боря" } })]);
  expect(screen.getByRole("button")).toHaveTextContent("{whom} <b> подмигивает Боря");

  // while messages are being selected it is one of them
  act(() => marks.set((held) => ({ ...held, selection: new Set(["1", "2"]) })));
  // Found by `pressed`, which the line has only while a selection is going on.
  fireEvent.click(screen.getByRole("button", { pressed: true }));
  expect(actions.select).toHaveBeenCalledWith("1");
  expect(actions.openMenu).not.toHaveBeenCalled();
});

it("hides what a blocked person wrote where only an answer still says it", () => {
  // An answer gives only the name of its author; the participants tie that name to the id that is
  // blocked.
  conversation.describe({ id: conversation.chatId, participants: [{ id: "b", username: "Борис" }] });
  const reply_to = { id: "0", sender_username: "Борис", preview: "Гадость" };
  setBlockedLocal("b", true);
  // One answer has just a preview and the other a quote too; both have to be hidden.
  show(
    [message("1", { content: "Фу", reply_to })],
    [message("2", { reply_to: { ...reply_to, quote: "Гад" } })],
  );
  expect(screen.getAllByText("Сообщение скрыто")).toHaveLength(2);
  expect(screen.queryByText(/Гад/)).toBeNull();
  // Lifts the block for the tests that follow, and shows that the words come back without a
  // reload.
  act(() => setBlockedLocal("b", false));
  expect(screen.getAllByText(/Гад/)).toHaveLength(2);
});

it("presses nothing when the finger of a long press is lifted, but at once with the next press", () => {
  const press = vi.fn();
  const button = document.createElement("button");
  button.addEventListener("click", press);
  document.body.append(button);
  swallowClick();
  // The lift and its click belong to the press that was swallowed; a new `pointerdown` ends that.
  fireEvent.pointerUp(button);
  fireEvent.click(button);
  expect(press).not.toHaveBeenCalled();
  fireEvent.pointerDown(button);
  fireEvent.pointerUp(button);
  fireEvent.click(button);
  expect(press).toHaveBeenCalledTimes(1);
  // Added by hand, so `cleanup` doesn't know of it.
  button.remove();
});
