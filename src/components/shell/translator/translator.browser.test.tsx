/*
 * Opens the translator through `openTranslator` and the shell's shortcut, while `fetch` is
 * replaced by a list of pending requests that a test answers when it chooses. The `translator`
 * store isn't reset between tests, only the dialog is closed. So their order matters: the second
 * expects the text and answer that the first left, and later ones clear or replace the text
 * themselves.
 */
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { DesktopBridge } from "@/platform/host";
import { openTranslator, TranslatorDialog } from ".";
import { isTranslatorOpen } from "./opening";
import "./Translator"; // else the first test waits for its download

// Hoisted above the imports, so that the language is stored before a module can read it. An
// English interface makes `to` "en" and, until somebody chooses, `other` "ru".
vi.hoisted(() => localStorage.setItem("velk:lang", "en"));

interface Request {
  body: Record<string, string>;
  answer: (reply: object, status?: number) => void;
}
/** What was asked of the server, oldest first. */
let requests: Request[];
let shortcut: (text: string) => void;

beforeEach(() => {
  requests = [];
  vi.spyOn(window, "fetch").mockImplementation(
    (_, options) =>
      new Promise((resolve) => {
        // The promise stays open until the test calls `answer`, which lets it look at the busy
        // state or answer requests out of order.
        requests.push({
          body: JSON.parse(String(options?.body)),
          answer: (reply, status = 200) => resolve(Response.json(reply, { status })),
        });
      }),
  );
  const bridge: DesktopBridge = {
    onTranslateClipboard: (callback) => {
      shortcut = callback;
      return () => {};
    },
  };
  vi.stubGlobal("desktopBridge", bridge);
  render(<TranslatorDialog />);
});
afterEach(() => {
  // The open state belongs to a module and would otherwise carry over into the next test's render.
  act(() => isTranslatorOpen.set(false));
  cleanup();
  vi.restoreAllMocks();
});

const field = () => screen.findByRole<HTMLTextAreaElement>("textbox");
const type = async (value: string) => fireEvent.change(await field(), { target: { value } });
/**
 * `count` is the total since the test began, not the number of new requests. One request too many
 * fails here as well.
 */
const sent = async (count: number) => {
  await vi.waitFor(() => expect(requests).toHaveLength(count));
  return requests.at(-1)!;
};
const answerWith = (request: Request, translation: string) =>
  request.answer({ translation, from: "ko", to: "ru" });

// The second request is the latest, so its answer is shown. The first then fails with 400, and
// `translateText` drops that error because its number is no longer the latest.
it("shows the answer to the latest text only, whichever comes first", async () => {
  act(() => openTranslator("하나"));
  const first = await sent(1);
  act(() => shortcut("둘"));
  const second = await sent(2);
  answerWith(second, "два");
  await screen.findByText("два");
  first.answer({ error: "Слишком поздно" }, 400);
  // Gives the late answer time to be handled before the test checks that it changed nothing.
  await act(() => vi.waitFor(() => {}));
  expect([screen.queryByText("два") !== null, screen.queryByRole("alert")]).toEqual([true, null]);
  expect(screen.getByText("한국어Русский")).toBeTruthy();
});

// A clipboard of two spaces opens the dialog, but `openTranslator` returns before it touches the
// text, so "둘" and "два" are still there.
it("opens with the earlier text and answer, also when the clipboard was empty", async () => {
  act(() => shortcut("  "));
  expect((await field()).value).toBe("둘");
  expect(screen.getByText("два")).toBeTruthy();
  expect(document.activeElement).toBe(await field());
  expect(requests).toEqual([]);
});

// The first paste meets the text left from earlier tests and must send nothing; had it sent
// something, `sent(1)` would find two requests. After clearing, " 셋 " goes out trimmed, and `from`
// is missing from the body because JSON leaves out undefined values.
it("translates what is pasted into an empty field, and nothing that is pasted into a text", async () => {
  act(() => openTranslator());
  const clipboardData = new DataTransfer();
  clipboardData.setData("text", " 셋 ");
  const paste = async () =>
    fireEvent(await field(), new ClipboardEvent("paste", { bubbles: true, clipboardData }));
  await paste();
  await type("");
  await paste();
  expect((await sent(1)).body).toEqual({ text: "셋", to: "en", other: "ru" });
});

// Choosing "ko" with an empty field only stores it. Choosing the text's language once there is a
// text sends one request that carries both choices.
it("keeps a chosen language, and translates again when there is a text", async () => {
  act(() => openTranslator());
  await type("");
  fireEvent.change(await screen.findByLabelText("Язык собеседника"), { target: { value: "ko" } });
  expect(localStorage.getItem("velk:translate-peer")).toBe("ko");
  expect(requests).toEqual([]);
  await type("Привет");
  fireEvent.change(screen.getByLabelText("Язык текста"), { target: { value: "ru" } });
  expect((await sent(1)).body).toEqual({ text: "Привет", to: "en", other: "ko", from: "ru" });
});

// The server's own message becomes the alert, and the failure clears the result, so there is
// nothing to copy. Ctrl+Enter then sends the kept text as a second request.
it("says why there is no translation, and keeps the text for another try", async () => {
  act(() => openTranslator("Привет"));
  const request = await sent(1);
  expect(screen.getByRole("button", { name: "Перевожу…" })).toHaveProperty("disabled", true);
  request.answer({ error: "Текст слишком длинный для перевода" }, 400);
  expect((await screen.findByRole("alert")).textContent).toBe("Текст слишком длинный для перевода");
  expect(screen.queryByRole("button", { name: "Скопировать перевод" })).toBeNull();
  fireEvent.keyDown(await field(), { key: "Enter", ctrlKey: true });
  await sent(2);
});
