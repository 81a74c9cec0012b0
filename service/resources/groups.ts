/*
 * Changes who is in a group, what its admins may do, and its name, picture, sound and pet limit.
 * The handlers find the room for the caller, check the right that the action needs, store the
 * change and then push an event to those concerned. Adding people to a direct chat turns that same
 * room into a group. The push carries little more than the chat id, while the caller gets the
 * result in the reply.
 */
import { freshMembers, leaveRoom, requireInvitable } from "../chatting/opening";
import { nameOf } from "../chatting/people";
import { pictureOf } from "../chatting/pictures";
import {
  GROUP_RIGHTS,
  memberIds,
  memberOf,
  patchMember,
  patchRoom,
  type Room,
  requireRight,
  rightsIn,
  roomOf,
} from "../chatting/rooms";
import { openChatFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { keepPetLimit } from "../pets";
import { soundOf } from "./sounds";

/**
 * Both ends are allowed.
 */
const PET_LIMIT = { least: 0, most: 10 };

/** Members of groups, their rights, and what a group looks like. */
export function groups(api: Api, service: Service): void {
  // By default this reaches all members of the room it is given, so pass the patched room unless
  // the list is named.
  const tellUpdated = (room: Room, userIds = memberIds(room)) =>
    service.push(userIds, { type: "group_updated", chat_id: room.id });

  api.post("/chats/:id/add_participants/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    // A group asks for the "add" right. A direct chat needs none, but is refused while pending_for
    // is set, and so is a room of another kind.
    if (room.kind === "group") requireRight(room, userId, "add");
    else if (room.kind !== "direct" || room.pending_for) refuse(400, "Это можно только в группе");
    const { participants } = await bodyOf(c);
    // Those who are already members drop out here, so their stored rights and other fields are not
    // overwritten by a fresh entry below.
    const ids = (Array.isArray(participants) ? (participants as unknown[]) : [])
      .map(String)
      .filter((id) => !Object.hasOwn(room.members, id));
    // Leaves before the patch, so a direct chat stays direct when nobody new was named.
    if (ids.length === 0) return c.json(openChatFor(service, room, userId));
    requireInvitable(service, userId, ids);

    const newcomers = freshMembers(service, ids);
    // what two people said to each other before stays between them
    const sees_from = room.kind === "direct" ? service.now() : undefined;
    // When a group grows, sees_from is undefined and the field is not added at all.
    for (const id of ids) newcomers[id] = { ...newcomers[id], ...(sees_from && { sees_from }) };
    // Members and kind change in one patch. The name lists the two who were talking first and then
    // the newcomers.
    const grown = patchRoom(service, room, {
      members: { ...room.members, ...newcomers },
      ...(room.kind === "direct" && {
        kind: "group",
        creator: userId,
        name: [...memberIds(room), ...ids].map((id) => nameOf(service, id)).join(", "),
        pet_limit: 3,
      }),
    });
    // Those who were there hear of a changed group; for the newcomers the whole chat is new, so
    // they get another event.
    tellUpdated(grown, memberIds(room));
    service.push(ids, { type: "chat_changed" });
    return c.json(openChatFor(service, grown, userId));
  });

  /** The member that somebody wants to act upon; the owner and oneself are out of reach. */
  const targetOf = (room: Room, userId: string, id: string): string => {
    // Only own keys count as members, so an id such as "constructor" is not found by way of the
    // prototype.
    if (!Object.hasOwn(room.members, id) || id === userId) refuse(404, "Такого участника нет");
    if (id === room.creator) refuse(403, "Владельца группы это не касается");
    return id;
  };

  api.post("/chats/:id/remove_participant/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    requireRight(room, userId, "remove");
    const target = targetOf(room, userId, textOf(await bodyOf(c), "user_id"));
    // Having rights at all is what marks an admin here. Admins with the "remove" right can remove
    // plain members but not each other.
    if (memberOf(room, target).rights && room.creator !== userId) {
      refuse(403, "Админа может удалить только владелец группы");
    }
    leaveRoom(service, room, target, userId, "removed");
    return c.json({});
  });

  api.post("/chats/:id/set_admin/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    requireRight(room, userId, "admins");
    const body = await bodyOf(c);
    const target = targetOf(room, userId, textOf(body, "user_id"));
    const wanted = Array.isArray(body.rights) ? (body.rights as unknown[]) : [];
    const had = memberOf(room, target).rights ?? [];
    const own = rightsIn(room, userId);
    // rights that one lacks can be neither given nor taken
    if (
      GROUP_RIGHTS.some((right) => wanted.includes(right) && !own.includes(right) && !had.includes(right))
    ) {
      refuse(403, "Можно дать только те права, что есть у вас");
    }
    // Rights the caller holds follow the request, the others stay as they were. If the caller has
    // "admins" and "info", the target had "remove" and "info" is wanted, the result holds both
    // "info" and "remove".
    const rights = GROUP_RIGHTS.filter((right) => (own.includes(right) ? wanted : had).includes(right));
    // Taking the last right away is the job of remove_admin.
    if (rights.length === 0) refuse(400, "Выберите хотя бы одно право");
    tellUpdated(patchMember(service, room.id, target, { rights }));
    return c.json({ group_role: "admin", group_rights: rights });
  });

  api.post("/chats/:id/remove_admin/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    requireRight(room, userId, "admins");
    const target = targetOf(room, userId, textOf(await bodyOf(c), "user_id"));
    // It has to be undefined and not an empty list, which would still count as an admin in
    // remove_participant.
    tellUpdated(patchMember(service, room.id, target, { rights: undefined }));
    return c.json({});
  });

  api.post("/chats/:id/configure/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    requireRight(room, userId, "info");
    const body = await bodyOf(c);
    // Only fields present in the body get in, so the rest of the room stays untouched. A refusal
    // at any field comes before the patch, so nothing is stored by halves.
    const changes: Partial<Room> = {};
    if (Object.hasOwn(body, "name")) {
      changes.name = textOf(body, "name").trim() || refuse(400, "Группе нужно название");
    }
    if (Object.hasOwn(body, "avatar_url")) changes.avatar_url = pictureOf(service, body.avatar_url);
    if (Object.hasOwn(body, "notify_sound_id")) changes.notify_sound = soundOf(service, body.notify_sound_id);
    if (Object.hasOwn(body, "pet_limit")) {
      const limit = Number(body.pet_limit);
      // "3" becomes 3 and fits; 2.5, 11 and -1 are refused.
      const fits = Number.isInteger(limit) && limit >= PET_LIMIT.least && limit <= PET_LIMIT.most;
      changes.pet_limit = fits ? limit : refuse(400, "В группе может жить до десяти питомцев");
    }
    const changed = patchRoom(service, room, changes);
    // Needs the patched room, because the new limit has to be in it.
    keepPetLimit(service, changed);
    tellUpdated(changed);
    return c.json(openChatFor(service, changed, userId));
  });
}
