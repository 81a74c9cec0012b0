/*
 * Tests what can be done with a message: selecting and quoting text, the long-press menu, the list
 * of readers, and playing voice messages. Most tests render one component with spies or a replaced
 * `fetch` and look at what the user would see. The one about playing calls `play` on a window
 * state without rendering and reads the shared player's queue. Buttons are looked up by their
 * Russian names, so the language is set before each test.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { createWindowState } from "@/components/conversation/state";
import { setLanguage } from "@/platform/i18n";
import { currentTrack, getPlayerState, stopPlayer } from "@/stores/player";
import { play } from "./doing/playing";
import { MessageLongPressMenu } from "./menu/MessageLongPressMenu";
import SelectText, { SelectTextSheet } from "./sheets/SelectText";
import { MessageViewersSheet } from "./sheets/Viewers";

beforeEach(() => setLanguage("ru"));
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

const button = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });

/**
 * Sets a real document selection inside the element's first child, which must be a text node; the
 * offsets count characters, with `to` left out.
 */
function selectIn(element: Element, from: number, to: number): void {
  const text = element.firstChild!;
  document.getSelection()?.setBaseAndExtent(text, from, text, to);
}

it("quotes what is selected in the text and nothing beside it", async () => {
  const [copy, quote] = [vi.fn(), vi.fn()];
  render(
    <SelectTextSheet
      original="Первое слово"
      translation="First word"
      showTranslation
      canQuote
      onCopy={copy}
      onQuote={quote}
      onClose={() => {}}
    />,
  );
  await userEvent.click(button("Оригинал"));
  const text = screen.getByText("Первое слово");
  // With nothing selected there is nothing to quote, while copying the whole text is already
  // possible.
  expect(button("Цитировать").disabled).toBe(true);
  await userEvent.click(button("Скопировать всё"));

  // Seven characters take in the space after the six letters of the first word; the copy and the
  // quote are both expected without it.
  selectIn(text, 0, 7);
  await waitFor(() => expect(button("Цитировать").disabled).toBe(false));
  await userEvent.click(button("Скопировать выделенное"));
  await userEvent.click(button("Цитировать"));
  expect(copy.mock.calls).toEqual([["Первое слово"], ["Первое"]]);
  expect(quote.mock.calls).toEqual([["Первое"]]);

  // as a triple click selects it
  document.getSelection()?.setBaseAndExtent(text.firstChild!, 7, text.nextElementSibling!, 0);
  // The selection now ends at the start of the next element, outside the text, yet only the part
  // within the text may be quoted.
  await userEvent.click(button("Цитировать"));
  expect(quote).toHaveBeenLastCalledWith("слово");
  // The sheet's title is no part of the message: selecting there must disable quoting again.
  const title = screen.getByText("Выделите текст").firstChild!;
  document.getSelection()?.setBaseAndExtent(title, 0, title, 4);
  await waitFor(() => expect(button("Цитировать").disabled).toBe(true));
});

it("lifts the message out of the chat and puts it back", async () => {
  const [close, react, act] = [vi.fn(), vi.fn(), vi.fn()];
  const anchor = document.body.appendChild(document.createElement("p"));
  anchor.textContent = "Привет";
  anchor.id = "bubble";
  const { unmount } = render(
    <MessageLongPressMenu
      anchor={anchor}
      isOwn={false}
      items={[{ label: "Ответить", onClick: act }]}
      mine={new Set(["👍"])}
      onReact={react}
      onMoreReactions={() => {}}
      onClose={close}
    />,
  );
  // The text is there twice, in the message and in its lifted copy. The copy must not repeat the
  // id, or lookups by id could find the wrong one.
  expect(screen.getAllByText("Привет")).toHaveLength(2);
  expect(document.querySelectorAll("#bubble")).toHaveLength(1);
  // The original is made transparent, not removed, so it keeps its place in the layout.
  expect(anchor.style.opacity).toBe("0");
  expect(button("Класс").ariaPressed).toBe("true");
  await userEvent.click(button("Огонь"));
  await userEvent.click(screen.getByRole("menuitem", { name: "Ответить" }));
  // The reaction and the item have each reported, but `onClose` hasn't been called yet; Escape
  // brings its first call.
  expect([react.mock.calls, act.mock.calls.length, close.mock.calls.length]).toEqual([[["🔥"]], 1, 0]);
  await userEvent.keyboard("{Escape}");
  expect(close).toHaveBeenCalledOnce();
  unmount();
  expect(anchor.style.opacity).toBe("");
  anchor.remove();
});

// The expected texts run together because `textContent` puts nothing between elements. An empty
// object differs from empty lists: it counts as a failed load, not as "nobody".
it.each<[string, object, string]>([
  ["nobody", { read_by: [], reactions: [] }, "ПрочиталиПока никто."],
  [
    "two people",
    {
      read_by: [{ id: "b", username: "Борис", read_at: "2026-01-02T10:05:00" }],
      reactions: [{ emoji: "🔥", key: "🔥", users: [{ id: "m", username: "Мина" }] }],
    },
    "Прочитали · 1Борис2 янв. 10:05Реакции · 1Мина",
  ],
  ["nothing that can be read", {}, "Не удалось загрузить"],
])("says who has read a message: %s", async (who, reply, text) => {
  // Every request gets the same reply, whatever its address; the case's name serves as the message
  // id, so no two cases share one.
  vi.stubGlobal("fetch", async () => Response.json(reply));
  render(<MessageViewersSheet messageId={who} onClose={() => {}} onOpenProfile={() => {}} />);
  await waitFor(() => expect(screen.getByRole("dialog").textContent).toContain(text));
});

it("plays what isn't sent yet, and nothing else unsent with it", () => {
  const state = createWindowState("chat");
  const created_at = new Date().toISOString();
  const message = (id: string) => ({ id, created_at, sender_id: "b", voice_url: `/${id}.webm` });
  state.conversation.take({ from: "newest", messages: [message("a")], hasOlder: false, hasNewer: false });
  // A copy has a `_key` that differs from its id: key "b" goes with id "pending-b". The queue is
  // expected to name it by the key.
  const copy = (key: string) => ({
    ...message(`pending-${key}`),
    _key: key,
    voice_url: "blob:none",
    delivery: { state: "failed", cancelled: false } as const,
  });
  state.conversation.add([copy("b"), copy("c")]);
  const queued = () => getPlayerState().queue.map(({ id }) => id);
  play(state, "b");
  // "c" is unsent as well and follows "b", yet it stays out of the queue.
  expect([currentTrack()?.id, queued()]).toEqual(["b", ["b"]]);
  play(state, "a");
  // Starting from the sent message doesn't draw in the unsent ones after it.
  expect(queued()).toEqual(["a"]);
  stopPlayer();
});

it("gives the words of an action to select as its line says them", () => {
  const state = createWindowState("actions");
  // The phrase has places for both names. The message's stored content lacks the sender, so the
  // expected line can't come from that content alone.
  const action = { emoji: "🤗", name: "Обнять", verb: "обнимает", phrase_ru: "{who} обнимает {whom}" };
  const message = {
    id: "hug",
    created_at: new Date().toISOString(),
    content: "🤗 обнимает Лена",
    translations: { ru: "🤗 hugs Lena" },
    action,
    sender: { id: "b", username: "Борис" },
    action_target: { id: "l", username: "Лена" },
  };
  state.conversation.take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false });
  render(<SelectText state={state} overlay={{ kind: "select-text", key: "hug" }} onClose={() => {}} />);
  expect(screen.getByText("🤗 Борис обнимает Лена")).toBeVisible();
  // `queryByRole` gives null where `getByRole` would throw, which makes absence testable.
  expect(screen.queryByRole("button", { name: "Цитировать" })).toBeNull();
});
