/*
 * Runs `forwardToChats` and the real `api` over a stubbed `fetch`, so requests, toasts and the
 * returned boolean are checked together. `forward` sets up a whole run with a new `sendingOnce()`
 * each time. The test of repeated presses stubs `fetch` itself, because one `sendOnce` has to
 * outlive three calls there.
 */
import { afterEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { api } from "@/server/api";
import { forwardToChats, sendingOnce } from ".";

afterEach(() => vi.unstubAllGlobals());

const targets = ["1", "2", "3"].map((id) => ({ id, title: `Чат ${id}` }));

/** What the chats got, and what the user reads; a message never reaches `closed` ones. */
async function forward(count: number, closed: string[], comment = "") {
  const arrived: string[] = [];
  // The toast store outlives a run, so without this `said` would also hold the toasts of earlier
  // cases.
  toasts.set([]);
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    const { chat, chat_id = chat, content } = JSON.parse(String(body));
    // A forward carries no `content`, so a closed chat refuses the message yet still takes a
    // comment.
    if (content === undefined && closed.includes(chat_id)) {
      return Response.json({ error: "Сюда нельзя" }, { status: 403 });
    }
    arrived.push(`${chat_id}:${content ?? new URL(url).pathname.split("/").at(-2)}`);
    return Response.json({});
  });
  const isDone = await forwardToChats(
    targets.slice(0, count),
    comment,
    (...to) => api.forwardMessage("m", ...to),
    ({ title }) => `Отправлено: ${title}`,
    sendingOnce(),
  );
  return { isDone, arrived, said: toasts.get().map(({ kind, text }) => `${kind}: ${text}`) };
}

// With one chat reached, the success toast names it; with several it gives their number. When none
// is reached, the error is the server's own reason, not a list of titles.
it.each([
  [3, ["2"], true, ["success: Переслано в чаты: 2", "error: Не переслано: Чат 2"]],
  [2, ["1"], true, ["success: Отправлено: Чат 2", "error: Не переслано: Чат 1"]],
  [1, [], true, ["success: Отправлено: Чат 1"]],
  [2, ["1", "2"], false, ["error: Сюда нельзя"]],
])("sums up %i chats of which %j refuse", async (count, closed, isDone, said) => {
  expect(await forward(count, closed)).toMatchObject({ isDone, said });
});

it("repeats with another press only what hasn't arrived, and under its old name", async () => {
  const tries: string[] = [];
  // The first press uses up 200 and 500. Later presses skip the comment that arrived, so 400 and
  // 200 both answer the message.
  const answers = [200, 500, 400, 200]; // the comment, the message, and both again
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", async (_: string, { body }: RequestInit) => {
    const { content = "message", client_id } = JSON.parse(String(body));
    tries.push(`${content} ${client_id}`);
    return Response.json({}, { status: answers.shift()! });
  });
  const sendOnce = sendingOnce();
  const press = (comment: string) =>
    forwardToChats(
      [{ id: "1", title: "Чат" }],
      comment,
      (...to) => api.forwardMessage("m", ...to),
      () => "Отправлено",
      sendOnce,
    );
  const results = [await press("Смотри"), await press("Смотри"), await press("Смотри")];
  expect(results).toEqual([false, false, true]);
  // Each try holds its `client_id` too, so equal strings prove that the id was kept.
  const [comment, message] = tries;
  expect(tries).toEqual([comment, message, message, message]);
  expect(comment!.split(" ")[1]).not.toBe(message!.split(" ")[1]);
});

it("sends the comment before the message", async () => {
  const { arrived } = await forward(2, ["2"], "Смотри");
  // Chat 2 got its comment before its forward was refused, hence no `2:forward`.
  expect(arrived).toEqual(["1:Смотри", "1:forward", "2:Смотри"]);
});
