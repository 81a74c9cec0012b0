/*
 * Checks in a browser how the action list loads, how an administrator's sheet copes with a slow
 * save, and how long an effect plays. Each request to the API waits in `asked` until a test takes
 * it with `next` and answers it, so the test decides the order of the answers. The profile, the
 * list and the toasts are shared stores, which is why they are reset around every test.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { setMotionEnabled } from "@/platform/motion";
import { toasts } from "@/platform/toast";
import type { Action } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import ActionPicker from "./ActionPicker";
import ProfileActions from "./editor/ProfileActions";
import ActionEffect from "./effect/ActionEffect";
import { actionList, loadActions } from "./list";

const wink: Action = { id: "wink", emoji: "😉", name: "Подмигнуть", name_en: "Wink", verb: "подмигивает" };
const hug: Action = { id: "hug", emoji: "🤗", name: "Обнять", verb: "обнимает", name_en: null };

/** What was asked, and the way to answer it. */
let asked: Array<{ request: string; body: unknown; answer: (reply: unknown, status?: number) => void }>;
/**
 * Waits until the request has been made, then takes the oldest match out of the queue. Two equal
 * requests therefore need two calls, and whatever stays in `asked` was not expected by the test.
 */
const next = async (request: string) => {
  const found = await vi.waitFor(() => {
    const at = asked.findIndex((entry) => entry.request === request);
    expect(at, request).toBeGreaterThanOrEqual(0);
    return at;
  });
  return asked.splice(found, 1)[0]!;
};

beforeEach(() => {
  setLanguage("ru");
  ownProfile.set({ id: "anna", username: "Анна" });
  actionList.set(null);
  asked = [];
  vi.stubGlobal("fetch", (url: string, { method = "GET", body }: RequestInit = {}) => {
    // Drops a closing `_=` parameter, so that a test can name a request by its path:
    // "/api/actions/?all=1&_=x7" gives "/actions/?all=1".
    const [, path] = /\/api(\/.*?)[?&]?(?:_=\w+)?$/.exec(url) ?? [];
    return new Promise((resolve) => {
      const answer = (reply: unknown, status = 200) => resolve(Response.json(reply, { status }));
      // A request outside the API isn't recorded, and its promise stays pending.
      if (path) asked.push({ request: `${method} ${path}`, body: body && JSON.parse(String(body)), answer });
    });
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  toasts.set([]);
});

it("asks for the actions once, and again when it may show others", async () => {
  const first = loadActions();
  const request = await next("GET /actions/");
  ownProfile.set({ id: "anna", username: "Анна", allow_adult: true });
  request.answer({ actions: [wink] });
  await first;
  // the list came without adult actions, which are allowed by now: it is asked for again
  const pick = vi.fn();
  render(<ActionPicker onPick={pick} />);
  screen.getByText("Подмигнуть");
  const second = loadActions(true);
  const older = await next("GET /actions/");
  (await next("GET /actions/")).answer({ actions: [wink, hug] });
  await second;
  // The older request is answered last, with an empty list: it must not replace what the newer one
  // brought.
  older.answer({ actions: [] });
  await screen.findByText("Обнять");
  // The list is up to date by now, so a plain load sends nothing.
  await loadActions();
  expect(asked).toEqual([]);

  // Spaces and capitals don't count. The match is in the verb "обнимает", as "обнять" doesn't
  // contain "обним".
  await userEvent.fill(screen.getByRole("searchbox"), " ОБНИМ ");
  expect(screen.queryByText("Подмигнуть")).toBeNull();
  await userEvent.click(screen.getByRole("button", { name: /Обнять/ }));
  expect(pick).toHaveBeenCalledWith(hug);
});

it("keeps what one types while the server translates, and a closed sheet closed", async () => {
  render(<ProfileActions />, { wrapper: MemoryRouter });
  (await next("GET /actions/?all=1")).answer({ actions: [{ ...hug, order: 1 }] });
  await userEvent.click(await screen.findByRole("button", { name: "Добавить действие" }));
  const save = () => userEvent.click(screen.getByRole("button", { name: "Сохранить" }));
  await save();
  expect(toasts.get().at(-1)?.text).toBe("Нужны кнопка и глагол");
  const name = screen.getByRole("textbox", { name: /^Кнопка, например/ });
  await userEvent.fill(name, " Махнуть ");
  await userEvent.fill(screen.getByRole("textbox", { name: "Глагол в сообщении" }), "машет");
  await save();
  const made = await next("POST /actions/");
  expect(made.body).toMatchObject({ name: "Махнуть", verb: "машет", phrase_ru_you: "Вам машет {who}" });
  // Typed while the first save is unanswered: the answer may fill in the English name but must not
  // undo this.
  await userEvent.fill(name, "Помахать");
  made.answer({ ...(made.body as Action), id: "wave", order: 100, name_en: "Wave" });
  await screen.findByDisplayValue("Wave");
  expect((name as HTMLInputElement).value).toBe("Помахать");

  await save();
  // The sheet took the id from the first answer, so the second save changes that record instead of
  // adding another.
  const changed = await next("PATCH /actions/wave/");
  expect(changed.body).not.toHaveProperty("order");
  await userEvent.click(screen.getByRole("button", { name: "Закрыть" }));
  // Order 0 puts the row above the hug, which has 1. The answer comes after closing and must not
  // bring the sheet back.
  changed.answer({ ...(changed.body as Action), id: "wave", order: 0 });
  await waitFor(() =>
    expect(screen.getAllByRole("button", { name: /Марк/ }).map((row) => row.textContent)).toEqual([
      expect.stringContaining("Помахать"),
      expect.stringContaining("Обнять"),
    ]),
  );
  expect(screen.queryByRole("dialog")).toBeNull();
});

it.each([
  ["throw", true, 3500],
  ["unknown", true, 2900],
  ["hug", false, 0],
])("plays %s (motion: %s) for %i ms", (fx, isMoving, ms) => {
  setMotionEnabled(isMoving);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const onDone = vi.fn();
  render(<ActionEffect play={{ fx, emoji: "❄️⛄🥶🌲", phrase: "Вас видно" }} onDone={onDone} />);
  // One millisecond before the end the phrase is still shown and `onDone` hasn't been called. With
  // motion off there is nothing to wait for: the phrase never appears and the call has been made.
  if (ms) act(() => vi.advanceTimersByTime(ms - 1));
  expect([onDone.mock.calls.length, screen.queryAllByText("Вас видно").length]).toEqual(ms ? [0, 1] : [1, 0]);
  act(() => vi.advanceTimersByTime(5000));
  expect(onDone).toHaveBeenCalledOnce();
  setMotionEnabled(true);
});
