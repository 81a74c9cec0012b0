/*
 * Plays one conversation with inline bots through a running test service: Anna asks two bots,
 * picks an answer, and picks it again. Along the way it checks who gets the answers and who may
 * choose from them.
 */
import { expect, it, vi } from "vitest";
import { startTestService } from "../test-service";

it("lets bots answer whoever asks, and posts what was chosen in their name", async () => {
  const at = await startTestService();
  const [anna, boris] = [await at.join("anna"), await at.join("boris")];
  const { body: chat } = await at.send("POST", "/chats/", { participants: [boris.id] }, anna.access);
  await at.send("POST", `/chats/${chat.id}/accept_request/`, {}, boris.access);
  const { frames } = await at.listen(anna);
  // Boris is in the same chat, so his empty list proves that answers go only to the one who asked.
  const others = await at.listen(boris);
  const answersIn = (all: typeof frames) =>
    all.map(({ data }) => data as Record<string, unknown>).filter(({ type }) => type === "inline_results");
  const ask = (bot: string) =>
    at.send("POST", "/bots/inline/query/", { bot, query: "кто моет посуду", chat_id: chat.id }, anna.access);

  const { body: early } = await ask("dice");
  // Waiting for each answer before going on fixes the order that is compared below.
  await vi.waitFor(() => expect(answersIn(frames)).toHaveLength(1));
  const { body: later } = await ask("letters");
  await vi.waitFor(() => expect(answersIn(frames)).toHaveLength(2));
  expect(answersIn(frames).map(({ query_id }) => query_id)).toEqual([early.query_id, later.query_id]);
  expect(answersIn(others.frames)).toEqual([]);

  // The second frame belongs to "letters", whose first answer is the query in capitals.
  const [{ id: result_id } = { id: "" }] = answersIn(frames)[1]!.results as Array<{ id: string }>;
  const choose = (token: string) =>
    at.send("POST", `/bots/inline/${later.query_id}/choose/`, { result_id }, token);
  expect((await choose(boris.access)).status).toBe(404);
  expect((await choose(anna.access)).body).toMatchObject({
    content: "КТО МОЕТ ПОСУДУ",
    sender_id: anna.id,
    via_bot: { username: "letters" },
  });
  // The same choice once more must not post a second message, hence one in the history.
  await choose(anna.access);
  const { body: history } = await at.send("GET", `/messages/sync/?chat=${chat.id}`, undefined, anna.access);
  expect(history.messages).toHaveLength(1);
  expect(await ask("nobody")).toMatchObject({ status: 404, body: { error: "Бот не найден" } });
});
