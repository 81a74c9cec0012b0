/*
 * Serves the shared feed: a reader's state, the posts, muted authors, reposts from channels, and
 * the admins' work on posts and bans. What concerns one reader, such as translation, mute lists
 * and a ban, lies in a reader record that patchReader updates. Other settings stay in the
 * account's profile. The routes for settings and mute lists answer with stateFor, worked out after
 * the change, so the client gets the whole state anew.
 */
import type { WallState } from "@/server/api/records";
import { repost } from "../chatting/changing";
import { theWall } from "../chatting/opening";
import { nameOf, profileOf } from "../chatting/people";
import { findMessage, patchMessage, wallBanOf } from "../chatting/posting";
import { markWallSeen } from "../chatting/reading";
import { managesChannel } from "../chatting/rooms";
import { unreadOf, type WallReader, wallReaders } from "../chatting/sight";
import { messageFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountsOf } from "../profiles";
import { feedPage, gonePosts } from "./posts";

const HOUR_MS = 3_600_000;

/** The one feed that everybody reads and writes. */
export function wall(api: Api, service: Service): void {
  const readers = wallReaders(service);
  // Creates the record if there is none, and otherwise keeps the fields that aren't named. The id
  // comes last so that nothing spread before it can replace it.
  const patchReader = (userId: string, fields: Partial<WallReader>): WallReader =>
    readers.put({ ...readers.get(userId), ...fields, id: userId });

  const stateFor = (userId: string): WallState => {
    const room = theWall(service);
    const reader = readers.get(userId);
    // Notices are on unless the profile says false outright, while admin rights need an outright
    // true.
    const profile = profileOf(service, userId);
    return {
      id: room.id,
      name: room.name,
      new_count: unreadOf(service, room, userId).count,
      ban: wallBanOf(service, userId),
      is_admin: profile?.is_admin === true,
      translate: reader?.translate ?? false,
      translate_available: true,
      notify: profile?.notify_wall !== false,
      notify_muted: reader?.notify_muted ?? [],
      muted_authors: (reader?.muted_authors ?? []).map((id) => ({ id, username: nameOf(service, id) })),
    };
  };

  api.get("/wall/", (c) => c.json(stateFor(callerOf(c).userId)));

  api.patch("/wall/", async (c) => {
    const { userId } = callerOf(c);
    const { enabled, translate } = await bodyOf(c);
    const account = accountsOf(service).get(userId);
    // Anything but a boolean leaves the setting as it was, so a client may send just one of the
    // two. This one belongs to the reader record, the next to the profile.
    if (typeof translate === "boolean") patchReader(userId, { translate });
    if (typeof enabled === "boolean" && account) {
      accountsOf(service).put({ ...account, profile: { ...account.profile, wall_enabled: enabled } });
    }
    return c.json(stateFor(userId));
  });

  api.post("/wall/seen/", (c) => {
    markWallSeen(service, callerOf(c).userId);
    return c.json({});
  });

  api.get("/wall/posts/", (c) => {
    const { userId } = callerOf(c);
    return c.json(feedPage(service, theWall(service), userId, c.req.query()));
  });

  api.post("/wall/posts/check/", async (c) => {
    const { userId } = callerOf(c);
    return c.json({ gone: gonePosts(service, theWall(service), userId, (await bodyOf(c)).ids) });
  });

  /** Authors whom one doesn't want to read, or not to be notified of. */
  const listOf = (path: string, field: "muted_authors" | "notify_muted") => {
    // Serves both lists and both directions; the computed field name picks the list.
    const change = (userId: string, author: string, add: boolean): WallState => {
      if (!profileOf(service, author)) refuse(404, "Такого человека нет");
      // The author is taken out in either case, so adding twice leaves one entry: "a" added to
      // ["a", "b"] gives ["b", "a"]. Removing someone who isn't listed changes nothing.
      const others = (readers.get(userId)?.[field] ?? []).filter((id) => id !== author);
      patchReader(userId, { [field]: add ? [...others, author] : others });
      return stateFor(userId);
    };
    api.post(path, async (c) =>
      c.json(change(callerOf(c).userId, textOf(await bodyOf(c), "profile_id"), true)),
    );
    api.delete(path, async (c) =>
      c.json(change(callerOf(c).userId, textOf(await bodyOf(c), "profile_id"), false)),
    );
  };
  listOf("/wall/mute/", "muted_authors");
  listOf("/wall/notify-mute/", "notify_muted");

  api.post("/wall/repost/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const found = findMessage(service, userId, textOf(body, "message_id"));
    // The right is asked of the room where the post was found, not of the Wall.
    if (!managesChannel(found.room, userId))
      refuse(403, "На Стену переносят посты только владелец и админы канала");
    const wall = theWall(service);
    const copy = repost(service, userId, found, wall, body);
    // Shown as a message of the Wall, where the copy lies, not of the channel it came from.
    return c.json(messageFor(service, wall, copy, userId), 201);
  });

  const requireAdmin = (userId: string) => {
    if (!profileOf(service, userId)?.is_admin) refuse(403, "Это могут только админы Стены");
  };

  api.patch("/wall/admin/posts/:id/", async (c) => {
    const { userId } = callerOf(c);
    requireAdmin(userId);
    const found = findMessage(service, userId, c.req.param("id"));
    // findMessage also finds posts outside the Wall, as the repost above relies on. Without this
    // check an admin could change messages of other rooms by their ids.
    if (found.room.kind !== "wall") refuse(404, "Такого поста нет");
    const { hidden, wall_safe } = await bodyOf(c);
    // A field that isn't a boolean spreads as nothing, so hiding a post leaves its wall_safe mark
    // alone.
    const { message } = patchMessage(service, found, {
      ...(typeof hidden === "boolean" && { wall_hidden: hidden }),
      ...(typeof wall_safe === "boolean" && { wall_safe }),
    });
    return c.json(messageFor(service, found.room, message, userId));
  });

  api.get("/wall/admin/bans/", (c) => {
    requireAdmin(callerOf(c).userId);
    // Bans are kept in the reader records, so going through these finds them. wallBanOf decides
    // whether one counts, and the empty array drops everybody else.
    const bans = readers.all().flatMap(({ id }) => {
      const ban = wallBanOf(service, id);
      return ban ? [{ profile: { id, username: nameOf(service, id) }, ...ban }] : [];
    });
    return c.json({ bans });
  });

  api.post("/wall/admin/bans/", async (c) => {
    requireAdmin(callerOf(c).userId);
    const body = await bodyOf(c);
    const target = textOf(body, "profile_id");
    if (!profileOf(service, target)) refuse(404, "Такого человека нет");
    // Null or no number at all means a ban without an end.
    const hours = body.hours === null || body.hours === undefined ? null : Number(body.hours);
    // Written as a negation so that NaN, from a text such as "abc", is refused as well.
    if (hours !== null && !(hours > 0)) refuse(400, "Срок запрета — число часов больше нуля");
    // 24 hours give a moment 86,400,000 ms from now, stored as an ISO string.
    const ban = {
      until: hours === null ? null : new Date(Date.now() + hours * HOUR_MS).toISOString(),
      reason: textOf(body, "reason"),
    };
    // A new ban replaces the one before it; their hours don't add up.
    patchReader(target, { ban });
    service.push([target], { type: "wall_ban", ban });
    return c.json(ban);
  });

  api.delete("/wall/admin/bans/", async (c) => {
    requireAdmin(callerOf(c).userId);
    const target = textOf(await bodyOf(c), "profile_id");
    // Asked before the ban is cleared, or there would be nobody to tell. A person without a ban
    // gets no event.
    if (wallBanOf(service, target)) service.push([target], { type: "wall_ban", ban: null });
    // patchReader would create a record for somebody who has none, hence the check. The undefined
    // overwrites the old ban in the merge.
    if (readers.get(target)) patchReader(target, { ban: undefined });
    return c.json({});
  });

  service.on("accountDeleted", (userId) => readers.remove(userId));
}
