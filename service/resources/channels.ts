/*
 * Serves channels: finding and opening them, following and leaving, their settings and their
 * admins. A handler typically looks the room up, checks the caller's role, writes through
 * `patchRoom` or `patchMember`, and answers with the room they return, shown as that caller may
 * see it. The checks rely on `refuse` not returning, since the code after it goes on as if they
 * had passed. Channels made from a link start as pending and become active by a timer, which is
 * set again at start and cleared on closing. Posts and muting are handed on to their own modules.
 */
import type { ChannelRecord } from "@/server/api/records";
import { createRoom, removeRoom } from "../chatting/opening";
import { personOf } from "../chatting/people";
import { pictureOf } from "../chatting/pictures";
import { post, tellChanged } from "../chatting/posting";
import {
  type ChannelFields,
  managesChannel,
  memberIds,
  memberOf,
  patchMember,
  patchRoom,
  type Room,
  roomOf,
  rooms,
} from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountsOf } from "../profiles";
import { muteRoom } from "./chats";
import { feedPage, gonePosts } from "./posts";
import { soundOf } from "./sounds";

/**
 * Both ends are allowed and are measured after trimming, when a channel is opened as well as when
 * it is renamed.
 */
const NAME = { least: 2, most: 100 };
/**
 * Capitals pass and are kept as typed; only comparisons ignore case.
 */
const HANDLE = /^[a-z0-9_]{3,32}$/i;
/**
 * The most channels that one search returns.
 */
const FOUND = 50;
/** How long a channel connected by a link takes until its posts are there. */
const CONNECTING_MS = 4000;

/** Nobody here manages a channel that comes from elsewhere; readers unsubscribe and delete nothing. */
const OUTSIDE = "outside";

/** The outside channel that can never be connected. */
const UNREACHABLE = "unreachable";

/**
 * Posted in this order when an outside channel becomes active.
 */
const OUTSIDE_POSTS = [
  "Канал подключён к OVK: новые посты будут появляться здесь сами.",
  "Собрали главное за неделю. Коротко и без лишнего.",
  "Вопрос подписчикам: о чём рассказать в следующий раз?",
];

/**
 * What a client needs beyond the record. `muted` is the caller's own state, while the comments
 * setting and the sound belong to the channel.
 */
interface ChannelView extends ChannelRecord {
  comments_enabled: boolean;
  muted: boolean;
  notify_sound: Room["notify_sound"];
}

/** A channel for people to follow; a handle makes it reachable by link and search. */
export function openChannel(
  service: Service,
  userId: string,
  fields: { name: string } & Partial<ChannelFields>,
): Room {
  // Trimming comes first, so " A " counts as one character and is refused.
  const name = fields.name.trim();
  if (name.length < NAME.least || name.length > NAME.most)
    refuse(400, "Название канала — от 2 до 100 символов");
  // The creator is a member from the start, so a new channel has one subscriber and appears in its
  // owner's list.
  return createRoom(service, {
    kind: "channel",
    creator: userId,
    name,
    members: { [userId]: {} },
    channel: {
      username: freeHandle(service, fields.username ?? ""),
      description: fields.description?.trim() ?? "",
      sign_posts: fields.sign_posts === true,
      comments_enabled: true,
    },
  });
}

/**
 * Rooms that aren't channels give undefined and never match. An empty handle would match any
 * channel without one, so callers must rule it out first.
 */
const findByHandle = (service: Service, handle: string): Room | undefined =>
  rooms(service).find(({ channel }) => channel?.username.toLowerCase() === handle.toLowerCase());

function freeHandle(service: Service, given: string, ownId?: string): string {
  const handle = given.trim().replace(/^@/, "");
  if (!handle) return "";
  if (!HANDLE.test(handle)) refuse(400, "Имя канала — от 3 до 32 латинских букв, цифр и _");
  const taken = findByHandle(service, handle);
  return taken && taken.id !== ownId ? refuse(400, "Это имя канала уже занято") : handle;
}

/** "https://…/name", "…/s/name" or "@name"; the address itself is never visited. */
function outsideHandle(link: string): string {
  const handle = /^(?:(?:https?:\/\/)?[\w.-]+\.\w+\/(?:s\/)?|@)(\w{3,32})\/?(?:[?#].*)?$/.exec(
    link.trim(),
  )?.[1];
  return handle ?? refuse(400, "Это не похоже на ссылку на публичный канал");
}

/**
 * For someone already subscribed the room comes back untouched; writing `read_at` again would mark
 * their unread posts as read. Callers must go on with the returned room, as the one they passed
 * may lack the new member.
 */
export function subscribe(service: Service, room: Room, userId: string): Room {
  // what was posted before isn't unread
  return Object.hasOwn(room.members, userId)
    ? room
    : patchMember(service, room.id, userId, { read_at: service.now() });
}

/**
 * Ids without an account are dropped. The owner comes first, and the admins keep the order of the
 * members, as sorting is stable.
 */
const adminsOf = (service: Service, room: Room) =>
  memberIds(room)
    .filter((id) => managesChannel(room, id))
    .flatMap((id) => accountsOf(service).get(id) ?? [])
    .map((account) => ({
      ...personOf(service, account),
      role: account.id === room.creator ? "owner" : "admin",
    }))
    .sort((a, b) => Number(b.role === "owner") - Number(a.role === "owner"));

export function channels(api: Api, service: Service): void {
  // Holds only timers still waiting, so that closing can cancel them.
  const timers = new Set<NodeJS.Timeout>();

  // A room of another kind gets the same 404 as a missing one, so the channel routes can't be used
  // to open a chat.
  const find = (id: string): Room => {
    const room = rooms(service).get(id);
    return room?.kind === "channel" ? room : refuse(404, "Такого канала нет");
  };
  // The order matters: an owner or admin may also be a member, and would be called a subscriber if
  // that were asked first.
  const roleOf = (room: Room, userId: string): ChannelRecord["my_role"] => {
    if (room.creator === userId) return "owner";
    if (managesChannel(room, userId)) return "admin";
    return Object.hasOwn(room.members, userId) ? "subscriber" : null;
  };
  const show = (room: Room, userId: string): ChannelView => {
    // The handle is taken out of the spread because it is stored as "" when absent but shown as
    // null.
    const { username, ...fields } = room.channel!;
    // A mute with an end is compared with the clock at each showing: one until 12:00 is shown as
    // off at 12:01, even if `muted` is still true.
    const mute = memberOf(room, userId);
    // The list of admins is added only for those who manage the channel; for others the field is
    // absent, not empty.
    return {
      id: room.id,
      name: room.name ?? "",
      avatar_url: room.avatar_url ?? null,
      username: username || null,
      ...fields,
      subscribers_count: memberIds(room).length,
      my_role: roleOf(room, userId),
      muted: mute.muted === true && (!mute.muted_until || Date.parse(mute.muted_until) > Date.now()),
      notify_sound: room.notify_sound ?? null,
      ...(managesChannel(room, userId) && { admins: adminsOf(service, room) }),
    };
  };
  /** The user's own devices show the channel in their list, or no longer do. */
  const tellOwn = (userId: string) => service.push([userId], { type: "chat_changed" });

  api.get("/channels/", (c) => {
    const { userId } = callerOf(c);
    // Own means joined, not only created: subscribers find the channel here too.
    const own = rooms(service).filter(
      ({ kind, members }) => kind === "channel" && Object.hasOwn(members, userId),
    );
    return c.json({ channels: own.map((room) => show(room, userId)) });
  });

  // Stands before "/channels/:id/", whose pattern would also fit "discover".
  api.get("/channels/discover/", (c) => {
    const { userId } = callerOf(c);
    const wanted = (c.req.query("q") ?? "").trim().replace(/^@/, "").toLowerCase();
    // An empty query finds nothing rather than everything. The line break between name and handle
    // keeps a match from running across both: "bc" doesn't find a channel named "ab" with the
    // handle "cde".
    const hits = rooms(service)
      .filter(({ channel, name }) =>
        Boolean(channel && wanted && `${name}\n${channel.username}`.toLowerCase().includes(wanted)),
      )
      .map((room) => show(room, userId))
      .sort((a, b) => (b.subscribers_count ?? 0) - (a.subscribers_count ?? 0));
    // Cut after sorting, so the channels with the most subscribers are the ones that stay.
    return c.json({ channels: hits.slice(0, FOUND) });
  });

  api.get("/channels/by-handle/:handle/", (c) => {
    const { userId } = callerOf(c);
    const room = findByHandle(service, c.req.param("handle")) ?? refuse(404, "Такого канала нет");
    return c.json(show(room, userId));
  });

  api.post("/channels/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const room = openChannel(service, userId, {
      name: textOf(body, "name"),
      username: textOf(body, "username"),
      description: textOf(body, "description"),
      sign_posts: body.sign_posts === true,
    });
    // The new channel has to appear on the owner's other devices as well.
    tellOwn(userId);
    return c.json({ channel: show(room, userId) }, 201);
  });

  api.post("/channels/from-telegram/", async (c) => {
    const { userId } = callerOf(c);
    // Throws out an unsuitable link before anything is created.
    const handle = outsideHandle(textOf(await bodyOf(c), "url"));
    // A handle that exists already, whoever made the channel, leads to that channel: the caller
    // just joins it, and no second one is made.
    const known = findByHandle(service, handle);
    const room =
      known ??
      createRoom(service, {
        kind: "channel",
        creator: OUTSIDE,
        name: handle,
        members: {},
        channel: {
          username: handle,
          description: "",
          sign_posts: false,
          comments_enabled: true,
          tg_state: "pending",
        },
      });
    // Only a new channel needs a timer. Someone who joins while it is pending waits for the one
    // already running.
    if (!known) connectSoon(room.id);
    const joined = subscribe(service, room, userId);
    tellOwn(userId);
    return c.json({ channel: show(joined, userId) }, 201);
  });

  const connect = (id: string) => {
    // Read again by id, because the room may have changed or gone while the timer ran.
    const room = rooms(service).get(id);
    if (!room?.channel) return;
    // Such a channel ends in "error" and gets no posts.
    if (room.channel.username === UNREACHABLE) {
      patchRoom(service, room, { channel: { ...room.channel, tg_state: "error" } });
      return;
    }
    // The old fields are spread in so that the handle and the settings stay beside the new state.
    // The posts then go to the patched room, not the pending one.
    const active = patchRoom(service, room, { channel: { ...room.channel, tg_state: "active" } });
    for (const content of OUTSIDE_POSTS) post(service, active, OUTSIDE, { content, silent: true });
    tellChanged(service, active);
  };
  const connectSoon = (id: string) => {
    const timer = setTimeout(() => {
      timers.delete(timer);
      connect(id);
    }, CONNECTING_MS);
    // A waiting channel mustn't keep the process alive on its own.
    timer.unref();
    timers.add(timer);
  };
  // a restart in between must not leave them waiting for ever
  for (const room of rooms(service).filter(({ channel }) => channel?.tg_state === "pending")) {
    connectSoon(room.id);
  }
  // Without this, a timer could still write to the service after it has closed.
  service.on("closing", () => {
    for (const timer of timers) clearTimeout(timer);
  });

  api.get("/channels/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(show(find(c.req.param("id")), userId));
  });

  // Admins may change the picture and the sound, and the owner everything. Changes are gathered
  // first and written once, so an admin who sends a picture together with a name gets 403 and the
  // room keeps its old picture too.
  api.patch("/channels/:id/", async (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    const isOwner = room.creator === userId;
    if (!managesChannel(room, userId)) refuse(403, "Менять канал могут только его владелец и админы");
    const body = await bodyOf(c);
    // Tells a missing key from an empty value: `username: ""` gives the handle up, while leaving
    // it out keeps it.
    const has = (key: string) => Object.hasOwn(body, key);
    const changes: Partial<Room> = {};
    if (has("avatar_url")) changes.avatar_url = pictureOf(service, body.avatar_url);
    if (has("notify_sound_id")) changes.notify_sound = soundOf(service, body.notify_sound_id);
    const ownerOnly = ["name", "username", "description", "sign_posts", "comments_enabled"];
    if (ownerOnly.some(has)) {
      if (!isOwner) refuse(403, "Это меняет только владелец канала");
      if (has("name")) {
        const name = textOf(body, "name").trim();
        if (name.length < NAME.least || name.length > NAME.most) {
          refuse(400, "Название канала — от 2 до 100 символов");
        }
        changes.name = name;
      }
      // Starts from the present fields, so that those not sent survive. The two switches turn on
      // only for a literal true; anything else that is sent turns them off.
      changes.channel = {
        ...room.channel!,
        ...(has("username") && { username: freeHandle(service, textOf(body, "username"), room.id) }),
        ...(has("description") && { description: textOf(body, "description").trim() }),
        ...(has("sign_posts") && { sign_posts: body.sign_posts === true }),
        ...(has("comments_enabled") && { comments_enabled: body.comments_enabled === true }),
      };
    }
    const changed = patchRoom(service, room, changes);
    // Every member is told, not only the caller, since what changed shows in their lists too.
    service.push(memberIds(changed), { type: "group_updated", chat_id: room.id });
    return c.json(show(changed, userId));
  });

  api.delete("/channels/:id/", (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    // Admins can't do this, however much else they may change.
    if (room.creator !== userId) refuse(403, "Удалить канал может только его владелец");
    removeRoom(service, room, userId);
    return c.body(null, 204);
  });

  api.post("/channels/:id/subscribe/", (c) => {
    const { userId } = callerOf(c);
    // Subscribing again is harmless and answers in the same way.
    const room = subscribe(service, find(c.req.param("id")), userId);
    // the device that asked as well: the channel is new in its list too
    tellOwn(userId);
    return c.json(show(room, userId));
  });

  api.post("/channels/:id/leave/", (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    // visitors see the button as well, and may press it
    if (!Object.hasOwn(room.members, userId)) return c.json(show(room, userId));
    // Comes after the check for visitors and before any change, so the owner always remains a
    // member.
    if (room.creator === userId) refuse(403, "Владелец не может отписаться от своего канала");
    // Builds a new map without the caller. Their `read_at` and rights go with the entry, so
    // whoever returns does so as a plain subscriber.
    const { [userId]: _gone, ...members } = room.members;
    const left = patchRoom(service, room, { members });
    // not "removed": the channel stays open on screen, as visitors see it
    tellOwn(userId);
    return c.json(show(left, userId));
  });

  api.post("/channels/:id/mute/", async (c) => {
    const caller = callerOf(c);
    const room = roomOf(service, caller.userId, c.req.param("id"));
    // Only a literal true passes null on; false or a missing field passes 0.
    return c.json(muteRoom(service, room, caller, (await bodyOf(c)).muted === true ? null : 0));
  });

  api.get("/channels/:id/posts/", (c) => {
    const { userId } = callerOf(c);
    // Membership isn't asked for, since visitors may read a channel before following it.
    return c.json(feedPage(service, find(c.req.param("id")), userId, c.req.query()));
  });

  api.post("/channels/:id/posts/check/", async (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    // The ids go on just as the client sent them; nothing here checks their form.
    return c.json({ gone: gonePosts(service, room, userId, (await bodyOf(c)).ids) });
  });

  api.get("/channels/:id/admins/", (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    if (!managesChannel(room, userId)) refuse(403, "Список видят только владелец и админы канала");
    return c.json({ admins: adminsOf(service, room) });
  });

  api.post("/channels/:id/admins/", async (c) => {
    const { userId } = callerOf(c);
    const room = find(c.req.param("id"));
    if (room.creator !== userId) refuse(403, "Админов назначает только владелец канала");
    const body = await bodyOf(c);
    const target = textOf(body, "user_id");
    // The owner can't be the target, so this route can't take away or overwrite their own entry.
    if (!accountsOf(service).get(target) || target === userId) refuse(404, "Такого человека нет");
    const isAdded = body.action === "add";
    // Stops here because subscribing below would otherwise make a member of someone whose rights
    // are merely being taken away.
    if (!isAdded && !Object.hasOwn(room.members, target)) return c.json({ admins: adminsOf(service, room) });
    // Whoever is made an admin is subscribed first, so that there is an entry to hold the rights.
    // An empty list is written for an admin and undefined for a former one, who stays subscribed.
    const changed = patchMember(service, subscribe(service, room, target).id, target, {
      rights: isAdded ? [] : undefined,
    });
    // Only the owner and the person concerned are told; other subscribers don't see the list of
    // admins.
    service.push([userId, target], { type: "group_updated", chat_id: room.id });
    return c.json({ admins: adminsOf(service, changed) });
  });
}
