/*
 * Browser tests for the reaction bar, the picker, and the way from the sheet to the quick reaction
 * page and back. Requests are answered by a stubbed fetch whose pack list each test can change
 * through `packs`. The stores live outside the components, so they are reset after each test, or
 * one test's packs and choice would show up in the next.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { lendNavigator } from "@/platform/links";
import type { ReactionEntry } from "@/server/api/records";
import { toggleReactionLocal } from "@/stores/reactions";
import { getQuickReaction, setQuickReaction } from "@/stores/settings";
import { emojiPacks } from "@/stores/stickers";
import { ReactionBar } from ".";
import ProfileQuickReaction from "./ProfileQuickReaction";
import { ReactionPicker } from "./ReactionPicker";
import ReactionSheet from "./ReactionSheet";

const fox = { id: "7", file_url: "/media/fox.svg", emoji: "🦊", repaint: false };
/**
 * Null makes the request for the packs fail with status 400.
 */
let packs: unknown[] | null;

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  packs = [{ pack: { id: "p", name: "Звери", kind: "emoji" } }];
  const { fetch } = globalThis;
  // The first match answers. Other API calls get an empty object, and the rest, such as files the
  // page itself needs, go to the real fetch.
  vi.stubGlobal("fetch", async (url: string, options?: RequestInit) => {
    if (/my_packs/.test(url)) return Response.json(packs, { status: packs ? 200 : 400 });
    if (/\/stickers\//.test(url)) return Response.json([fox]);
    return /\/api\//.test(url) ? Response.json({}) : fetch(url, options);
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  emojiPacks.set([]);
  // `cleanup` only unmounts components; the quick reaction has to be put back by hand.
  setQuickReaction(null, { sync: false });
});

/**
 * Sums up each chip as its name and the digits in it. A count of 1 isn't drawn, so such a chip
 * gives just "👍", while a count of 3 gives "🔥3".
 */
const chips = () =>
  screen
    .getAllByRole("button")
    .map((chip) => `${chip.getAttribute("aria-label")}${chip.textContent?.replace(/\D/g, "")}`);

const Chat = () => <p>чат {(useLocation().state as { chatId: string }).chatId}</p>;

/**
 * Holds the list as a real message would, so that presses change the counts, and reports any press
 * that gets past the bar.
 */
function Message({ first, onPress }: { first: ReactionEntry[]; onPress: () => void }) {
  const [reactions, setReactions] = useState(first);
  return (
    // biome-ignore lint/a11y: stands for a message that hears presses
    <div onClick={onPress} onDoubleClick={onPress} onPointerDown={onPress}>
      <ReactionBar
        reactions={reactions}
        onToggle={(key) => setReactions(toggleReactionLocal(reactions, { key }))}
      />
    </div>
  );
}

it("shows who reacted, and takes presses as its own, double ones too", async () => {
  const press = vi.fn();
  // not what moves right now: on a busy machine it is over by then
  const animate = vi.spyOn(Element.prototype, "animate");
  // Counts the `animate` calls made on this very chip; `contexts` holds the `this` of each call.
  const pops = (chip?: HTMLElement) => animate.mock.contexts.filter((element) => element === chip).length;
  render(
    <Message
      first={[
        { emoji: "🔥", count: 3 },
        { emoji: "👍", count: 1, mine: true },
      ]}
      onPress={press}
    />,
  );
  expect(chips()).toEqual(["🔥3", "👍"]);
  const [fire, thumb] = screen.getAllByRole("button");
  expect([fire?.ariaPressed, thumb?.ariaPressed]).toEqual(["false", "true"]);
  await userEvent.click(fire!);
  expect(pops(fire)).toBe(1);
  // Two presses cancel out: the count goes from 4 to 3 and back to 4.
  await userEvent.dblClick(fire!);
  await userEvent.click(thumb!);
  // The thumb was already the user's own, so the press takes it away, and taking away doesn't pop.
  expect(pops(thumb)).toBe(0);
  // The thumb's only vote was the user's, so its chip is gone altogether.
  expect(chips()).toEqual(["🔥4"]);
  expect(press).not.toHaveBeenCalled();
  animate.mockRestore();
});

it("offers the standard reactions, then those of the user's packs", async () => {
  const pick = vi.fn();
  const { unmount } = render(<ReactionPicker onPick={pick} />);
  // Counted before the packs arrive: twelve standard reactions and the button that shows more. The
  // row of tabs is absent or invisible at this point, so its chips don't count.
  expect(screen.getAllByRole("button")).toHaveLength(13);
  await userEvent.click(screen.getByRole("button", { name: "Ещё реакции" }));
  await userEvent.click(screen.getByRole("button", { name: "Интересно" }));
  // Waits, since the pack comes with the stubbed answer.
  await userEvent.click(await screen.findByRole("button", { name: "🦊" }));
  // The fox has `repaint: false`, which must be left out of the pick.
  expect(pick.mock.calls).toEqual([
    ["⭐", { key: "⭐", emoji: "⭐" }],
    ["ce:7", { key: "ce:7", emoji: "🦊", custom: { url: fox.file_url } }],
  ]);
  // The tab is the button of that name; the pack's heading isn't one.
  await userEvent.click(screen.getByRole("button", { name: "Звери" }));
  expect(screen.queryByRole("button", { name: "Лайк" })).toBeNull();
  unmount();

  // known packs show before the answer; the chosen reaction is one of the last eight, so all are shown
  packs = null;
  render(<ReactionPicker onPick={pick} selectedKey="⭐" />);
  // Looked up without waiting: the new picker must take the fox from the store, as its own request
  // is going to fail.
  expect(screen.getByRole("button", { name: "🦊" })).toBeTruthy();
  expect(screen.getByRole("button", { name: "Интересно" }).ariaPressed).toBe("true");
});

it("leads from the sheet to choosing the quick reaction, and back to the chat", async () => {
  const asked: unknown[] = [];
  // Stands in for the app's navigator and records where the sheet wants to go, until `takeBack` is
  // called.
  const takeBack = lendNavigator((path, { state }) => asked.push([path, state]));
  const close = vi.fn();
  const returnTo = { path: "/chat", state: { chatId: "c" } };
  const { unmount } = render(<ReactionSheet open onPick={() => {}} onClose={close} returnTo={returnTo} />);
  await userEvent.click(screen.getByRole("button", { name: /Двойной тап ставит/ }));
  expect([close.mock.calls.length, asked]).toEqual([1, [["/profile/reactions", { returnTo }]]]);
  takeBack();
  unmount();

  // The page is mounted with the same state that the sheet has just sent, which joins the two
  // halves of the way.
  render(
    <MemoryRouter initialEntries={[{ pathname: "/profile/reactions", state: { returnTo } }]}>
      <Routes>
        <Route path="/profile/reactions" element={<ProfileQuickReaction />} />
        <Route path="/chat" element={<Chat />} />
      </Routes>
    </MemoryRouter>,
  );
  await userEvent.click(screen.getByRole("button", { name: "Огонь" }));
  expect(getQuickReaction()).toEqual({ key: "🔥", emoji: "🔥" });
  // The buttons carry this word only as a label, so the text found is that of the card on top.
  await screen.findByText("Огонь");
  await userEvent.click(await screen.findByRole("button", { name: "🦊" }));
  await waitFor(() => expect(getQuickReaction().custom).toEqual({ url: fox.file_url }));
  await userEvent.click(screen.getByRole("button", { name: "Назад" }));
  // Shows that both the path and the chat's state survived the round trip.
  await screen.findByText("чат c");
});
