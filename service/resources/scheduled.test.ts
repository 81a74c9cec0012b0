/*
 * Checks texts that wait for their time, from creation to delivery by the timer or by hand. The
 * first test uses real delays of 400 ms, so it also proves that moving an entry sets the timer
 * anew. The others cover a send that is refused and tried again, and times that aren't accepted.
 */
import { expect, it } from "vitest";
import { meet } from "./chat-people";

const soon = (ms: number) => new Date(Date.now() + ms).toISOString();

it("sends at its time, to everybody and all devices of its author", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const chat = await anna.openDirect(mark);
  const entry = { chat, content: "С днём рождения!", entities: [{ type: "bold", offset: 0, length: 1 }] };
  const later = await anna.call("POST", "/scheduled/", { ...entry, send_at: soon(3_600_000), silent: true });
  const first = await anna.call("POST", "/scheduled/", { ...entry, content: "Утро", send_at: soon(60_000) });
  // They were created in the opposite order; the list goes by send_at, one minute before one hour.
  expect((await anna.call("GET", `/scheduled/?chat=${chat}`)).scheduled).toEqual([first, later]);
  // Mark is in the same chat, but a waiting text is shown to its author alone.
  expect(await mark.call("GET", `/scheduled/?chat=${chat}`)).toEqual({ scheduled: [] });

  // moved forward, they don't wait for their old time
  await anna.call("PATCH", `/scheduled/${first.id}/`, { send_at: soon(400) });
  expect(await anna.event("new_message")).toMatchObject({
    message: { content: "Утро", sender: { id: anna.id } },
  });
  // Takes what Mark has received so far, "Утро" among it, so that the next new_message is the
  // other text.
  await mark.events();
  await anna.call("PATCH", `/scheduled/${later.id}/`, { send_at: soon(400) });
  expect(await mark.event("new_message")).toMatchObject({
    message: { content: "С днём рождения!", silent: true, entities: entry.entities },
  });
  expect(await anna.call("GET", `/scheduled/?chat=${chat}`)).toEqual({ scheduled: [] });
});

it("says why a message couldn't go out, and sends it when that is over", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const chat = await anna.openDirect(mark);
  const text = { chat, content: "Привет", send_at: soon(3_600_000), client_id: "1" };
  const { id } = await anna.call("POST", "/scheduled/", text);
  expect((await anna.call("POST", "/scheduled/", text)).id).toBe(id); // the same one, come twice
  await mark.call("POST", "/blocks/", { profile_id: anna.id });
  // The block makes the send fail without losing the entry, which is why the same id can be sent
  // once the block is lifted.
  expect(await anna.refusal("POST", `/scheduled/${id}/send/`)).toBe(403);
  expect(await mark.refusal("POST", `/scheduled/${id}/send/`)).toBe(404);
  await mark.call("DELETE", "/blocks/", { profile_id: anna.id });
  await anna.call("POST", `/scheduled/${id}/send/`);
  expect(await mark.read(chat)).toEqual(["Привет"]);
  // The entry left the collection when it was posted, so a second press finds nothing.
  expect(await anna.refusal("POST", `/scheduled/${id}/send/`)).toBe(404);
});

// 366 days lies a full day past the 365 that are allowed, so the time the test takes can't bring
// it within the limit.
it.each([
  ["a time that has passed", soon(-60_000)],
  ["a time over a year away", soon(366 * 24 * 3_600_000)],
  ["no time", undefined],
])("refuses %s", async (_, send_at) => {
  const [anna, mark] = await meet("anna", "mark");
  const chat = await anna.openDirect(mark);
  expect(await anna.refusal("POST", "/scheduled/", { chat, content: "Привет", send_at })).toBe(400);
});
