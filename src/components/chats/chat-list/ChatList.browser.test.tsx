/*
 * Runs the chat list in a real browser page and checks what a user gets from swipes, long presses,
 * the mouse and the keyboard. A test puts chats into the shared store through show(), which draws
 * the list on top of it and returns spies for the callbacks along with a way to change the store
 * later. The list's calls to the server end in a stubbed fetch, which replies from `answers` and
 * notes in `requests` whatever isn't a GET. Both are set anew before a test, so special answers
 * must be set inside it, before the action that asks for them.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import { useDeferredValue } from "react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { useStore } from "@/platform/store";
import { toasts } from "@/platform/toast";
import type { Chat } from "@/server/api/records";
import { chatList, waitingMessages } from "@/stores/chats";
import { ChatList, type ChatListProps } from ".";

const ME = "me";
const me = { id: ME, username: "Я" };
/**
 * Hours outside 0 to 23 roll over into other days: 9 gives 09:00 on 1 January 2026, and -1 gives
 * 23:00 on 31 December 2025. The thousand chats below count on that.
 */
const hour = (at: number) => new Date(Date.UTC(2026, 0, 1, at)).toISOString();

/**
 * The name serves as the id too, so rows and request paths can be found by it. `fields` comes last
 * and replaces any default.
 */
const direct = (name: string, at: number, fields: Partial<Chat> = {}): Chat => ({
  id: name,
  kind: "direct",
  participants: [me, { id: `p-${name}`, username: name }],
  last_message: { text: `Привет от ${name}`, sender_id: `p-${name}`, read: false },
  last_message_at: hour(at),
  creator: ME,
  ...fields,
});
/**
 * Newest first, which is also the order in which the rows are expected.
 */
const FRIENDS = [direct("Анна", 9), direct("Борис", 8), direct("Вера", 7)];

/** What the server answers, by "METHOD /path/"; everything else succeeds with nothing. */
let answers: Record<string, () => Response | Promise<Response>>;
let requests: string[];

beforeEach(async () => {
  localStorage.clear();
  answers = { "GET /profiles/current/": () => Response.json({ id: ME, username: "Я", language: "ru" }) };
  requests = [];
  vi.stubGlobal("fetch", async (address: string, { method = "GET", body }: RequestInit = {}) => {
    // The path is decoded so that keys can be written with Cyrillic names, and it loses its "/api"
    // and its query: a GET of /api/chats/late-chat/participants/ looks up "GET
    // /chats/late-chat/participants/". The address must be absolute, or new URL throws.
    const request = `${method} ${decodeURI(new URL(address).pathname).replace("/api", "")}`;
    // Noted before the answer is awaited, so a test can see a request that is still pending. A
    // body follows after a space; without one nothing is appended.
    if (method !== "GET") requests.push([request, body].filter(Boolean).join(" "));
    // Answers are functions because the body of a Response can be read only once: a repeated
    // request needs a new one.
    return (await answers[request]?.()) ?? Response.json({});
  });
  // The height returns in Page and in the test that keeps the menu on the screen; change them
  // together.
  await page.viewport(390, 844);
});
afterEach(() => {
  cleanup();
  // Needed here as well as in the tests: one that fails halfway would leave its fake clock to the
  // next.
  vi.useRealTimers();
  vi.unstubAllGlobals();
  toasts.set([]);
});

type Calls = Pick<ChatListProps, "onSelectChat" | "onChatDeleted" | "onRefresh">;

/** As on the real page: the list draws what the store holds, a moment later. */
function Page(calls: Calls) {
  // The deferred value may lag one render behind the store, so the list must cope with chats that
  // are slightly old. The fixed height is what makes a long list scroll inside the page.
  return (
    <div style={{ height: 844 }}>
      <ChatList
        userId={ME}
        chats={useDeferredValue(useStore(chatList))}
        onOpenProfile={() => {}}
        onChatCreated={() => {}}
        ideabox={null}
        {...calls}
      />
    </div>
  );
}

function show(chats: readonly Chat[] = FRIENDS) {
  // Filled before the first render, so rows are there as soon as show() returns. It also replaces
  // the chats of the previous test, which afterEach leaves in the store.
  chatList.set(chats);
  const calls = { onSelectChat: vi.fn(), onChatDeleted: vi.fn(), onRefresh: vi.fn(async () => {}) };
  const view = render(<Page {...calls} />);
  return { ...calls, ...view, update: (next: readonly Chat[]) => act(() => chatList.set(next)) };
}

/**
 * The "!" is for the types only: a row that isn't drawn gives null, and the tests that scroll wait
 * for exactly that to end.
 */
const row = (name: string) => document.getElementById(`chat-row-${name}`)!;
/**
 * Ids of the drawn rows from top to bottom. The cut of 9 is the length of "chat-row-", so
 * "chat-row-n5" becomes "n5".
 */
const order = () =>
  [...document.querySelectorAll('[id^="chat-row-"]')].map(({ id }) => id.slice(9)).join(" ");
/** The buttons behind the rows that can be pressed now. */
const offered = () =>
  [...document.querySelectorAll<HTMLElement>("li > button:not([inert])")].map(({ ariaLabel }) => ariaLabel);
const toastTexts = () => toasts.get().map(({ text }) => text);
const answer = async (name: string) => userEvent.click(await screen.findByRole("button", { name }));

/** One finger, from the middle of an element by the given way. */
function touch(element: Element, { dx = 0, dy = 0, lifts = true } = {}) {
  // Measured once, before the first event: a row that slides along with the finger must not shift
  // the later points.
  const box = element.getBoundingClientRect();
  const send = (type: string, share: number) => {
    const clientX = box.x + box.width / 2 + dx * share;
    const clientY = box.y + box.height / 2 + dy * share;
    const finger = new Touch({ identifier: 1, target: element, clientX, clientY });
    // A lifted finger is no longer among the touches on the screen; it stays in changedTouches
    // alone.
    const touches = type === "touchend" ? [] : [finger];
    const init = {
      bubbles: true,
      cancelable: true,
      touches,
      targetTouches: touches,
      changedTouches: [finger],
    };
    // act applies the state changes of one event before the next is sent. `void` drops the boolean
    // of dispatchEvent, as act expects nothing or a promise.
    act(() => void element.dispatchEvent(new TouchEvent(type, init)));
  };
  send("touchstart", 0);
  // The way is covered in three moves, for dx -70 at -17.5, -35 and -70. Without a way no move is
  // sent, which keeps a long press still.
  if (dx || dy) for (const share of [0.25, 0.5, 1]) send("touchmove", share);
  if (lifts) send("touchend", 1);
  return { lift: () => send("touchend", 1) };
}

describe("a swipe", () => {
  it("to the left offers to delete, and asks once", async () => {
    const { onChatDeleted } = show();
    touch(row("Борис"), { dx: -70 });
    await answer("Удалить чат");
    await screen.findByText(/Переписка удалится у вас и у собеседника/);
    await answer("Удалить навсегда");
    await waitFor(() => expect(onChatDeleted).toHaveBeenCalledWith("Борис"));
    // The exact list shows that one answer was enough and that nothing was sent twice.
    expect(requests).toEqual(["DELETE /chats/Борис/"]);
    expect(toastTexts()).toEqual(["Чат удален"]);
  });

  it("to the right pins: the row moves at once, and back when the server refuses", async () => {
    // Does nothing until the request arrives and puts the real function here. That holds the reply
    // back while the early order of the rows is checked.
    let refuse = () => {};
    answers["POST /chats/Вера/pin/"] = () =>
      new Promise((resolve) => {
        refuse = () => resolve(Response.json({}, { status: 500 }));
      });
    show();
    touch(row("Вера"), { dx: 70 });
    await answer("Закрепить чат");
    expect(order()).toBe("Вера Анна Борис");
    // Must come before refuse(): called earlier, it would still be the empty function, and the
    // reply would never come.
    await waitFor(() => expect(requests).toHaveLength(1));
    refuse();
    await waitFor(() => expect(order()).toBe("Анна Борис Вера"));
    expect(toastTexts()).toEqual(["Не удалось закрепить"]);
  });

  it("pins for good: the row doesn't jump back once the server has agreed", async () => {
    let agree = () => {};
    answers["POST /chats/Вера/pin/"] = () =>
      new Promise((resolve) => {
        agree = () => resolve(Response.json({}));
      });
    const { onRefresh } = show();
    touch(row("Вера"), { dx: 70 });
    await answer("Закрепить чат");
    const orders = [order()];
    // Notes the order after changes to the page, so a row that jumps back for a moment is caught
    // even if the final order is right.
    const watcher = new MutationObserver(() => orders.push(order()));
    watcher.observe(document.body, { childList: true, subtree: true });
    await waitFor(() => expect(requests).toHaveLength(1));
    agree();
    await waitFor(() => expect(onRefresh).toHaveBeenCalled());
    // Leaves time for late redraws after the refresh; the Set below then folds equal orders into
    // one.
    await new Promise((resolve) => setTimeout(resolve, 100));
    watcher.disconnect();
    expect([...new Set(orders)]).toEqual(["Вера Анна Борис"]);
  });

  it("opens one row at a time; a tap on it only closes it", async () => {
    const { onSelectChat } = show();
    touch(row("Анна"), { dx: -70 });
    expect(offered()).toEqual(["Удалить чат"]);
    touch(row("Борис"), { dx: 70 });
    expect(offered()).toEqual(["Закрепить чат"]);
    // Only Date is faked, so the clock jumps a second ahead of the swipe while real timers run on.
    // The first tap then closes the open row, and the second, another second later, opens the
    // chat.
    vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 1000 });
    act(() => row("Борис").click());
    expect([offered(), onSelectChat.mock.calls]).toEqual([[], []]);
    vi.setSystemTime(Date.now() + 1000);
    act(() => row("Борис").click());
    expect(onSelectChat.mock.calls).toEqual([["Борис", "Борис", "direct"]]);
  });

  it("never offers to delete the Wall", () => {
    show([{ id: "w", kind: "wall" }, ...FRIENDS]);
    touch(row("w"), { dx: -70 });
    expect(offered()).toEqual([]);
  });
});

describe("a long press", () => {
  const press = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
  // Faked before the list is drawn, so that a timer started by the touch runs on the fake clock
  // and press() can finish it at once.
  beforeEach(() => vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] }));

  it("shows nothing that a blocked person wrote", async () => {
    const message = { sender_id: "x", content: "Как дела?", created_at: hour(9) };
    const messages = [
      { ...message, id: "1" },
      { ...message, id: "2", sender_id: "b", content: "Гадость" },
    ];
    answers["GET /messages/sync/"] = () => Response.json({ messages });
    answers["GET /blocks/"] = () => Response.json({ blocked: [{ id: "b" }] });
    show();
    touch(row("Борис"), { lifts: false });
    press(460);
    // Back to the real clock before waiting for replies, since nothing moves the fake one from
    // here on.
    vi.useRealTimers();
    await screen.findByText("Как дела?");
    // The harmless message was awaited first; otherwise this would also pass with nothing loaded.
    // It waits because the list of blocked people may arrive after the messages.
    await waitFor(() => expect(screen.queryByText("Гадость")).toBeNull());
  });

  it("lifts the row over its menu; lifting the finger is no tap", async () => {
    answers["GET /messages/sync/"] = () =>
      Response.json({ messages: [{ id: "1", sender_id: "x", content: "Как дела?", created_at: hour(9) }] });
    const { onSelectChat } = show();
    const finger = touch(row("Анна"), { lifts: false });
    press(460);
    vi.useRealTimers();
    const menu = await screen.findByRole("menu");
    finger.lift();
    // Events sent by a script bring no click of their own, so the one that a browser sends after a
    // touch is added by hand.
    act(() => row("Анна").click());
    expect(onSelectChat).not.toHaveBeenCalled();
    expect(
      within(menu)
        .getAllByRole("menuitem")
        .map(({ textContent }) => textContent),
    ).toEqual(["Закрепить", "Выключить уведомления", "Удалить чат"]);
    await userEvent.click(await screen.findByText("Как дела?"));
    expect(onSelectChat).toHaveBeenCalledWith("Анна", "Анна", "direct");
    expect(screen.queryByRole("menu")).toBeNull();
  });

  it("opens a menu that stays on the screen with text of double size", async () => {
    document.documentElement.style.fontSize = "200%";
    show();
    touch(row("Вера"), { lifts: false });
    press(460);
    vi.useRealTimers();
    const menu = await screen.findByRole("menu");
    const { bottom } = menu.getBoundingClientRect();
    const labels = within(menu).getAllByRole("menuitem");
    // A label whose text is wider than its box is cut off.
    const cut = labels.filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth);
    // Removed before the expectation, so that its failure doesn't leave the next tests with double
    // size.
    document.documentElement.style.removeProperty("font-size");
    expect([bottom <= 844, menu.scrollHeight - menu.clientHeight, cut]).toEqual([true, 0, []]);
  });

  it("ends when the finger moves", () => {
    const { container } = show();
    // The finger moves 11 pixels down in all, and then even a full second of holding opens no
    // menu.
    touch(row("Анна"), { dy: 11, lifts: false });
    press(1000);
    expect(container.ownerDocument.querySelector('[role="menu"]')).toBeNull();
  });
});

describe("the row's menu", () => {
  const openMenu = (name: string) => userEvent.click(row(name), { button: "right" });

  it("works by keyboard and gives the focus back", async () => {
    answers["POST /chats/Борис/mute/"] = () => Response.json({ muted: true, muted_until: null });
    const { onRefresh } = show();
    await openMenu("Борис");
    await screen.findByRole("menu");
    // Two steps down reach the entry for notifications, the right arrow opens its choices, and End
    // goes to the last of them, the one sent as "forever".
    await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowRight}{End}{Enter}");
    await waitFor(() => expect(onRefresh).toHaveBeenCalled());
    expect(requests).toEqual(['POST /chats/Борис/mute/ {"for":"forever"}']);
    await within(row("Борис")).findByRole("img", { name: "Без уведомлений" });
    // The focus must be on the row again, or the next arrow key would have no place to start from.
    expect(document.activeElement).toBe(row("Борис"));
    await userEvent.keyboard("{ArrowDown}");
    expect(document.activeElement).toBe(row("Вера"));
  });

  it("asks twice before it deletes", async () => {
    show();
    await openMenu("Анна");
    await userEvent.click(await screen.findByRole("menuitem", { name: "Удалить чат" }));
    await screen.findByText('Вы уверены, что хотите удалить чат "Анна"?');
    await answer("Да");
    await screen.findByRole("button", { name: "Удалить навсегда" });
    await answer("Отмена");
    // The first "Да" merely leads to the second question; cancelling there must leave the server
    // untouched.
    expect(requests).toEqual([]);
  });

  it.each([
    [{ kind: "group", is_group: true, name: "Поход" }, "Выйти из группы", "Вы вышли из группы"],
    [{ kind: "channel", is_group: true, name: "Поход" }, "Отписаться", "Вы отписались от канала"],
  ] as const)("leaves what belongs to somebody else: %j", async (fields, leave, done) => {
    // The creator is set last, over the default of direct(), which is the user: somebody else's
    // chat is left, not deleted.
    show([{ ...direct("x", 1), ...fields, creator: "p-x" }]);
    await openMenu("x");
    await userEvent.click(await screen.findByRole("menuitem", { name: leave }));
    // The same label stands in the menu and in the question. They don't get mixed up, because one
    // is looked up as a menuitem and the other as a button.
    await answer(leave);
    await waitFor(() => expect(toastTexts()).toEqual([done]));
  });
});

it("opens the pressed chat, also when the rows have moved under the finger", () => {
  const { onSelectChat, update } = show();
  fireEvent.pointerDown(row("Анна"));
  // Hour 12 is newer than Анна's 9, so the new chat takes the top place although it is last in the
  // array.
  update([...FRIENDS, direct("Глеб", 12)]);
  // the browser clicks whatever lies there now
  fireEvent.click(row("Глеб"), { detail: 1 });
  expect(onSelectChat.mock.calls).toEqual([["Анна", "Анна", "direct"]]);
});

// A key press makes a click without a pointerdown before it, so opening must not depend on a
// remembered press.
it("opens the focused chat by Enter and by the space bar", async () => {
  const { onSelectChat } = show();
  row("Анна").focus();
  await userEvent.keyboard("{Enter}");
  row("Борис").focus();
  await userEvent.keyboard(" ");
  expect(onSelectChat.mock.calls.map(([id]) => id)).toEqual(["Анна", "Борис"]);
});

it("opens no other chat for the second half of a double click, when the first has taken its row away", () => {
  const { onSelectChat, update } = show();
  const click = (name: string, clientY: number) => {
    fireEvent.pointerDown(row(name), { clientY });
    // A detail of 1 marks a click by pointer; one from the keyboard has 0.
    fireEvent.click(row(name), { detail: 1 });
  };
  click("Анна", 200);
  update(FRIENDS.slice(1)); // read: of the unread chats it is none any more
  // Same height as the click before, whose row has since gone: this counts as the second half of a
  // double click and opens nothing.
  click("Борис", 200);
  expect(onSelectChat.mock.calls).toEqual([["Анна", "Анна", "direct"]]);
  click("Вера", 260);
  expect(onSelectChat).toHaveBeenLastCalledWith("Вера", "Вера", "direct");
  // the list was scrolled in between, and another chat lies under the pointer
  click("Борис", 260);
  // Here the height is the same again, but Вера, clicked before, is still in the list, so the
  // click counts.
  expect(onSelectChat).toHaveBeenLastCalledWith("Борис", "Борис", "direct");
});

it("asks who is in a chat that doesn't say", async () => {
  const { participants: _, ...late } = direct("late-chat", 1);
  answers["GET /chats/late-chat/participants/"] = () => Response.json([me, { id: "g", username: "Гоша" }]);
  show([late]);
  // Until the reply comes, the row is named by the first eight characters of the id: "late-chat"
  // gives "late-cha...".
  expect(row("late-chat").textContent).toMatch(/^Чат late-cha\.\.\./);
  await waitFor(() => expect(row("late-chat").textContent).toMatch(/^Гоша/));
  expect(row("late-chat").textContent).toContain("Привет от late-chat");
});

it("shows an own message that waits to go out, until somebody has written since", () => {
  const { update } = show();
  const waiting = { id: "pending-1", text: "Где вы?", sender_id: ME, created_at: hour(10), read: false };
  act(() => waitingMessages.set(new Map([["Борис", waiting]])));
  expect(row("Борис").textContent).toContain("Вы: Где вы?");
  within(row("Борис")).getByRole("img", { name: "Отправляется" });
  expect(row("Анна").textContent).toContain("Привет от Анна");
  // The waiting message is from hour 10: it wins over Борис's message of hour 8, but not over this
  // one of hour 11.
  update([FRIENDS[0]!, direct("Борис", 11), FRIENDS[2]!]);
  expect(row("Борис").textContent).toContain("Привет от Борис");
  // afterEach doesn't empty this store, so it is done here.
  act(() => waitingMessages.set(new Map()));
});

it("shows its chats when the page was too low for any at first", async () => {
  const height = vi.spyOn(window, "innerHeight", "get").mockReturnValue(100);
  show();
  // The real height returns without a resize event, so the list has to find its room by other
  // means.
  height.mockRestore();
  for (const { id } of FRIENDS) await waitFor(() => expect(row(id)).toBeTruthy());
});

describe("a thousand chats", () => {
  // Each chat is an hour older than the one before, so n0 is on top, n999 at the bottom, and a
  // number tells a row's place.
  const MANY = Array.from({ length: 1000 }, (_, at) => direct(`n${at}`, -at));
  // Finds the area through n0, so it works only while the top of the list is drawn.
  const scroller = () => row("n0").closest<HTMLElement>(".overflow-y-auto")!;
  const drawn = () => document.querySelectorAll('[id^="chat-row-"]').length;

  it("are drawn as one scrolls, and the list comes back where it was left", async () => {
    const { unmount } = show(MANY);
    const area = scroller();
    expect(drawn()).toBeLessThan(50);
    const height = area.scrollHeight;
    area.scrollTop = 2000;
    await waitFor(() => expect(row("n30")).toBeTruthy());
    area.scrollTop = height;
    await waitFor(() => expect(row("n999")).toBeTruthy());
    // Rows that aren't drawn must take up their room; otherwise the height would change as others
    // are drawn.
    expect(area.scrollHeight).toBe(height);
    // A jump to the end has to replace the drawn part: stretching it would leave about a thousand
    // rows.
    expect(drawn()).toBeLessThan(70);
    area.scrollTop = 30_000;
    await waitFor(() => expect(row("n400")).toBeTruthy());
    const { top } = row("n400").getBoundingClientRect();

    unmount();
    show(MANY);
    // Checked without waiting: the kept position must be there with the first drawing, not after a
    // visible jump.
    expect(row("n400").getBoundingClientRect().top).toBe(top);
    expect(drawn()).toBeLessThan(50);
    // The position outlives the unmount, so the list goes back to the top for the next test, which
    // looks for n0.
    row("n400").closest(".overflow-y-auto")!.scrollTop = 0;
    await waitFor(() => expect(row("n0")).toBeTruthy());
  });

  it("hold what one reads while others rise past it, but never hide the newest", async () => {
    const { update } = show(MANY);
    const area = scroller();
    // Waits for the next frame and then for a task after it, so that work tied to scrolling and
    // drawing is done before anything is measured.
    const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    const risen = (at: number) => ({ ...MANY[at]!, last_message_at: hour(20) });
    // Scrolls until the upper edge of n0 is one pixel above the area's: barely scrolled still
    // counts as being at the top.
    area.scrollTop = row("n0").getBoundingClientRect().top - area.getBoundingClientRect().top + 1;
    await frame();
    const top = area.scrollTop;
    update(MANY.with(5, risen(5)));
    await frame();
    // The eight characters are exactly "n5 n0 n1". The scroll position stays, so the risen chat
    // comes into view.
    expect([area.scrollTop, order().slice(0, 8)]).toEqual([top, "n5 n0 n1"]);

    area.scrollTop = 600;
    await frame();
    const before = row("n9").getBoundingClientRect().top;
    // Built from MANY again, so n5 has to be raised once more or it would drop back. n500 comes
    // from below to above the view, and n9 must keep its place on the screen all the same.
    update(MANY.with(5, risen(5)).with(500, { ...risen(500), last_message_at: hour(21) }));
    await frame();
    expect(row("n9").getBoundingClientRect().top).toBe(before);
    // the first visible chat goes to the top, and the view doesn't go with it
    const first = order()
      .split(" ")
      .find((id) => row(id).getBoundingClientRect().top >= area.getBoundingClientRect().top)!;
    update(MANY.map((chat) => (chat.id === first ? { ...chat, last_message_at: hour(22) } : chat)));
    await frame();
    // Had the view followed the chat to the top, it would be near 0, about 600 away. Some shift is
    // allowed, as n5 and n500 return to their old places in the same update.
    expect(Math.abs(area.scrollTop - 600)).toBeLessThan(200);
    area.scrollTop = 0;
  });

  it("change one row with one event", async () => {
    const { update } = show(MANY);
    const changed = new Set<string>();
    const observer = new MutationObserver((changes) => {
      for (const { target, addedNodes, removedNodes } of changes) {
        for (const node of [target, ...addedNodes, ...removedNodes]) {
          // A text node has no closest(), so its parent is taken; a removed one may have none.
          const element = node instanceof Element ? node : node.parentElement;
          // The change lies inside a row, or the node is a wrapper that holds the row two levels
          // down, as when a whole entry is moved.
          const button =
            element?.closest('[id^="chat-row-"]') ??
            element?.querySelector(':scope > div > [id^="chat-row-"]');
          if (button) changed.add(button.id);
        }
      }
    });
    observer.observe(scroller(), { subtree: true, childList: true, characterData: true, attributes: true });
    // a message lifts the tenth chat to the top
    const news = { ...MANY[9]!, unread_count: 1, last_message_at: hour(20) };
    update(MANY.with(9, news));
    await waitFor(() => expect(order().startsWith("n9 n0 n1")).toBe(true));
    // The set only grows, so a neighbour that was redrawn even once would make this fail for good.
    await waitFor(() => expect([...changed]).toEqual(["chat-row-n9"]));
    observer.disconnect();
  });
});
