/*
 * Renders the whole client in a browser with a played phone and a stubbed server, and checks where
 * events from outside lead it. The phone's plugins are put on the global object before the
 * client's modules load. Events go in through phone.tell, raise and setLanguage, and the results
 * are read from the address, the history state, the headings and the dialogs. The tests share one
 * page, one module state and one phone, so storage, fetch and address are set anew around each
 * test.
 */
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { PhonePlugins } from "@/platform/host";

/** A phone that the test plays: what it was asked, and what it reports. */
const phone = vi.hoisted(() => {
  // One listener for each event type, whichever plugin it was added through: a later one replaces
  // the earlier, so after a new render tell() reaches the newest.
  const listeners: Record<string, (event: never) => void> = {};
  const addListener = async (type: string, listener: (event: never) => void) => {
    listeners[type] = listener;
    return { remove: () => {} };
  };
  // Tests and plugin hold this same object, so it is changed in place and never replaced.
  const inbox = { items: [] as object[], text: "" };
  const plugins = {
    App: { addListener, getLaunchUrl: async () => ({ url: "velkox://t/7" }) },
    FirebaseMessaging: { addListener },
    StatusBar: { setOverlaysWebView: async () => {}, setStyle: async () => {} },
    ShareInbox: {
      // A shallow copy: clear() puts a new array and text into the inbox, and what was taken
      // before keeps its items.
      take: async () => ({ ...inbox }),
      clear: async () => void Object.assign(inbox, { items: [], text: "" }),
    },
  };
  // This runs inside vi.hoisted, so ahead of the imports: a module that looks for the phone while
  // loading already finds it.
  Object.assign(globalThis, {
    CapacitorCustomPlatform: { name: "android", plugins: plugins as unknown as PhonePlugins },
  });
  return {
    inbox,
    // An event that nobody listens to is dropped without an error.
    tell: (type: string, event: object) => listeners[type]?.(event as never),
  };
});

import { raise } from "@/platform/events";
import { loadDictionary, setLanguage } from "@/platform/i18n";
import { takeSharedPayload } from "@/platform/share";
import { ownProfile } from "@/stores/profile";
import { App } from "./App";

const home = location.href;
const ready = vi.fn();
// Added before the first render, so that no event is missed.
window.addEventListener("velk:ready", ready);

beforeEach(() => {
  setLanguage("ru");
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  const chats = [{ id: "42", kind: "channel", name: "Новости", participants: [] }];
  const own = { id: "42", name: "Новости", my_role: "owner" };
  // Replies by the address alone. Paths on the page's own host and blobs are answered first,
  // because new URL() throws on a bare path. Channel 42 is in both lists, once as a chat and once
  // as the user's own; other requests get an empty object.
  vi.stubGlobal("fetch", async (url: string) => {
    if (url.startsWith("/") || url.startsWith("blob:")) return new Response("picture");
    const { pathname } = new URL(url);
    if (pathname.endsWith("/chats/")) return Response.json(chats);
    return Response.json(pathname.endsWith("/channels/") ? { channels: [own] } : {});
  });
});
// Unmounts while fetch is still stubbed, then gives the test page its own address back.
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  history.replaceState(null, "", home);
});

const path = () => location.pathname + location.search + location.hash;
const heading = () => screen.getByRole("heading", { level: 1 }).textContent;

it("follows what comes from outside, each once", async () => {
  sessionStorage.clear(); // the app has just been opened
  history.replaceState(null, "", "/");
  render(<App />);
  await waitFor(() => expect(path()).toBe("/t/7"));

  act(() => phone.tell("appUrlOpen", { url: "https://ovk.example/kt/5#key" }));
  await waitFor(() => expect(path()).toBe("/kt/5#key"));
  // Two leading slashes would name another host to a browser. The client must still be on its own
  // address to follow the next path.
  act(() => void raise("velk:navigate", "//evil.example"));
  act(() => void raise("velk:navigate", "/stp/9"));
  await waitFor(() => expect(path()).toBe("/stp/9"));

  // Makes 7 the id of the wall: the tap with chat_id 7 is expected at /wall, the one with 42 in
  // the chat.
  localStorage.setItem("cache_wall", '{"id":"7"}');
  const tap = (data?: object) =>
    act(() => phone.tell("notificationActionPerformed", { notification: { data } }));
  // The last row carries no data and expects the address and state that the row before it left.
  for (const [data, target, state] of [
    [{ kind: "pet" }, "/profile", undefined],
    [{ chat_id: 7 }, "/wall", undefined],
    [{ chat_id: 42 }, "/chat", { chatId: "42" }],
    [undefined, "/chat", { chatId: "42" }],
  ] as const) {
    tap(data);
    await waitFor(() => expect(path()).toBe(target));
    // The router keeps a navigation's state under usr in history.state; a null there counts as
    // none.
    expect(history.state.usr ?? undefined).toEqual(state);
  }

  // everything is built anew, but the page started only once
  act(() => void raise("velk:navigate", "/music"));
  act(() => setLanguage("en"));
  await waitFor(() => expect(heading()).toBe("Music"));
  act(() => setLanguage("ru"));
  await waitFor(() => expect(heading()).toBe("Музыка"));
  expect(path()).toBe("/music");
  // The mock is never cleared and App's flag lives as long as its module, so two changes of
  // language must not add a second call.
  expect(ready).toHaveBeenCalledTimes(1);
});

it("leaves the focus at its place when the language changes", async () => {
  history.replaceState(null, "", "/music");
  render(<App />);
  (await screen.findByRole("link", { name: "Избранное" })).focus();
  // Loaded beforehand, so that the English link can be expected right after act(), without
  // waiting.
  await loadDictionary("en");
  act(() => setLanguage("en"));
  // The link is a new element, since the screens are built anew under another key: focus has to be
  // carried over to it.
  expect(document.activeElement).toBe(screen.getByRole("link", { name: "Saved" }));
});

it("asks where shared content goes, also after a change of language and of screen", async () => {
  localStorage.removeItem("access_token");
  history.replaceState(null, "", "/auth");
  render(<App />);
  Object.assign(phone.inbox, {
    items: [{ path: "/a.png", name: "a.png", type: "image/png" }],
    text: "Смотри",
  });
  act(() => phone.tell("appUrlOpen", { url: "velkox://share" }));
  // An empty inbox shows that the client has taken the content. Nobody is signed in yet, so no
  // dialog may ask about it.
  await waitFor(() => expect(phone.inbox.items).toEqual([]));
  expect(screen.queryByRole("dialog")).toBeNull();

  // The language changes between taking and asking, which rebuilds the picker: the content must
  // outlive it.
  act(() => setLanguage("en"));
  localStorage.setItem("access_token", "token");
  ownProfile.set({ id: "1", username: "anna" });
  act(() => void raise("velk:navigate", "/music"));
  await screen.findByRole("dialog", { name: "Send file" });
  act(() => setLanguage("ru"));
  await screen.findByRole("dialog", { name: "Отправить файл" });
  const channel = await screen.findByRole("button", { name: "Новости" });
  const steps = vi.spyOn(history, "pushState");
  act(() => channel.click());

  const usr = { chatId: "42", title: "Новости", kind: "channel" };
  await waitFor(() => expect(steps).toHaveBeenCalledWith(expect.objectContaining({ usr }), "", "/chat"));
  // Asking for another chat gives nothing and leaves the payload for 42, which can then be taken
  // once.
  expect(takeSharedPayload("41")).toBeNull();
  const payload = takeSharedPayload("42");
  expect(payload).toMatchObject({ text: "Смотри", files: [{ name: "a.png", type: "image/png" }] });
  expect(takeSharedPayload("42")).toBeNull();
});
