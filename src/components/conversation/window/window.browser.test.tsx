/*
 * Draws the conversation window, its overlays and the header's title in a real browser, with the
 * network replaced by a table of replies. Before each test the profile, the chat list and the
 * replies are set anew; a test adds to them what it needs. The tests then look at what reaches the
 * page and the shared stores: roles and names, CSS variables, the player's open chat and the list
 * of overlays.
 */
import { createWindowState } from "@/components/conversation/state";
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { backPreCheck } from "@/platform/viewport";
import type { Chat } from "@/server/api/records";
import { setBlockedLocal } from "@/stores/blocked";
import { chatList } from "@/stores/chats";
import { getPlayerState } from "@/stores/player";
import { ownProfile } from "@/stores/profile";
import ChatWindow from "./ChatWindow";
import { LiquidText } from "./header/LiquidText";
import { OverlayHost } from "./OverlayHost";

const me = { id: "me", username: "Аня" };
const boris = { id: "boris", username: "Борис", is_online: true };
const talk: Chat = { id: "talk", kind: "direct", participants: [me, boris] };
/**
 * Replies by method and path, such as "GET /blocks/". A test may add its own before it draws
 * anything.
 */
let replies: Record<string, () => unknown>;

beforeEach(async () => {
  localStorage.setItem("access_token", "token");
  localStorage.setItem("velk:lang", "ru");
  replies = {
    "GET /messages/sync/": () => ({ messages: [], deleted: [], authors: [], now: "2026", has_more: false }),
    "GET /blocks/": () => [],
  };
  vi.stubGlobal("fetch", async (address: string, init: RequestInit = {}) => {
    const path = new URL(address).pathname.replace("/api", "");
    // The reply is awaited, so a test can hold a request open by returning a promise. A request
    // without an entry gets an empty object.
    const reply = await replies[`${init.method ?? "GET"} ${path}`]?.();
    return Response.json(reply ?? {});
  });
  ownProfile.set(me);
  chatList.set([talk]);
  await page.viewport(1280, 800);
});
afterEach(() => {
  cleanup();
  localStorage.clear();
  vi.unstubAllGlobals();
});

/**
 * The key is the chat's id, so a rerender with the same chats changes `active` on windows that
 * stay mounted instead of making new ones.
 */
const open = (...windows: Array<{ chatId: string; active: boolean }>) => (
  <MemoryRouter>
    {windows.map((props) => (
      <div key={props.chatId} className="fixed inset-0">
        <ChatWindow {...props} />
      </div>
    ))}
  </MemoryRouter>
);
/**
 * Empty when no window has set it.
 */
const playerTop = () => document.documentElement.style.getPropertyValue("--player-top");

it("lets the window that one looks at speak for the chat, whichever came first", async () => {
  chatList.set([talk, { ...talk, id: "other" }]);
  // The hidden window comes first in the tree and the active one second; after the swap below it
  // is the other way round, so neither order may decide who speaks for the chat.
  const { rerender } = render(open({ chatId: "other", active: false }, { chatId: "talk", active: true }));
  await waitFor(() => expect(playerTop()).toBe("85px"));
  expect(getPlayerState().openChat).toBe("talk");
  // One window takes over in the same update in which the other lets go. The one that goes must
  // not wipe what its successor has set.
  rerender(open({ chatId: "other", active: true }, { chatId: "talk", active: false }));
  await waitFor(() => expect(playerTop()).toBe("85px"));
  expect(getPlayerState().openChat).toBe("other");
  // With no window left, both the style and the player's open chat have to be cleared.
  rerender(open());
  await waitFor(() => expect(playerTop()).toBe(""));
  expect(getPlayerState().openChat).toBeNull();
});

it("gives the field back once the other person is unblocked", async () => {
  setBlockedLocal("boris", true);
  render(open({ chatId: "talk", active: true }));
  const unblock = screen.getByRole("button", { name: "Разблокировать" });
  expect(screen.queryByRole("textbox")).toBeNull();
  // the line stands below the feed: no room for a floating field
  const room = unblock.closest("section")!;
  // The variable is set on the window's own section. It has this value while the unblock line
  // stands there and is gone once the field is back.
  expect(room.style.getPropertyValue("--compose-h")).toBe("12px");
  await userEvent.click(unblock);
  expect(await screen.findByRole("textbox", { name: "Сообщение" })).toBeTruthy();
  expect(room.style.getPropertyValue("--compose-h")).toBe("");
});

it("gives a group without a picture the shape that pictures have", async () => {
  const dacha: Chat = { id: "dacha", kind: "group", is_group: true, name: "Дача" };
  const picture = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";
  chatList.set([dacha, { ...dacha, id: "lake", avatar_url: picture }]);
  // Draws one chat alone and returns the corner radius of the element in its header that matches
  // `sign`.
  const cornersIn = async (chatId: string, sign: string) => {
    const { container, unmount } = render(open({ chatId, active: true }));
    // a picture may come from the cache a moment later
    await waitFor(() => expect(container.querySelector(`header ${sign}`)).not.toBeNull());
    // The radius is taken out as a string before unmounting, because a computed style is live and
    // has nothing to tell about an element that has left the page.
    const { borderRadius } = getComputedStyle(container.querySelector(`header ${sign}`)!);
    unmount();
    return borderRadius;
  };
  // Compares the two radii with each other and not with a fixed value, so a new design may change
  // the shape as long as both follow it.
  expect(await cornersIn("dacha", "span:has(> .lucide-users)")).toBe(await cornersIn("lake", "img"));
});

it("keeps the question about a secret chat open while its keys are made", async () => {
  let answer: ((reply: unknown) => void) | undefined;
  // This reply stays pending until the test calls `answer`, which holds the dialog in the state
  // where it makes the keys.
  replies["POST /secret-chats/"] = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  // The state is made here and not by a window, so that the test can open the overlay and count
  // what is open.
  const state = createWindowState("talk");
  render(
    <MemoryRouter>
      <OverlayHost state={state} />
    </MemoryRouter>,
  );
  await act(async () => state.open({ kind: "create-secret-chat" }));
  await userEvent.click(screen.getByRole("button", { name: "Понятно, создать секретный чат" }));
  await screen.findByRole("button", { name: "Создаю ключи…" });
  // Going back while the request runs must leave the question where it is.
  await act(async () => backPreCheck());
  expect(state.overlays.get()).toHaveLength(1);
  // The button changes its name before the request is necessarily sent, and `answer` exists only
  // once it has been.
  await waitFor(() => expect(answer).toBeTruthy());
  // After an error the button has its first name again, and from then on going back closes the
  // question.
  await act(async () => answer!({ error: "Нельзя" }));
  await screen.findByRole("button", { name: "Понятно, создать секретный чат" });
  await act(async () => backPreCheck());
  expect(state.overlays.get()).toHaveLength(0);
});

it("melts only the last two of several titles into each other", async () => {
  const { container, rerender } = render(<LiquidText text="Дача" />);
  rerender(<LiquidText text="Дом" />);
  // The third title arrives while the first two may still be melting: the first has to drop out at
  // once, and the second becomes the one that fades.
  rerender(<LiquidText text="Двор" />);
  const texts = () => [...container.querySelectorAll("span > span")].map(({ textContent }) => textContent);
  expect(texts()).toEqual(["Дом", "Двор"]);
  await waitFor(() => expect(container.textContent).toBe("Двор"));
});
