/*
 * Tests notification sounds through requests to a test service: which uploads count as sound, how
 * many fit, what a subscription changes, what an author's deletion leaves behind and how adult
 * packs are locked. The first two tests work with fresh people and packs they make themselves. The
 * third loads the sample data and signs in with a sample account, since it looks for adult packs
 * that are there already. Helpers at the top build the upload forms.
 */
import { expect, test } from "vitest";
import type { NotificationSound, SoundPack } from "@/server/api/records";
import { gradientPng } from "../pictures";
import { hum } from "../sample/drawings";
import { startTestService } from "../test-service";
import { Guest, meet } from "./chat-people";

const WAV = new Uint8Array(hum([440], 0.05));
/**
 * A null name leaves `pack_name` out, as for adding to an existing pack. Titles are matched to
 * files by position and may be fewer.
 */
const formOf = (name: string | null, files: File[], titles: string[] = []) => {
  const form = new FormData();
  if (name !== null) form.set("pack_name", name);
  for (const file of files) form.append("files", file);
  for (const title of titles) form.append("names", title);
  return form;
};
const wav = (name = "a.wav") => new File([WAV], name);
const makePack = async (guest: Guest, name: string): Promise<SoundPack> =>
  (await guest.call("POST", "/sounds/pack/", formOf(name, [wav()], ["Звон"]))).pack;

test("knows sound by its bytes, and makes no pack without any", async () => {
  const [anna] = await meet("anna");
  const aac = new File([new Uint8Array([0xff, 0xf1, 0x50, 0x80])], "b.aac");
  const caf = new File(["caff\0\x01"], "c.caf");
  const m4a = new File(["\0\0\0\x18ftypisom\0\0\0\0isom\0\0\0\x20hdlr\0\0\0\0\0\0\0\0soun"], "d.m4a");
  // The name promises sound but the bytes are plain text, so this one has to fail: the extension
  // decides nothing.
  const text = new File(["nothing to hear"], "e.mp3");
  // The first file gets its title; the blank second title falls back to "b.aac", and the files
  // after it have no title at all.
  const form = formOf(" Мои ", [wav(), aac, caf, m4a, text], ["Раз", " "]);
  const { pack, failed } = await anna.call("POST", "/sounds/pack/", form);
  expect(failed).toEqual(["e.mp3"]);
  expect(pack.sounds.map(({ name }: NotificationSound) => name)).toEqual(["Раз", "b.aac", "c.caf", "d.m4a"]);
  expect(await anna.refusal("POST", "/sounds/pack/", formOf("Пусто", [text]))).toBe(400);
  expect(await anna.refusal("POST", "/sounds/pack/", formOf(" ", [wav()]))).toBe(400);
  // Both refused requests must leave no pack behind, so only the first one is listed.
  expect((await anna.call("GET", "/sounds/mine/")).packs).toHaveLength(1);

  const more = () =>
    anna.call(
      "POST",
      `/sounds/pack/${pack.id}/sounds/`,
      formOf(
        null,
        Array.from({ length: 20 }, () => wav()),
      ),
    );
  // The pack starts with 4 sounds: two batches of 20 make 24 and then 44, so the third finds room
  // for 6 up to the limit of 50 and 14 fail.
  await more();
  await more();
  expect((await more()).failed).toHaveLength(14);
});

test("a pack is added by its link, whatever the link's letters, and goes with its author", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const { id } = await makePack(anna, "Звоны");
  const cover = new FormData();
  cover.set("file", new File([new Uint8Array(gradientPng(8, 8, Buffer.from("a")))], "a.png"));
  expect(await boris.refusal("POST", `/sounds/pack/${id}/cover/`, cover)).toBe(403);
  expect((await anna.call("POST", `/sounds/pack/${id}/cover/`, cover)).cover_url).toMatch(/^\/media\//);

  // Reads the list anew each time, so the same sound can be compared before and after subscribing.
  const mine = async () => (await boris.call("GET", "/sounds/"))[0];
  expect(await mine()).toMatchObject({ pack: id, pack_name: "Звоны", pack_mine: false, pack_adult: false });
  // The id is stored in lower case; capitals in the link must find the same pack.
  await boris.call("POST", `/sounds/pack/${id.toUpperCase()}/subscribe/`);
  // Subscribing alone turns this true, though Anna is still the author.
  expect((await mine()).pack_mine).toBe(true);
  expect((await boris.call("GET", "/sounds/added/")).packs).toMatchObject([
    { id, creator: "anna", added: true },
  ]);

  // Boris uses the sound in three places: for notifications, as ringtone and in a group. Anna's
  // deletion has to clear them all.
  const sound = await mine();
  await boris.call("PATCH", `/profiles/${boris.id}/`, {
    notify_sound_id: sound.id,
    ringtone: `sound:${sound.id}`,
  });
  const group = await boris.openGroup(anna);
  await boris.call("POST", `/chats/${group}/configure/`, { notify_sound_id: sound.id });
  // Shows that the choice took effect, so that the null after the deletion means it was cleared.
  expect((await boris.chat(group))?.notify_sound?.id).toBe(sound.id);
  await anna.call("POST", "/account/delete/", { password: "secret-1" });
  expect(await boris.refusal("GET", `/sounds/pack/${id}/`)).toBe(404);
  expect(await boris.call("GET", "/profiles/current/")).toMatchObject({ notify_sound: null, ringtone: "" });
  // `toBeNull` fails on undefined, so this also shows that the group itself is still there.
  expect((await boris.chat(group))?.notify_sound).toBeNull();
});

test("packs for adults stay shut for who didn't ask for them; loose sounds belong to everybody", async () => {
  const at = await startTestService();
  await at.service.reset("sample");
  const { access } = (
    await at.send("POST", "/token/", { username: "anna", password: "anna-demo", device_id: "a" })
  ).body;
  const { id } = (await at.send("GET", "/profiles/current/", undefined, access)).body;
  const anna = new Guest(at, { id, login: "anna", device: "a", access, refresh: "" });
  const sounds: NotificationSound[] = await anna.call("GET", "/sounds/");
  const adult = sounds.find(({ pack_adult }) => pack_adult)!;
  expect(sounds.filter(({ pack }) => !pack).every(({ pack_mine }) => pack_mine)).toBe(true);
  const open = () => anna.call("GET", `/sounds/pack/${adult.pack}/`);
  // The count stays true while the list is empty, so a locked pack can still say how much is in
  // it.
  expect(await open()).toMatchObject({ adult_locked: true, sounds: [], sounds_count: 1 });
  expect(await anna.refusal("POST", `/sounds/pack/${adult.pack}/subscribe/`)).toBe(403);

  // An entry is either a pack itself or a wrapper with the pack inside; both are brought to the
  // same shape before searching.
  const packs = (await anna.call("GET", "/sticker-packs/my_packs/")).map(
    (entry: { pack?: object }) => entry.pack ?? entry,
  );
  const locked = packs.find(({ adult_locked }: { adult_locked: boolean }) => adult_locked);
  expect(locked).toMatchObject({ is_adult: true, cover: null, preview: [] });
  // A locked sticker pack answers with an empty list, not with a refusal.
  expect(await anna.call("GET", `/stickers/?pack=${locked.id}`)).toEqual([]);
  // This one setting opens sounds and stickers alike. The lock is worked out at each request, so
  // the same calls now give the contents.
  await anna.call("PATCH", `/profiles/${id}/`, { allow_adult: true });
  expect((await open()).sounds).toHaveLength(1);
  expect(await anna.call("GET", `/stickers/?pack=${locked.id}`)).not.toEqual([]);
});
