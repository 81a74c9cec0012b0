/*
 * Runs the whole chat page in a real browser and checks which chat window is visible, usable,
 * focused on by the server messages, or moving, mostly on a phone-sized viewport. Requests and the
 * socket are replaced by local answers, while the stores, the router and the animations are the
 * real ones. A test calls `enter` first, since that mounts the router and fills `go`; then it
 * changes the open chat through the store or navigates, and reads the result from the DOM. The
 * stores outlive a single render, so what a test opens is undone after it.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen } from "@testing-library/react";
import { BrowserRouter, Route, Routes, useNavigate } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { ChatWindow } from "@/components/conversation/window";
import { raise } from "@/platform/events";
import { FEED_READY_WAIT_MS, setNavAnimation } from "@/platform/motion";
import { openChat } from "@/stores/chats";
import { startLiveData } from "@/stores/live";
import { patchOwnProfile } from "@/stores/profile";
import { ChatPage } from ".";
import { showIdeabox } from "./opening";

const home = location.href;
const names = ["anna", "boris", "vera", "gosha"];
/**
 * Tests replace these two functions to decide when, or whether, an answer comes.
 */
let messagesOf: (chatId: string) => Promise<unknown[]>;
let ideabox: () => Promise<unknown>;
let stopData: () => void;

/**
 * Stands in for `fetch` and answers by path alone. Paths without a case get an empty object, so
 * unrelated requests of the page succeed.
 */
async function answer(address: string): Promise<Response> {
  const url = new URL(address);
  const member = (id: string) => ({ id, username: id });
  switch (url.pathname.replace("/api", "")) {
    case "/profiles/current/":
      return Response.json({ id: "me", username: "me" });
    case "/chats/":
      return Response.json(names.map((id) => ({ id, participants: [member("me"), member(id)] })));
    case "/ideabox/":
      return Response.json(await ideabox());
    case "/chats/saved/":
      return Response.json({ id: "saved", kind: "saved" });
    case "/wall/":
      return Response.json({ id: "wall", new_count: 0 });
    case "/messages/unread_count/":
      return Response.json({ unread_by_chat: {}, mention_by_chat: {} });
    case "/messages/sync/": {
      const messages = await messagesOf(url.searchParams.get("chat")!);
      return Response.json({ messages, deleted: [], authors: [], now: "2026", has_more: false });
    }
    default:
      return Response.json({});
  }
}

let viewed: Array<string | null>;
/**
 * Opens in a microtask, after the code that created it has had its turn to set `onopen`. Of what
 * is sent it records just the `viewing` messages, in order.
 */
class OpenSocket {
  readyState = 0;
  onopen = () => {};
  constructor() {
    queueMicrotask(() => {
      this.readyState = 1;
      this.onopen();
    });
  }
  send(text: string) {
    const { type, chat } = JSON.parse(text);
    if (type === "viewing") viewed.push(chat);
  }
  close() {}
}

// The stubs and the token have to be there before `startLiveData`, so that its first requests
// already meet them.
beforeEach(async () => {
  vi.stubGlobal("fetch", answer);
  vi.stubGlobal("WebSocket", OpenSocket);
  localStorage.setItem("access_token", "token");
  localStorage.setItem("velk:lang", "ru");
  messagesOf = async () => [];
  viewed = [];
  setNavAnimation("slide");
  await page.viewport(390, 844);
  await ChatWindow.prefetch(); // a chat waits only so long for its window
  stopData = startLiveData();
});
// The page is unmounted before the open chat and the address are reset, so these resets don't set
// off its effects. The stubs go last.
afterEach(() => {
  cleanup();
  stopData();
  openChat.set(null);
  localStorage.clear();
  history.replaceState(null, "", home);
  vi.unstubAllGlobals();
});

/**
 * Filled on each render of `Router`, which lets tests navigate from outside the component tree.
 */
let go: ReturnType<typeof useNavigate>;
function Router() {
  go = useNavigate();
  return (
    <Routes>
      <Route path="/chat" element={<ChatPage />} />
      <Route path="/saved" element={<ChatPage savedMode />} />
      <Route path="/wall" element={<ChatPage wallMode />} />
      <Route path="*" element={null} />
    </Routes>
  );
}

async function enter(path = "/chat", state?: object): Promise<void> {
  // Written in the shape that the router itself keeps in the history: `usr` is what the page
  // receives as its navigation state. The random key makes every entry a new one.
  history.replaceState({ usr: state, key: `entry-${Math.random()}`, idx: 0 }, "", path);
  render(
    <BrowserRouter>
      <Router />
    </BrowserRouter>,
  );
  await screen.findAllByRole("searchbox"); // navigation alone also stands there while nothing has come
}
const navigate = (path: string, state?: object) => act(async () => go(path, { state }));
const show = (id: string | null) => act(async () => openChat.set(id === null ? null : { id }));

const windowOf = (name: string) => document.querySelector<HTMLElement>(`section[aria-label="${name}"]`);
/** Whether somebody can see it and use it. */
const isUsable = (name: string) => {
  // Both checks are needed: a pane that slides away is still visible but already inert. A window
  // that doesn't exist counts as unusable.
  const found = windowOf(name);
  return found?.checkVisibility({ visibilityProperty: true }) === true && found.closest("[inert]") === null;
};
const paneX = (name: string) => Math.round(windowOf(name)!.getBoundingClientRect().x);
/** Without animations started by style sheets. */
const moving = () => document.getAnimations().filter((animation) => animation.constructor === Animation);
const frames = (count: number) =>
  act(async () => {
    for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame);
  });
/** Lets every animation come to its end; on a busy machine it may have done so by itself. */
async function endAnimations(): Promise<void> {
  const hasBegun = () => moving().every(({ playState }) => playState !== "paused");
  await vi.waitFor(() => expect(hasBegun()).toBe(true));
  await act(async () => {
    for (const animation of moving()) animation.finish();
  });
  await frames(3);
}

/** A chat waits for its messages however long a busy machine takes. */
function waitForMessagesOnly(): void {
  // Taken before the stub is set; the stub would otherwise call itself. A timer with exactly the
  // feed's waiting time is dropped, and all others run as usual.
  const { setTimeout } = window;
  vi.stubGlobal("setTimeout", (act: () => void, ms?: number) =>
    ms === FEED_READY_WAIT_MS ? 0 : setTimeout(act, ms),
  );
}

// The answer is held back, so the pane stands just past the right edge, at 390 on a 390 px screen,
// with its four animations paused. Delivering an empty list of messages is enough to start them.
// When closing, setting the time to 0 puts the pane back at its starting place, where it is seen
// at x 0 but can't be used any more.
it("brings a chat over the list once its messages are there, and takes it away again", async () => {
  waitForMessagesOnly();
  let deliver: ((messages: unknown[]) => void) | undefined;
  messagesOf = () =>
    new Promise((resolve) => {
      deliver = resolve;
    });
  await enter();
  await show("anna");
  const [pane] = moving().map(({ effect }) => (effect as KeyframeEffect).target!);
  expect(pane?.getBoundingClientRect().x).toBe(390);
  expect(moving().map(({ playState }) => playState)).toEqual(Array(4).fill("paused"));

  await vi.waitFor(() => expect(deliver).toBeTruthy());
  await act(async () => deliver!([]));
  await endAnimations();
  expect([paneX("anna"), isUsable("anna"), moving().length]).toEqual([0, true, 0]);
  // the bar at the bottom went with the list
  expect(screen.queryAllByRole("navigation")).toHaveLength(0);

  await show(null);
  // it has begun to move by now
  for (const animation of moving()) animation.currentTime = 0;
  expect([isUsable("anna"), paneX("anna")]).toEqual([false, 0]);
  await endAnimations();
  expect([windowOf("anna")!.checkVisibility({ visibilityProperty: true }), moving().length]).toEqual([
    false,
    0,
  ]);
  expect(screen.queryAllByRole("navigation")).toHaveLength(1);
});

// From the second opening on, messages never arrive. The kept window moves nevertheless, which
// shows that it doesn't wait for them. Opening boris during the closing of anna must leave anna
// unusable at once.
it("starts at once for a kept chat, and ends a closing that is overtaken", async () => {
  await enter();
  await show("anna");
  await endAnimations();
  await show(null);
  await endAnimations();
  messagesOf = () => new Promise(() => {});
  await show("anna");
  expect(moving().map(({ playState }) => playState)).not.toContain("paused");
  await endAnimations();
  await show(null);
  await show("boris");
  expect([isUsable("anna"), isUsable("boris")]).toEqual([false, true]);
});

// `cleanup` unmounts the page while the store keeps the open chat, so the second render has to
// find it there. Going to another route is what clears it.
it("keeps the chat open while it is built anew in another language, until it is left", async () => {
  await enter();
  await show("anna");
  cleanup();
  render(
    <BrowserRouter>
      <Router />
    </BrowserRouter>,
  );
  await vi.waitFor(() => expect(isUsable("anna")).toBe(true));
  await navigate("/music");
  expect(openChat.get()).toBeNull();
});

// Four chats are opened in turn, so anna, the oldest, loses her window and the other three stay.
it("keeps the windows of the last three chats", async () => {
  await enter();
  const first: Array<HTMLElement | null> = [];
  for (const name of names) {
    await show(name);
    await vi.waitFor(() => expect(windowOf(name)).toBeTruthy());
    first.push(windowOf(name));
  }
  expect(names.map((name) => [windowOf(name) !== null, isUsable(name)])).toEqual([
    [false, false],
    [true, false],
    [true, false],
    [true, true],
  ]);
  await show("boris");
  // Compares the elements themselves: a rebuilt window would have lost its scroll position and its
  // draft of the screen.
  expect(names.slice(1).map(windowOf)).toEqual(first.slice(1));
  expect(isUsable("boris")).toBe(true);
});

/**
 * `touches` holds the fingers still on the screen, so it is empty at the end, and the lifted
 * finger is found in `changedTouches` alone.
 */
function touch(type: string, x: number, y = 400): void {
  const target = windowOf("anna")!;
  const finger = new Touch({ identifier: 1, target, clientX: x, clientY: y });
  const touches = type === "touchend" ? [] : [finger];
  target.dispatchEvent(new TouchEvent(type, { touches, changedTouches: [finger], bubbles: true }));
}

// Neither a start at x 30 nor a drag that goes 50 px across and 200 px down moves the pane. From x
// 10 to 110 it follows by exactly 100 px. After a rest of 20 frames the finger has hardly any
// speed, and its 101 px of 390 aren't enough to close. A drag of 190 px is.
it("follows a finger from the edge, and closes when it went far enough", async () => {
  await enter();
  await show("anna");
  await endAnimations();
  const swipe = (from: number, to: number, y = 400) =>
    act(async () => {
      touch("touchstart", from);
      touch("touchmove", to, y);
    });

  await swipe(30, 300);
  await act(async () => touch("touchend", 300));
  await swipe(10, 60, 600);
  expect([moving().length, paneX("anna")]).toEqual([0, 0]);

  await swipe(10, 110);
  expect(paneX("anna")).toBe(100);
  // a slow end
  await frames(20);
  await act(async () => {
    touch("touchmove", 111);
    touch("touchend", 111);
  });
  await endAnimations();
  expect([openChat.get()?.id, paneX("anna")]).toEqual(["anna", 0]);

  await swipe(10, 200);
  await act(async () => touch("touchend", 200));
  await endAnimations();
  expect([openChat.get(), isUsable("anna"), moving().length]).toEqual([null, false, 0]);
});

// Just the last two messages are compared, since others may have been sent while the page started.
it("tells the server which chat is looked at", async () => {
  await enter();
  await show("anna");
  await show(null);
  expect(viewed.slice(-2)).toEqual(["anna", null]);
});

it("takes the back action while a chat is open", async () => {
  await enter();
  // `raise` returns true when no listener prevented the event, which means that the back action is
  // left to its default.
  const goesOn = async () => {
    let isFree = false;
    await act(async () => {
      isFree = raise("velk:back");
    });
    return isFree;
  };
  expect(await goesOn()).toBe(true);
  await show("anna");
  // The array is evaluated from left to right, so the store is read after the back action has run.
  expect([await goesOn(), openChat.get()]).toEqual([false, null]);
  await navigate("/saved");
  expect(await goesOn()).toBe(true);
});

// The history entry still carries vera in its state when one comes back to it. The chat was closed
// before leaving, so neither that state nor the chat left behind may open it again. A new
// navigation with another name works as the first did.
it("opens the chat that a navigation names, once", async () => {
  await enter("/chat", { chatId: "vera" });
  await vi.waitFor(() => expect(isUsable("vera")).toBe(true));
  await show(null);
  await navigate("/music");
  await act(async () => history.back());
  await screen.findAllByRole("navigation");
  await frames(5);
  expect(openChat.get()).toBeNull();

  await navigate("/chat", { chatId: "gosha" });
  expect(openChat.get()?.id).toBe("gosha");
});

// Going back restores vera without any animation. A new navigation to the same path is a fresh
// visit and shows the list.
it("stands in the chat again when one goes back from where it led to", async () => {
  await enter();
  await show("vera");
  await navigate("/music");
  await act(async () => history.back());
  await vi.waitFor(() => expect(isUsable("vera")).toBe(true));
  expect(moving()).toEqual([]);

  await navigate("/music");
  await navigate("/chat");
  expect(openChat.get()).toBeNull();
});

// The second call starts with anna still open from the first. An open chat therefore doesn't hold
// the ideabox back; a chat picked during the loading does.
it("opens what took long to load only where nothing else was picked meanwhile", async () => {
  let deliver = (_: unknown) => {};
  ideabox = () =>
    new Promise((resolve) => {
      deliver = resolve;
    });
  await enter();
  const openIdeabox = async (meanwhile: () => Promise<void>) => {
    const opening = showIdeabox();
    await meanwhile();
    await act(async () => {
      deliver({ id: "ideas", kind: "ideabox" });
      await opening;
    });
    return openChat.get()?.id;
  };
  expect(await openIdeabox(() => show("anna"))).toBe("anna");
  expect(await openIdeabox(() => frames(1))).toBe("ideas");
});

// The token is checked when the page mounts, so the test leaves the page, removes the token and
// comes back.
it("leads whoever isn't signed in to the sign-in page", async () => {
  await enter();
  await navigate("/music");
  localStorage.removeItem("access_token");
  await navigate("/chat");
  await vi.waitFor(() => expect(location.pathname).toBe("/auth"));
});

// The saved section must be the very same element after the detour over the list, merely hidden in
// between.
it("closes the chat when another section comes, and keeps the sections", async () => {
  await enter();
  await show("anna");
  await navigate("/saved");
  await vi.waitFor(() => expect(isUsable("Избранное")).toBe(true));
  expect(openChat.get()).toBeNull();
  const saved = windowOf("Избранное");
  await navigate("/chat");
  expect([isUsable("anna"), isUsable("Избранное")]).toEqual([false, false]);
  await navigate("/saved");
  expect(windowOf("Избранное")).toBe(saved);
});

// On the wide screen one pane serves all sections. Leaving /wall for /chat keeps anna, who was
// picked there, but closes the Wall itself and shows the text of the empty pane.
it("opens the Wall beside the list as soon as it is known, but not over a chat that was picked", async () => {
  await page.viewport(1280, 800);
  await enter("/wall");
  await vi.waitFor(() => expect(isUsable("Стена")).toBe(true));
  await show("anna");
  await navigate("/chat");
  expect(isUsable("anna")).toBe(true);
  await navigate("/wall");
  await vi.waitFor(() => expect(isUsable("Стена")).toBe(true));
  await navigate("/chat");
  expect(openChat.get()).toBeNull();
  expect(screen.getByText("Выберите чат")).toBeTruthy();
});

// The stubbed profile has no such field at all, and that doesn't bring up the dialog; an explicit
// null does.
it("asks for the terms when they are known to be missing", async () => {
  await enter();
  const gate = () => document.querySelector("[role=dialog]");
  expect(gate()).toBeNull();
  await act(async () => patchOwnProfile({ terms_accepted_at: null }));
  await vi.waitFor(() => expect(gate()).toBeTruthy());
  await act(async () => patchOwnProfile({ terms_accepted_at: "2026" }));
  expect(gate()).toBeNull();
});
