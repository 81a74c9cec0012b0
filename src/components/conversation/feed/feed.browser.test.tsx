/*
 * Draws `ChatWindow` in a real browser over a stubbed `fetch` and measures where its rows stand.
 * `history` is the stubbed server's store: `pageOf` cuts pages from it, and `arrive` adds to it
 * before raising the ping that announces the message. A test usually prepares `history`, calls
 * `open`, scrolls or lets something arrive, and compares positions read through `seen`, `topOf`
 * and `toEnd`. Sizes settle over several frames, so readings go through `look` or `frames`, or are
 * repeated with `vi.waitFor`.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { stopVideoNote } from "@/components/content/video-notes";
import { ChatWindow } from "@/components/conversation/window";
import { on, raise } from "@/platform/events";
import { formatAppLog } from "@/platform/log";
import { noteMessage } from "@/platform/rain";
import { readFeedPosition, writeFeedPosition } from "@/platform/reading";
import { toasts } from "@/platform/toast";
import type { Message } from "@/server/api/records";
import { writeMessages } from "@/server/cache";
import { setBlockedLocal } from "@/stores/blocked";
import { chatList, openChat } from "@/stores/chats";
import { conversationOf } from "@/stores/conversation";
import { ownProfile } from "@/stores/profile";
import film from "../../../../service/sample/files/note-boris.webm?url";
import { bringIn } from "./bring-in";
import { logTail } from "./diagnostics";

const PAGE = 50;
const START = Date.parse("2026-01-01T08:00:00.000Z");

let history: Message[];
let clock: number;
let isDown: boolean;
/**
 * Never reset: each test gets a chat id of its own, so messages and reading positions kept under
 * an earlier id don't reach it.
 */
let chats = 0;
let chatId: string;
let ready: string[];
let stopListening = () => {};

const timeOf = (at: number) => new Date(START + at * 1000).toISOString();
/**
 * Messages are numbered from 1 and lie one second apart, so number `at` is `history[at - 1]`.
 * `rowOf` and `seen` rely on this numbering.
 */
const message = (at: number, fields: Partial<Message> = {}): Message => ({
  id: `${chatId}-${at}`,
  chat: chatId,
  sender: { id: "boris", username: "boris" },
  content: `№ ${at}`,
  created_at: timeOf(at),
  is_read: true,
  ...fields,
});

/**
 * Cuts one page of up to 50 messages. With 200 in `history`, a plain request gives 151 to 200,
 * `before` the time of 151 gives 101 to 150, and `around` message 80 (index 79) ends at 104 and
 * gives 55 to 104.
 */
function pageOf(query: URLSearchParams) {
  // Null means that the parameter wasn't sent, -1 that no message matches. The two must stay
  // apart, as `??` below passes over null but keeps an index of 0.
  const find = (name: string, isThere: (each: Message, value: string) => boolean) => {
    const value = query.get(name);
    return value === null ? null : history.findIndex((each) => isThere(each, value));
  };
  const before = find("before", (each, time) => each.created_at >= time);
  const after = find("after", (each, time) => each.created_at > time);
  const around = find("around", (each, id) => each.id === id);
  // asked with the cursor of an earlier page
  if (query.get("since") === "0") return { messages: history.slice(100), has_more: false };
  // An unknown `around` id gets an empty page, which is how a deleted message looks to the feed.
  // Requests with any other cursor bring nothing new; later messages reach the chat through the
  // ping.
  if (around === -1 || query.has("since")) return { messages: [], has_more: false };
  const end =
    before ?? (after !== null ? after + PAGE : around !== null ? around + PAGE / 2 : history.length);
  // `end` may lie past the last message: around index 190 it is 215, so the page starts at 165 and
  // `slice` gives only the 35 that exist.
  const from = Math.max(0, end - PAGE);
  return { messages: history.slice(from, end), has_more: from > 0, has_newer: end < history.length };
}

beforeEach(async () => {
  chats += 1;
  chatId = `chat-${chats}`;
  history = Array.from({ length: 200 }, (_, at) => message(at + 1));
  [clock, isDown, ready] = [0, false, []];
  stopListening = on("velk:feed-ready", ({ chatId: id }) => ready.push(id));
  // Only the sync address gets messages; every other request is answered with an empty object.
  // `isDown` and `history` are read at each request, so a test can change them after this point.
  vi.stubGlobal("fetch", async (address: string) => {
    if (isDown) return Response.json({ error: "нет" }, { status: 403 });
    const { pathname, searchParams } = new URL(address);
    clock += 1;
    // older pages come when the scrolling is long over
    if (searchParams.has("before")) await new Promise((resolve) => setTimeout(resolve, 100));
    const news = { deleted: [], authors: [], now: `${clock}` };
    return Response.json(pathname.endsWith("/messages/sync/") ? { ...pageOf(searchParams), ...news } : {});
  });
  localStorage.setItem("velk:lang", "ru");
  ownProfile.set({ id: "anna", username: "anna" });
  await page.viewport(1000, 700);
  await ChatWindow.prefetch();
});
afterEach(() => {
  cleanup();
  stopListening();
  openChat.set(null);
  toasts.set([]);
  vi.unstubAllGlobals();
});

/** As the next frame shows it: further rows move the others until the feed has heard of its new size. */
const shown = () =>
  new Promise<void>((resolve) => {
    // A new observer reports once without any resize, after layout and before the frame is
    // painted. What is read right after this promise is therefore what that frame shows.
    const sizes = new ResizeObserver(() => {
      sizes.disconnect();
      resolve();
    });
    sizes.observe(document.body);
  });
/**
 * Runs inside `act`, so that React's updates from these frames are applied before the test goes
 * on.
 */
const frames = (count = 3) =>
  act(async () => {
    for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame);
    await shown();
  });

/** What people see, also when `act` has just drawn something as it ended. */
async function look<Found>(find: () => Found): Promise<Found> {
  // The value is read as soon as the frame is laid out and before the wait below, so later changes
  // can't slip into it.
  await shown();
  const found = find();
  // nobody scrolls within a frame
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return found;
}

/**
 * The stores are filled before the window is drawn, and the feed's own event, not a fixed delay,
 * tells when it is ready.
 */
async function open({ unread = 0 } = {}): Promise<void> {
  chatList.set([{ id: chatId, kind: "direct", unread_count: unread }]);
  openChat.set({ id: chatId, kind: "direct" });
  render(
    <div style={{ height: 700 }}>
      <ChatWindow chatId={chatId} />
    </div>,
  );
  await vi.waitFor(() => expect(ready).toContain(chatId));
  await frames();
}
function leave(): void {
  cleanup();
  openChat.set(null);
  // Without this, a second `open` of the same chat would find the id from the first visit and go
  // on before the feed is ready.
  ready = [];
}

/** A view moves by whole pixels: at either of two moments it may be one away from where the text belongs. */
const ROUNDED_PX = 2;
const feed = () => document.querySelector<HTMLElement>(".chat-scroll")!;
const toEnd = () => Math.round(feed().scrollHeight - feed().clientHeight - feed().scrollTop);
const rowOf = (at: number) => document.getElementById(`msg-${chatId}-${at}`);
/**
 * Throws when the row isn't drawn, so a reading can't quietly pass for a row that has gone.
 */
const topOf = (at: number) => rowOf(at)!.getBoundingClientRect().top;
/** The rows of which something can be seen. */
function seen(): number[] {
  // Gives message numbers, not indexes, in order from top to bottom. A row cut off by an edge
  // still counts, which is why tests that follow a row mostly take the second or third.
  const { top, bottom } = feed().getBoundingClientRect();
  return history.flatMap((_, at) => {
    const box = rowOf(at + 1)?.getBoundingClientRect();
    return box && box.bottom > top && box.top < bottom ? [at + 1] : [];
  });
}
/** As a wheel does. */
async function scrollBy(distance: number): Promise<void> {
  // A dispatched wheel event doesn't scroll by itself, so the position is set by hand afterwards.
  // The event has to come first: a bare change of `scrollTop` counts as nobody's scrolling, and a
  // pinned view is then brought back to the end.
  feed().dispatchEvent(new WheelEvent("wheel", { deltaY: distance, bubbles: true }));
  feed().scrollTop += distance;
  await frames();
}
async function arrive(fields: Partial<Message> = {}): Promise<void> {
  // The message goes into `history` before the ping, so a page requested because of it already
  // holds it.
  history.push(message(history.length + 1, fields));
  await act(async () => void raise("velk:ping", { chat_id: chatId, message: history.at(-1) }));
  await frames(1);
}
const grow = async (at: number, height: number) => {
  rowOf(at)!.style.minHeight = `${height}px`;
  await frames();
};

it("stays with the newest message, whatever comes or grows", async () => {
  // further rows move the others until the next frame
  const expectEnd = (newest: number) =>
    vi.waitFor(() => expect([toEnd(), seen().at(-1)]).toEqual([0, newest]));
  await open();
  await expectEnd(200);
  await arrive();
  await expectEnd(201);
  await grow(195, 400);
  await expectEnd(201);
  // scrolled by nobody
  feed().scrollTop -= 300;
  // Pinned, 300 px from the end and without input from the user is the case in which
  // `followAfterScroll` answers "back".
  await vi.waitFor(() => expect(toEnd()).toBe(0));
});

it("shows a new message in the first frame that holds it, unless somebody has scrolled away a moment ago", async () => {
  await open();
  const arriveNow = async () => {
    history.push(message(history.length + 1));
    raise("velk:ping", { chat_id: chatId, message: history.at(-1) });
    // Stops at the first laid out frame in which the row exists. Waiting for a fixed number of
    // frames would hide a frame that showed the message in the wrong place.
    while (!rowOf(history.length)) await shown();
  };
  await arriveNow();
  expect([toEnd(), seen().at(-1)]).toEqual([0, 201]);
  // what others write comes in from below
  expect([200, 201].map((at) => rowOf(at)!.getAnimations().length)).toEqual([0, 1]);
  await frames();
  const top = await look(() => topOf(183));
  // a wheel counts for a moment only, a held scroll bar as long as a frame may take
  feed().dispatchEvent(new PointerEvent("pointerdown"));
  feed().scrollTop -= 900;
  await arriveNow(); // the page hears of the scrolling only with the next frame
  // Scrolling up by 900 px puts row 183 lower by 900, so the difference comes to 0. If the feed
  // followed message 201 instead, the row would be far from there.
  expect(Math.abs((await look(() => topOf(183))) - top - 900)).toBeLessThan(1);
  await frames();
  expect(await look(toEnd)).toBeGreaterThan(800);
});

it("moves no new rows in a rain of messages", () => {
  const row = document.body.appendChild(document.createElement("p"));
  const isMoved = () => {
    noteMessage();
    bringIn(row);
    return row.getAnimations().length > 0;
  };
  expect(isMoved()).toBe(true);
  // The first animation would still be listed by `getAnimations` and make the second answer true,
  // whatever `bringIn` did.
  row.getAnimations()[0]!.cancel();
  expect(isMoved()).toBe(false);
  row.remove();
});

it("holds what is being read still while the feed changes around it", async () => {
  await open();
  await scrollBy(-900);
  const [, , read = 0] = seen();
  const top = await look(() => topOf(read));
  const expectStill = async () => expect(Math.abs((await look(() => topOf(read))) - top)).toBeLessThan(1);

  for (let count = 0; count < 3; count++) await arrive();
  await expectStill();
  expect(screen.getByRole("button", { name: "Новых сообщений: 3. Вниз" })).toBeTruthy();
  // `read` is the third visible row, so this one lies just above the view: with 170 to 180
  // visible, `read` is 172 and 169 grows. Its extra height would push the text down if the feed
  // didn't make up for it.
  await grow(read - 3, 300);
  await expectStill();
  await act(async () => fireEvent.click(screen.getByRole("button", { name: /Вниз/ })));
  await vi.waitFor(() => expect([toEnd(), seen().at(-1)]).toEqual([0, 203]));
  expect(screen.queryByRole("button", { name: /Вниз/ })).toBeNull();
});

it("shows the whole of a video message that is enlarged at the chat's end", async () => {
  const video_url = new URL(film, location.href).href;
  history.push(message(201, { content: null, video_url, video_duration: 7 }));
  await open();
  const note = screen.getByRole("button", { name: "Видео-сообщение" });
  await userEvent.click(note);
  await vi.waitFor(() => expect([note.clientHeight, toEnd()]).toEqual([420, 0]));
  stopVideoNote();
});

it("goes to what the user writes on another device", async () => {
  await open();
  await scrollBy(-900);
  // The sender is the user's own profile, but the message comes by ping and not from this
  // composer. Messages from boris leave a view that has been scrolled away where it is.
  await arrive({ sender: { id: "anna", username: "anna" } });
  await vi.waitFor(() => expect([toEnd(), seen().at(-1)]).toEqual([0, 201]));
});

it("goes along when the focus leaves what is seen", async () => {
  await open();
  screen.getByRole("textbox", { name: "Сообщение" }).focus();
  const earlier = screen.getByRole("button", { name: "Показать более ранние" });
  // Real key presses walk the focus backwards until it reaches the button above the rows. The
  // browser scrolls along, and a feed that still followed its end would return to row 200.
  while (document.activeElement !== earlier) await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
  await frames();
  expect(seen()).not.toContain(200);
});

it("draws and loads older messages without moving the text", async () => {
  await open();
  for (let count = 0; count < 40 && !rowOf(1); count++) {
    const [read = 0] = seen().slice(2);
    const top = await look(() => topOf(read));
    feed().dispatchEvent(new WheelEvent("wheel"));
    const { scrollTop } = feed();
    // The browser stops at the top, so the step can be shorter than asked: from 300 px it moves by
    // 300, not 700. `moved` holds the real distance, by which the row must then stand lower.
    feed().scrollTop -= 700;
    // not told by the row: further ones may have come above it since the last frame
    const moved = scrollTop - feed().scrollTop;
    await frames(6);
    expect(Math.abs((await look(() => topOf(read))) - top - moved)).toBeLessThan(ROUNDED_PX);
  }
  expect(rowOf(1)).toBeTruthy();
});

it("draws no more than a screenful, row by row, of a chat that stands ready unseen", async () => {
  chatList.set([{ id: chatId, kind: "direct" }]);
  const windowOf = (active: boolean) => (
    <div style={{ height: 700 }}>
      <ChatWindow chatId={chatId} active={active} />
    </div>
  );
  // The feed may not exist yet in the first rounds of waiting; that counts as no rows.
  const count = () => feed()?.querySelectorAll("li").length ?? 0;
  const { rerender } = render(windowOf(false));
  await vi.waitFor(() => expect(count()).toBeGreaterThan(8));
  await frames(10);
  expect(count()).toBeLessThan(20);
  expect(toEnd()).toBe(0);
  rerender(windowOf(true));
  // Checked straight after the switch, without a frame in between: the few rows drawn unseen must
  // already overfill the view, or the user would see a gap first.
  expect(feed().scrollHeight).toBeGreaterThan(feed().clientHeight);
  await vi.waitFor(() => expect(count()).toBeGreaterThan(40));
  expect(await look(toEnd)).toBe(0);
});

it("goes on above whoever waits at the very top", async () => {
  await open();
  // through all that the first page has brought
  for (let count = 0; count < 20 && !rowOf(151); count++) await scrollBy(-5000);
  // Message 151 is the oldest of the first page. This last step goes to the very top, where no
  // further scrolling is possible, so 145 can only appear if the older page is added without
  // another scroll.
  await scrollBy(-5000);
  await vi.waitFor(() => expect(rowOf(145)).toBeTruthy());
});

it("opens where one stopped reading, or at the end when that is gone", async () => {
  await open({ unread: 3 });
  await scrollBy(-2000);
  const [read = 0] = seen().slice(1);
  const top = await look(() => topOf(read));
  leave();
  await open({ unread: 3 });
  expect(Math.abs((await look(() => topOf(read))) - top)).toBeLessThan(1);
  expect(document.getElementById("unread-mark")).toBeNull();
  await vi.waitFor(() =>
    expect(screen.getByRole("button", { name: "Новых сообщений: 3. Вниз" })).toBeTruthy(),
  );

  // The kept position names the first visible row, so this is the message that has to disappear.
  // The server's `history` still holds it; only the conversation is told of the deletion.
  const [first = 0] = seen();
  leave();
  raise("velk:ping", { chat_id: chatId });
  conversationOf(chatId).take({ from: "sync", messages: [], deleted: [`${chatId}-${first}`] });
  await open();
  expect(await look(toEnd)).toBe(0);
});

it("quotes nobody who is blocked as the pinned message, however far back that stands", async () => {
  // Message 1 lies outside the first page and 199 inside it, so the bar is tried both with a
  // message that isn't loaded and with one that is.
  const pin = (at: number) =>
    conversationOf(chatId).describe({
      id: chatId,
      kind: "group",
      pinned_message: { id: `${chatId}-${at}`, sender_username: "boris", preview: `Слова ${at}` },
    });
  await open();
  pin(1);
  const bar = await screen.findByRole("region", { name: "Закреплённое сообщение" });
  expect(bar).toHaveTextContent("Слова 1");
  act(() => setBlockedLocal("boris", true));
  // Not waited for: the words must be gone with the very update that blocks their author. Only the
  // text that replaces them may take longer.
  expect(bar).not.toHaveTextContent("Слова 1");
  await vi.waitFor(() => expect(bar).toHaveTextContent("Сообщение скрыто"));
  act(() => pin(199));
  expect(bar).toHaveTextContent("Сообщение скрыто");
  act(() => setBlockedLocal("boris", false));
  expect(bar).toHaveTextContent("Слова 199");
});

it("stays there when the pinned message comes between further rows and the next frame", async () => {
  await open();
  await scrollBy(-1500);
  const [read = 0] = seen().slice(1);
  const top = await look(() => topOf(read));
  leave();
  const { describe } = conversationOf(chatId);
  const pinned_message = { id: `${chatId}-1`, sender_username: "boris", preview: "№ 1" };
  let drawn = 0;
  // Mutation observers run right after the change and before the next frame. With two blocks drawn
  // first and three later, the pinned message is announced at the third, just when the feed has
  // grown but hasn't been laid out for the screen.
  const growth = new MutationObserver(() => {
    const { length = 0 } = document.querySelector(".chat-scroll ol")?.children ?? [];
    if (drawn > 0 && length > drawn) describe({ id: chatId, kind: "direct", pinned_message });
    drawn = length;
  });
  growth.observe(document.body, { childList: true, subtree: true });
  await open();
  await frames(10);
  growth.disconnect();
  const bar = screen.getByRole("region", { name: "Закреплённое сообщение" });
  // The text may stand lower by the height of the bar and no more; further rows added above must
  // not show.
  expect(Math.abs(topOf(read) - top - bar.offsetHeight)).toBeLessThan(ROUNDED_PX);
});

it("keeps the place of a page that goes while one still scrolls", async () => {
  await open();
  await scrollBy(-1500);
  // Sent right after the scrolling, so the position must be written by this event and not by some
  // later, calmer moment.
  window.dispatchEvent(new Event("pagehide"));
  expect(readFeedPosition(`chat:${chatId}`)).toMatchObject({ id: `${chatId}-${seen()[0]}` });
});

it("stays where one stopped reading when more has been written since than one page holds", async () => {
  // as an earlier page has left it
  await writeMessages(chatId, history.slice(50, 100), "0", true);
  // The cache holds 51 to 100 with the cursor "0", for which `pageOf` returns 101 to 200. Reading
  // stopped at 80, so a hundred newer messages join below it.
  writeFeedPosition(`chat:${chatId}`, { bottom: false, id: `${chatId}-80`, offset: 10, seen: "" });
  await open({ unread: 100 });
  // The check of the position means something only once the newer messages have come in.
  await vi.waitFor(() => expect(conversationOf(chatId).keyOf(`${chatId}-200`)).not.toBeNull());
  await frames();
  expect(seen()).toContain(80);
  expect(conversationOf(chatId).keyOf(`${chatId}-101`)).not.toBeNull(); // and nothing between is missing
});

it("opens at the first unread message, however many pages up it stands", async () => {
  // With 120 of 200 unread, 81 is the first of them. The first page starts at 151, so two older
  // pages are needed, 101 to 150 and 51 to 100.
  await open({ unread: 120 });
  // the feed shows its end meanwhile when the pages take longer than it stays hidden, and then moves
  await vi.waitFor(() => expect([80, 81]).toContain(seen()[0]));
  expect(screen.getByRole("button", { name: /Новых сообщений: 1\d\d/ })).toBeTruthy();
});

it("stays at an answered message near by", async () => {
  history.push(
    message(201, { reply_to: { id: `${chatId}-180`, sender_username: "boris", preview: "№ 180" } }),
  );
  await open({ unread: 1 });
  await act(async () => fireEvent.click(screen.getByTitle("К цитируемому сообщению")));
  const { top, height } = feed().getBoundingClientRect();
  const fromMiddle = () => Math.abs(topOf(180) - top - height / 2);
  await vi.waitFor(() => expect(fromMiddle()).toBeLessThan(60));
  // Looking again after the movement shows that the feed stays there and isn't drawn back to the
  // end it followed before.
  await new Promise((resolve) => setTimeout(resolve, 600)); // the way there takes as long
  await frames(1);
  expect(fromMiddle()).toBeLessThan(60);
});

it("writes down composer and last rows when these have slipped from the end", async () => {
  history.push(message(201, { sender: { id: "anna", username: "anna" } }));
  await open();
  const [content, rows] = [feed().firstElementChild as HTMLElement, feed().querySelector("ol")!];
  // `logTail` is silent for gaps from 0 to 40 px, so the shift has to be larger. A translation
  // leaves the layout alone, and the distance to the end stays 0.
  rows.style.translate = "0 -60px";
  const written = await look(() => {
    logTail("kb", { feed: feed(), content, rows });
    return formatAppLog(3);
  });
  expect(written).toMatch(
    /feedtail kb gap=\d+ dist=0 sh=\d+ ch=\d+ compose=\d+\+\d+ room=\S+ rows=(\d+\+\d+,){4}\d+\+\d+\(own\)/,
  );
});

it("jumps to an answered message far away, and finds the way back", async () => {
  history.push(message(201, { reply_to: { id: `${chatId}-20`, sender_username: "boris", preview: "№ 20" } }));
  history.push(message(202, { reply_to: { id: "gone", sender_username: "", preview: "Сообщение" } }));
  await open();
  const [answer, lost] = screen.getAllByTitle("К цитируемому сообщению");
  // The id "gone" is in no page, so the request around it comes back empty. The view must then
  // remain at the end.
  await act(async () => fireEvent.click(lost!));
  const told = () => toasts.get().map(({ text }) => text);
  await vi.waitFor(() => expect(told()).toEqual(["Сообщение не найдено — возможно, удалено"]));
  // further rows move the others until the next frame
  await vi.waitFor(() => expect(seen().at(-1)).toBe(202));

  // Message 20 is far above the first page, 153 to 202. The page around it ends at index 44 and
  // holds 1 to 44, so the feed now shows a stretch that isn't joined to the newest messages.
  await act(async () => fireEvent.click(answer!));
  await vi.waitFor(() => expect(seen()).toContain(20));
  await arrive();
  await act(async () => fireEvent.click(await screen.findByRole("button", { name: /К последним|Вниз/ })));
  await vi.waitFor(() => expect([toEnd(), seen().at(-1)]).toEqual([0, 203]));
});

it.each<[string, () => void, string]>([
  ["empty", () => (history = []), "Сообщений пока нет"],
  ["refused", () => (isDown = true), "Не удалось загрузить сообщения"],
])("says so when a chat is %s", async (_, prepare, text) => {
  // Has to run before `open`, which asks for the first page. `open` also waits for the ready
  // event, so the feed must report itself ready even when it is empty or refused.
  prepare();
  await open({ unread: 5 });
  expect(screen.getByText(text)).toBeTruthy();
});

it("brings back what stood first once its author is let in again", async () => {
  // The first three are by mina, and all six fit into one view and one page. Nothing older exists,
  // so hiding the first rows must not make the feed offer earlier ones.
  history = Array.from({ length: 6 }, (_, at) =>
    message(at + 1, at < 3 ? { sender: { id: "mina", username: "mina" } } : {}),
  );
  await open();
  act(() => setBlockedLocal("mina", true));
  await vi.waitFor(() => expect(seen()).toEqual([4, 5, 6]));
  act(() => setBlockedLocal("mina", false));
  await vi.waitFor(() => expect(seen()).toEqual([1, 2, 3, 4, 5, 6]));
  expect(screen.queryByText("Показать более ранние")).toBeNull();
});
