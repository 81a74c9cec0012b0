/*
 * Keeps packs of notification sounds: creating and filling them from uploads, covers,
 * subscriptions, and the cleanup after a deleted account. Packs and sounds lie in two collections
 * joined only by the `pack` id on the sound, so contents, counts and limits are found by filtering
 * the sounds. Uploads pass through one helper that saves a file, judges it by the type found and
 * removes it again if it doesn't fit. Replies that describe a pack are built by one view, which
 * withholds the sounds of a locked pack.
 */
import { randomUUID } from "node:crypto";
import type { NotificationSound, SoundPack } from "@/server/api/records";
import { rooms } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";
import { accountsOf, changeOwn } from "../profiles";
import { allowsAdult } from "../stickers";
import type { Collection } from "../store";
import { keepPicture } from "./pictures";
import { fileOf, formOf } from "./uploads";

const PER_REQUEST = 20;
const PER_PACK = 50;
const LONGEST_NAME = 64;

export interface KeptSoundPack {
  id: string;
  name: string;
  /** None for the standard packs. */
  creator: string | null;
  cover_url?: string | null;
  is_adult?: boolean;
  is_default?: boolean;
  /**
   * Ids of subscribers. A creator isn't entered here when the pack is made, so ownership has to be
   * tested through `creator`.
   */
  added_by: string[];
}

export const soundPacksOf = (service: Service): Collection<KeptSoundPack> =>
  service.store.collection<KeptSoundPack>("sound-packs");

/** A standard, own or added one. */
export const isPackOf = ({ is_default, creator, added_by }: KeptSoundPack, userId: string): boolean =>
  is_default === true || creator === userId || added_by.includes(userId);

/** Packs of notification sounds. */
export function soundPacks(api: Api, service: Service): void {
  const packs = soundPacksOf(service);
  const sounds = service.store.collection<NotificationSound>("sounds");
  const soundsIn = (id: string) => sounds.filter(({ pack }) => pack === id);
  // Ids are made by `randomUUID`, which writes lower-case letters, so an id typed or passed on in
  // capitals is still found.
  const find = (id: string): KeptSoundPack => packs.get(id.toLowerCase()) ?? refuse(404, "Пак не найден");
  const findOwn = (userId: string, id: string): KeptSoundPack => {
    const pack = find(id);
    return pack.creator === userId ? pack : refuse(403, "Это может только автор пака");
  };
  // The creator is never locked out of their own pack, whatever their setting for adult content.
  const isLocked = (pack: KeptSoundPack, userId: string): boolean =>
    pack.is_adult === true && pack.creator !== userId && !allowsAdult(service, userId);

  const view = (pack: KeptSoundPack, userId: string): SoundPack => {
    const { id, name, creator, cover_url = null, is_adult = false, is_default = false, added_by } = pack;
    const list = soundsIn(id).map((sound) => ({ id: sound.id, name: sound.name, url: sound.url }));
    // Only the list is withheld: a locked pack with one sound still reports `sounds_count` 1
    // beside an empty `sounds`.
    const locked = isLocked(pack, userId);
    return {
      id,
      name,
      cover_url,
      is_adult,
      is_default,
      adult_locked: locked,
      creator: (creator && accountsOf(service).get(creator)?.profile.username) ?? "",
      sounds_count: list.length,
      sounds: locked ? [] : list,
      added: added_by.includes(userId),
      mine: creator === userId,
    };
  };

  /** Takes what is sound by its first bytes; gives the names of the others. */
  const take = async (form: FormData, pack: KeptSoundPack, userId: string): Promise<string[]> => {
    const files = form.getAll("files").filter((entry) => entry instanceof File);
    // Names belong to files by position, so the second name goes to the second file, and the list
    // may be shorter than that of the files.
    const names = form.getAll("names").map(String);
    // Checked before anything is saved, so a request with too many files leaves nothing behind.
    if (files.length > PER_REQUEST) refuse(400, `Не больше ${PER_REQUEST} звуков за раз`);
    const failed: string[] = [];
    for (const [i, file] of files.entries()) {
      // A missing or blank name falls back to the file's own: "  " is trimmed to an empty string,
      // which counts as none.
      const name = names[i]?.trim().slice(0, LONGEST_NAME) || file.name;
      const kept = await service.files.saveBlob({ owner: userId, name: file.name, open: true }, file);
      // The sounds are counted anew for each file, so a batch can fit in part: a pack of 44 given
      // 20 good files takes 6 and reports 14 as failed. A rejected file is already saved by now
      // and has to be removed.
      if (!kept.type.startsWith("audio/") || soundsIn(pack.id).length >= PER_PACK) {
        service.files.remove(kept.id);
        failed.push(name);
        continue;
      }
      const id = randomUUID();
      const url = `/media/${kept.id}`;
      sounds.put({ id, slug: id, name, url, caf_url: null, updated_at: service.now(), pack: pack.id });
    }
    return failed;
  };

  api.get("/sounds/mine/", (c) => {
    const { userId } = callerOf(c);
    const mine = packs.filter(({ creator }) => creator === userId);
    return c.json({ packs: mine.map((pack) => view(pack, userId)) });
  });

  api.get("/sounds/added/", (c) => {
    const { userId } = callerOf(c);
    const added = packs.filter(
      ({ creator, is_default, added_by }) => added_by.includes(userId) && creator !== userId && !is_default,
    );
    return c.json({ packs: added.map((pack) => view(pack, userId)) });
  });

  api.get("/sounds/pack/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(view(find(c.req.param("id")), userId));
  });

  api.post("/sounds/pack/", async (c) => {
    const { userId } = callerOf(c);
    const form = await formOf(c, service);
    const name = String(form.get("pack_name") ?? "")
      .trim()
      .slice(0, LONGEST_NAME);
    // Must come before `take`, or sounds would be stored for a pack that is then refused.
    if (!name) refuse(400, "Придумайте название пака");
    const pack: KeptSoundPack = { id: randomUUID(), name, creator: userId, added_by: [] };
    // The pack isn't stored yet, as `take` needs only its id. It is put into the collection once
    // at least one sound was kept; otherwise the rejected files are already removed and no empty
    // pack appears.
    const failed = await take(form, pack, userId);
    if (soundsIn(pack.id).length === 0) refuse(400, "Ни один файл не оказался звуком");
    return c.json({ pack: view(packs.put(pack), userId), failed }, 201);
  });

  api.post("/sounds/pack/:id/sounds/", async (c) => {
    const { userId } = callerOf(c);
    // Ownership is checked before the form is read, so a stranger's files are never saved.
    const pack = findOwn(userId, c.req.param("id"));
    const failed = await take(await formOf(c, service), pack, userId);
    return c.json({ pack: view(pack, userId), failed });
  });

  api.post("/sounds/pack/:id/cover/", async (c) => {
    const { userId } = callerOf(c);
    const pack = findOwn(userId, c.req.param("id"));
    const cover_url = await keepPicture(service, userId, fileOf(await formOf(c, service), service));
    return c.json(view(packs.put({ ...pack, cover_url }), userId));
  });
  api.delete("/sounds/pack/:id/cover/", (c) => {
    const { userId } = callerOf(c);
    return c.json(view(packs.put({ ...findOwn(userId, c.req.param("id")), cover_url: null }), userId));
  });

  api.post("/sounds/pack/:id/subscribe/", (c) => {
    const { userId } = callerOf(c);
    const pack = find(c.req.param("id"));
    if (isLocked(pack, userId)) refuse(403, "Это пак для взрослых");
    // The Set makes a repeated subscription harmless: the user stays in the list once.
    packs.put({ ...pack, added_by: [...new Set([...pack.added_by, userId])] });
    return c.json({});
  });
  api.delete("/sounds/pack/:id/subscribe/", (c) => {
    const { userId } = callerOf(c);
    // No test of the lock here, so somebody who has turned adult content off again can still drop
    // such a pack.
    const pack = find(c.req.param("id"));
    packs.put({ ...pack, added_by: pack.added_by.filter((id) => id !== userId) });
    return c.json({});
  });

  service.on("accountDeleted", (userId) => {
    // Collected before anything is removed, since it needs both the packs and their sounds. The
    // steps below ask `isGone` when the collections no longer hold them.
    const gone = packs.filter(({ creator }) => creator === userId).flatMap(({ id }) => soundsIn(id));
    // A profile or room without a chosen sound passes undefined, which matches no sound and so
    // changes nothing.
    const isGone = (id?: string) => gone.some((sound) => sound.id === id);
    sounds.removeWhere(({ id }) => isGone(id));
    packs.removeWhere(({ creator }) => creator === userId);
    // The user's own packs are gone by now; what is left are packs of others to which they had
    // subscribed.
    for (const pack of packs.filter(({ added_by }) => added_by.includes(userId))) {
      packs.put({ ...pack, added_by: pack.added_by.filter((id) => id !== userId) });
    }
    // people who have chosen one of these sounds go back to the standard one: otherwise they would hear nothing
    for (const account of accountsOf(service).all()) {
      // A ringtone taken from a pack is kept as "sound:" and the sound's id, so the prefix is cut
      // off before comparing: "sound:abc" is looked up as "abc".
      const { notify_sound, ringtone = "" } = account.profile;
      if (isGone(notify_sound?.id)) changeOwn(service, account, { notify_sound: null });
      if (isGone(ringtone.replace(/^sound:/, ""))) changeOwn(service, account, { ringtone: "" });
    }
    for (const room of rooms(service).filter(({ notify_sound }) => isGone(notify_sound?.id))) {
      rooms(service).patch(room.id, { notify_sound: null });
    }
  });
}
