/*
 * Registers the routes that list, open, remove, mute and pin chats and answer chat requests. A
 * handler takes the caller from the request, looks the room up on that caller's behalf, and leaves
 * the change itself to the helpers in `chatting`. Changes to a member's own state are pushed to
 * that person alone, so other devices can fetch the list again, while an accepted request is
 * announced to all members.
 */
import { createHash } from "node:crypto";
import type { MuteSpan, MuteState } from "@/server/api/records";
import { forgetPerson } from "../chatting/deleting";
import { leaveRoom, openDirect, openGroup, openSaved, removeRoom } from "../chatting/opening";
import { groupRoleOf, participantsOf } from "../chatting/people";
import { pictureOf } from "../chatting/pictures";
import { patchMember, patchRoom, type Room, readableRoom, roomOf, roomsOf } from "../chatting/rooms";
import { chatFor, openChatFor } from "../chatting/views";
import { type Api, bodyOf, type Caller, callerOf, refuse, type Service, textOf } from "../context";

const HOUR_MS = 3_600_000;
const SPANS: Record<MuteSpan, number | null> = {
  "1h": HOUR_MS,
  "4h": 4 * HOUR_MS,
  "8h": 8 * HOUR_MS,
  forever: null,
  off: 0,
};

/** One state for chats and channels; null is for ever, 0 is off. */
export function muteRoom(service: Service, room: Room, caller: Caller, spanMs: number | null): MuteState {
  // Four hours give `muted: true` and a time 14,400,000 ms from now; null gives `muted: true` with
  // no end; 0 gives `muted: false`. Both null and 0 leave `muted_until` null, so `muted` is what
  // tells them apart.
  const state: MuteState = {
    muted: spanMs !== 0,
    muted_until: spanMs ? new Date(Date.now() + spanMs).toISOString() : null,
  };
  patchMember(service, room.id, caller.userId, state);
  service.push([caller.userId], { type: "chat_changed" });
  return state;
}

/** The list of chats, and everything that a member does with a chat as a whole. */
export function chats(api: Api, service: Service): void {
  api.get("/chats/", (c) => {
    const { userId } = callerOf(c);
    // A chat without messages is placed by its creation time. The times are compared as text,
    // which needs them all in one format that sorts by date.
    const lastTimeOf = (chat: { last_message_at?: string | null; created_at?: string }) =>
      chat.last_message_at ?? chat.created_at ?? "";
    const list = roomsOf(service, userId)
      .map((room) => chatFor(service, room, userId))
      .sort((a, b) => (lastTimeOf(a) < lastTimeOf(b) ? 1 : -1));
    // Serialized once, so the bytes that are hashed are the very bytes sent.
    const body = Buffer.from(JSON.stringify(list));
    // The user's id goes into the hash so that two people with equal lists, for example empty
    // ones, still get different tags.
    const tag = `"${createHash("sha1").update(userId).update(body).digest("base64url")}"`;
    c.header("ETag", tag);
    // A tag may come back marked as weak, `W/"..."`; the prefix is cut off before comparing.
    if (c.req.header("If-None-Match")?.replace(/^W\//, "") === tag) return c.body(null, 304);
    return c.body(body, 200, { "Content-Type": "application/json" });
  });

  api.post("/chats/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // Anything but an array counts as nobody. A direct chat uses the first id and ignores the
    // rest.
    const ids = (Array.isArray(body.participants) ? (body.participants as unknown[]) : []).map(String);
    const room = body.is_group
      ? openGroup(service, userId, {
          ids,
          name: textOf(body, "name"),
          avatarUrl: pictureOf(service, body.avatar_url),
        })
      : openDirect(service, userId, ids[0] ?? "");
    return c.json(openChatFor(service, room, userId), 201);
  });

  // Registered ahead of `/chats/:id/`, which would otherwise take "saved" for an id.
  api.get("/chats/saved/", (c) => {
    const { userId } = callerOf(c);
    return c.json(openChatFor(service, openSaved(service, userId), userId));
  });

  api.get("/chats/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(openChatFor(service, readableRoom(service, userId, c.req.param("id")), userId));
  });

  api.get("/chats/:id/participants/", (c) => {
    const room = roomOf(service, callerOf(c).userId, c.req.param("id"));
    return c.json(
      participantsOf(service, room).map((person) => ({ ...person, ...groupRoleOf(room, person.id) })),
    );
  });

  api.delete("/chats/:id/", (c) => {
    const { userId } = callerOf(c);
    const id = c.req.param("id");
    if (readableRoom(service, userId, id).kind === "wall") refuse(403, "Стену нельзя удалить");
    const room = roomOf(service, userId, id);
    if (room.kind === "saved") refuse(403, "Избранное нельзя удалить");
    // A member who doesn't own a group or channel only leaves it. The owner removes it for
    // everybody, and a direct chat is removed whichever side asks.
    const isShared = room.kind === "group" || room.kind === "channel";
    if (isShared && room.creator !== userId) leaveRoom(service, room, userId);
    else removeRoom(service, room, userId);
    return c.body(null, 204);
  });

  api.post("/chats/:id/leave/", (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    if (room.kind !== "group") refuse(400, "Это можно только в группе");
    leaveRoom(service, room, userId);
    return c.json({});
  });

  api.post("/chats/:id/mute/", async (c) => {
    const caller = callerOf(c);
    const room = roomOf(service, caller.userId, c.req.param("id"));
    const span = textOf(await bodyOf(c), "for");
    // `hasOwn` looks at the table's own keys only; with `in`, a word like "toString" would pass as
    // a span.
    if (!Object.hasOwn(SPANS, span)) refuse(400, "Неизвестный срок");
    return c.json(muteRoom(service, room, caller, SPANS[span as MuteSpan]));
  });

  const pin = (caller: Caller, id: string, pinned_at: string | null) => {
    patchMember(service, roomOf(service, caller.userId, id).id, caller.userId, { pinned_at });
    service.push([caller.userId], { type: "chat_changed" });
    return { pinned_at };
  };
  api.post("/chats/:id/pin/", (c) => c.json(pin(callerOf(c), c.req.param("id"), service.now())));
  api.delete("/chats/:id/pin/", (c) => c.json(pin(callerOf(c), c.req.param("id"), null)));

  /** The chat, for the one person who has to answer its request. */
  const requestOf = (userId: string, id: string): Room => {
    const room = roomOf(service, userId, id);
    // Accepting sets `pending_for` to null, so a second answer ends in this 400, as does one from
    // the person who asked.
    return room.pending_for === userId ? room : refuse(400, "Этот запрос уже не ждёт ответа");
  };
  api.post("/chats/:id/accept_request/", (c) => {
    const { userId } = callerOf(c);
    const room = patchRoom(service, requestOf(userId, c.req.param("id")), { pending_for: null });
    service.push(Object.keys(room.members), { type: "chat_request", chat_id: room.id });
    return c.json(openChatFor(service, room, userId));
  });
  api.post("/chats/:id/decline_request/", (c) => {
    const { userId } = callerOf(c);
    // The reason travels on into the `chat_removed` event, where it tells a declined request from
    // an ordinary deletion.
    removeRoom(service, requestOf(userId, c.req.param("id")), userId, "declined");
    return c.json({});
  });

  // Deleting an account happens elsewhere; this subscription is what clears the person out of the
  // chats.
  service.on("accountDeleted", (userId) => forgetPerson(service, userId));
}
