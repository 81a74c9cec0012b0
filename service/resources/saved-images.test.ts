/*
 * Runs the saved-picture routes through guests who upload a picture, send it in a direct chat and
 * save it from that message. The tests follow a saved row past the removal of its message, through
 * the owner's visibility settings, and through a vote by another person. Status codes matter as
 * much as bodies here, since they tell a hidden thing (404) from a request that makes no sense
 * (400).
 */
import { expect, it } from "vitest";
import { gradientPng } from "../pictures";
import { type Guest, meet } from "./chat-people";

async function sendPhoto(
  who: Guest,
  chat: string,
  name = "sea.png",
): Promise<{ id: string; file_url: string }> {
  const form = new FormData();
  form.set("file", new Blob([new Uint8Array(gradientPng(4, 4, Buffer.from(name)))]), name);
  // The upload has to come first, because the message carries the file_url that its reply gives.
  const { file_url, file_name } = await who.call("POST", "/upload/", form);
  return who.call("POST", "/messages/", { chat, file_url, file_name });
}
const listOf = (who: Guest, owner: Guest) => who.call("GET", `/saved-images/?profile=${owner.id}`);

it("keeps a picture once, and longer than its message", async () => {
  const [anna, mark, olga] = await meet("anna", "mark", "olga");
  const chat = await anna.openDirect(mark);
  const photo = await sendPhoto(anna, chat);
  const text = await anna.write(chat, "Просто слова");
  // Olga isn't in the chat, so the message itself doesn't exist for her. Mark can read his
  // message, but it holds no picture, hence 400 on the next line.
  expect(await olga.refusal("POST", "/saved-images/", { message_id: photo.id })).toBe(404);
  expect(await mark.refusal("POST", "/saved-images/", { message_id: text.id })).toBe(400);
  const save = () => mark.ask("POST", "/saved-images/", { message_id: photo.id });
  const [first, again] = [await save(), await save()];
  // The second save creates nothing: it answers 200 instead of 201 and repeats the first body, id
  // included.
  expect([first.status, again.status, again.body]).toEqual([201, 200, first.body]);

  // With the message gone for everybody, Mark's saved row is what still opens the file to Olga
  // below.
  await anna.call("POST", `/messages/${photo.id}/remove/`, { scope: "all" });
  const { count, items } = await listOf(olga, mark);
  expect([count, items]).toEqual([1, [{ ...first.body, vibes: 0, vibed: false }]]);
  // somebody who was never in the chat sees it and may send it on
  await olga.call("GET", `/media/sign/?key=${photo.file_url.replace("s3://", "")}`);
  await olga.call("POST", "/messages/", {
    chat: await olga.openDirect(anna),
    file_url: photo.file_url,
    file_name: "sea.png",
  });
  // Olga can see the picture, yet deleting it answers 404, as for an unknown id.
  expect(await olga.refusal("DELETE", `/saved-images/${first.body.id}/`)).toBe(404);
  await mark.call("DELETE", `/saved-images/${first.body.id}/`);
  expect(await listOf(mark, mark)).toEqual({ count: 0, items: [] });
});

it("shows the pictures only to whom their owner lets", async () => {
  const [anna, mark, olga] = await meet("anna", "mark", "olga");
  const photo = await sendPhoto(anna, await anna.openDirect(mark));
  await anna.call("POST", "/saved-images/", { message_id: photo.id });
  await anna.call("POST", "/saved-viewers/", { profile_id: mark.id });
  const counts = async () => [(await listOf(mark, anna)).count, (await listOf(olga, anna)).count];
  const seen = [];
  // The pairs are [Mark's count, Olga's count]. Mark alone was put on Anna's list of viewers, so
  // "selected" gives [1, 0], while "all" and "none" treat both alike.
  for (const saved_visibility of ["all", "selected", "none"]) {
    await anna.call("PATCH", `/profiles/${anna.id}/`, { saved_visibility });
    seen.push(await counts());
  }
  expect(seen).toEqual([
    [1, 1],
    [1, 0],
    [0, 0],
  ]);
  const key = photo.file_url.replace("s3://", "");
  // The loop ended on "none" and Olga isn't in the chat, so neither way to the file is open to
  // her.
  expect(await olga.refusal("GET", `/media/sign/?key=${key}`)).toBe(404);
  expect((await anna.call("GET", "/saved-viewers/")).viewers).toMatchObject([{ id: mark.id }]);
});

it("raises vibe on a picture once, and tells its owner", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const photo = await sendPhoto(anna, await anna.openDirect(mark));
  const { id } = await anna.call("POST", "/saved-images/", { message_id: photo.id });
  const path = `/saved-images/${id}/vibe/`;
  expect(await anna.refusal("POST", path)).toBe(400);
  expect(await mark.call("POST", path)).toEqual({ vibed: true, vibes: 1 });
  // The refusal carries the unchanged count, and the history below shows a single point for the
  // owner.
  expect(await mark.ask("POST", path)).toMatchObject({ status: 409, body: { vibed: true, vibes: 1 } });
  expect(await anna.call("GET", "/vibe/history/")).toMatchObject({
    vibe: 1,
    items: [{ kind: "saved", who: { id: mark.id }, points: 1, image: photo.file_url }],
  });
});
