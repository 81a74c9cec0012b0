/*
 * Tests sticker packs through requests to a test service: who may change a pack, what outlives its
 * deletion, which files are taken, how drawings are kept and how an import proceeds. Each test
 * brings its own people, and the picture uploads share one small PNG. Requests go out in three
 * ways: `call` where the reply itself is wanted, `ask` where status and body are looked at, and
 * `refusal` where the error status is the expected result.
 */
import { expect, test } from "vitest";
import type { Sticker } from "@/server/api/records";
import { gradientPng } from "../pictures";
import { startTestService } from "../test-service";
import { Guest, meet } from "./chat-people";

const PNG = new Uint8Array(gradientPng(8, 8, Buffer.from("a")));

async function upload(guest: Guest, name = "a.png", bytes: Uint8Array<ArrayBuffer> = PNG) {
  const form = new FormData();
  form.set("file", new File([bytes], name));
  return guest.ask("POST", "/stickers/upload/", form);
}

/**
 * A sticker takes two requests: the file is uploaded first, then its address is posted with the
 * pack. `fields` is spread last, so a test can override the defaults, the order included.
 */
async function addSticker(guest: Guest, pack: string, fields: object = {}): Promise<Sticker> {
  const { file_url, file_name } = (await upload(guest)).body;
  return guest.call("POST", "/stickers/", { pack, file_url, file_name, order: 0, ...fields });
}

/**
 * Some entries wrap the pack and carry an id of their own; without unwrapping, that id would be
 * compared instead of the pack's.
 */
const packIds = async (guest: Guest) =>
  (await guest.call("GET", "/sticker-packs/my_packs/")).map(
    (entry: { id: string; pack?: { id: string } }) => (entry.pack ?? entry).id,
  );

test("a pack is its author's; others save it, and add to it once it is open", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const { id } = await anna.call("POST", "/sticker-packs/", { name: " Коты ", kind: "sticker" });
  const first = await addSticker(anna, id, { keyword: "мяу" });
  expect(await anna.refusal("POST", "/sticker-packs/", { name: " " })).toBe(400);
  // The address must come from an upload; one from elsewhere is refused.
  expect(await anna.refusal("POST", "/stickers/", { pack: id, file_url: "https://x.invalid/a.png" })).toBe(
    400,
  );

  // Saved twice on purpose: the pack must still be listed once.
  await boris.call("POST", `/sticker-packs/${id}/save/`);
  await boris.call("POST", `/sticker-packs/${id}/save/`);
  expect(await packIds(boris)).toEqual([id]);
  const { file_url } = (await upload(boris)).body;
  // A function, so that the very same request can be sent twice: refused while the pack is closed,
  // accepted once `open_add` is set.
  const adds = () => boris.ask("POST", "/stickers/", { pack: id, file_url, file_name: "b.png", order: 0 });
  expect((await adds()).status).toBe(403);
  expect(await boris.refusal("PATCH", `/sticker-packs/${id}/`, { open_add: true })).toBe(403);
  await anna.call("PATCH", `/sticker-packs/${id}/`, { open_add: true });
  const second = (await adds()).body;

  // equal orders stand in order of age
  const list = await boris.call("GET", `/stickers/?pack=${id}`);
  expect(list.map((sticker: Sticker) => sticker.id)).toEqual([first.id, second.id]);
  // Boris added this sticker himself and still can't edit it; the pack's author can, as the calls
  // below show.
  expect((await boris.ask("PATCH", `/stickers/${second.id}/`, { keyword: "гав" })).body.detail).toBeTruthy();
  // A keyword is a single word, so one with a space is refused.
  expect(await anna.refusal("PATCH", `/stickers/${second.id}/`, { keyword: "два слова" })).toBe(400);
  // An empty keyword and a null emoji are valid values that clear what was set.
  expect(await anna.call("PATCH", `/stickers/${second.id}/`, { keyword: "", emoji: null })).toMatchObject({
    keyword: "",
    emoji: null,
  });
  // The name has lost the spaces it was sent with, and the cover is the file of the first sticker.
  expect(await boris.call("GET", `/sticker-packs/${id}/`)).toMatchObject({
    name: "Коты",
    author: { id: anna.id, username: "anna" },
    stickers_count: 2,
    cover: first.file_url,
    is_saved: true,
  });
});

test("what was sent with a deleted pack stays to be seen, but can't be sent again", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const chat = await anna.openDirect(boris);
  // One letter over the limit: the name is cut to 100, not refused.
  const longest = { name: "К".repeat(101), kind: "emoji" };
  const { id, name } = await anna.call("POST", "/sticker-packs/", longest);
  expect(name).toHaveLength(100);
  const [one, two] = [await addSticker(anna, id, { emoji: "😺" }), await addSticker(anna, id)];
  // The first sticker is sent again at the end, so it must stand at the front of the recent ones
  // and appear only once.
  for (const { id } of [one, two, one]) await anna.write(chat, "", { sticker_id: id });
  const recent = async () =>
    (await anna.call("GET", "/stickers/recent/")).stickers.map((sticker: Sticker) => sticker.id);
  expect(await recent()).toEqual([one.id, two.id]);

  // the only place from which texts show custom emoji
  expect(one.file_url).toMatch(/^\/media\/emoji\/[0-9a-f-]{36}\.png$/);
  // The emoji takes two UTF-16 units, hence length 2. The foreign url must not survive: the reply
  // carries the sticker's own address instead.
  const entity = { type: "custom_emoji", offset: 0, length: 2, emoji_id: one.id, url: "https://x.invalid/" };
  const { id: message, entities } = await anna.write(chat, "😺", { entities: [entity] });
  expect(entities).toEqual([
    {
      type: "custom_emoji",
      offset: 0,
      length: 2,
      emoji_id: one.id,
      url: one.file_url,
      pack: id,
      repaint: false,
    },
  ]);
  // Made while the pack still exists, so that Boris can join this reaction after the deletion.
  await anna.call("POST", `/messages/${message}/react/`, { emoji: `ce:${one.id}` });

  await anna.call("DELETE", `/sticker-packs/${id}/`);
  expect([await recent(), await packIds(anna)]).toEqual([[], []]);
  // The id that could be sent before is now unknown, so a new message with it gets 404.
  expect(await anna.refusal("POST", "/messages/", { chat, sticker_id: one.id })).toBe(404);
  // The message itself goes through as plain text; only the custom emoji is dropped.
  expect((await anna.write(chat, "😺", { entities: [entity] })).entities).toBeNull();
  // whoever joins an old reaction needs no pack for it
  const { reactions } = await boris.call("POST", `/messages/${message}/react/`, { emoji: `ce:${one.id}` });
  // Both people are counted, and the picture's address is still given although the pack is gone.
  expect(reactions).toMatchObject([{ count: 2, custom: { url: one.file_url } }]);
});

test("takes pictures, videos and animations as stickers, the latter unopened", async () => {
  const [anna] = await meet("anna");
  // The same five bytes are refused as .txt and accepted as .tgs, so for an animation the contents
  // aren't checked.
  expect((await upload(anna, "a.txt", new TextEncoder().encode("hello"))).status).toBe(400);
  expect((await upload(anna, "a.tgs", new TextEncoder().encode("hello"))).body.file_url).toMatch(/\.tgs$/);
});

test("drawings are in a pack that nobody else sees, the newest first", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const draw = async () => {
    const form = new FormData();
    form.set("file", new File([PNG], "graffiti.png"));
    return anna.call("POST", "/graffiti/", form);
  };
  // The elements are awaited one after another, so the first drawing really is the older one.
  const [first, second] = [await draw(), await draw()];
  const [pack] = await packIds(anna);
  const list = await anna.call("GET", `/stickers/?pack=${pack}`);
  expect(list.map(({ id }: Sticker) => id)).toEqual([second.id, first.id]);
  // The reply is 404 and not 403, so a stranger doesn't learn that the pack exists.
  expect(await boris.refusal("GET", `/sticker-packs/${pack}/`)).toBe(404);
  expect(await boris.refusal("GET", `/stickers/?pack=${pack}`)).toBe(404);
  const chat = await boris.openDirect(anna);
  // Boris can't send the drawing by its id, as the pack is closed to him, yet the message below
  // with its file address goes through.
  expect(await boris.refusal("POST", "/messages/", { chat, sticker_id: first.id })).toBe(404);
  // posts know a drawing by its folder
  expect(first.file_url).toMatch("/stickers/graffiti/");
  expect(await boris.write(chat, "", { file_url: first.file_url })).toMatchObject({
    file_url: first.file_url,
  });
});

test("imports a set step by step for whoever asked", async () => {
  // An import step takes a quarter of `processingMs`, here 10 ms, so the whole set is done
  // quickly.
  const at = await startTestService({ settings: { processingMs: 40 } });
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  expect(await anna.refusal("POST", "/sticker-packs/import-telegram/", { url: "https://ovk.invalid/" })).toBe(
    400,
  );
  // The link sets both things that the test needs: "emoji" chooses the kind, and "Broken" makes
  // the first three files fail.
  const url = "https://t.me/addemoji/Broken_Cats";
  const job = await anna.call("POST", "/sticker-packs/import-telegram/", { url });
  // The first reply gives 0 as total; the real number comes from the progress address.
  expect(job).toMatchObject({ name: "Broken_Cats", kind: "emoji", done: 0, total: 0 });
  const progress = `/sticker-packs/import-telegram/${job.pack_id}/`;
  expect(await boris.refusal("GET", progress)).toBe(404);
  // The job is marked finished one step after its last file was taken, so the test polls for it.
  await expect.poll(() => anna.call("GET", progress)).toMatchObject({ finished: true });
  const { done, total, failed } = await anna.call("GET", progress);
  // Failed files count as done too, so `done` reaches the total, while the pack ends up with three
  // stickers fewer.
  expect([done, failed]).toEqual([total, 3]);
  expect((await anna.call("GET", `/stickers/?pack=${job.pack_id}`)).length).toBe(total - failed);
});
