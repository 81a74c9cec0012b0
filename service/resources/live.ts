import { hasBlocked, nameOf, profileOf } from "../chatting/people";
import { acquaintancesOf, isFeed, othersIn, type Room, rooms } from "../chatting/rooms";
import type { Api, Caller, Service } from "../context";

const ACTIVITIES = ["typing", "voice", "video", "stop"];

/** What people see of each other at once: who is there, who types, who roars. */
export function live(_api: Api, service: Service): void {
  /** The chat of a frame, if its sender is in it and the others know each other. */
  const roomOfFrame = ({ userId }: Caller, frame: Record<string, unknown>): Room | null => {
    const room = rooms(service).get(String(frame.chat));
    if (!room || isFeed(room) || room.pending_for) return null;
    return Object.hasOwn(room.members, userId) ? room : null;
  };
  const listenersOf = (room: Room, { userId }: Caller): string[] =>
    othersIn(room, userId).filter((id) => !hasBlocked(service, id, userId));

  service.on("presence", (userId, online) => {
    const profile = profileOf(service, userId);
    if (!profile || profile.hide_online) return;
    service.push(acquaintancesOf(service, userId), { type: "presence", profile_id: userId, online });
  });

  service.onFrame("activity", (sender, frame) => {
    const room = roomOfFrame(sender, frame);
    if (!room || !ACTIVITIES.includes(String(frame.kind))) return;
    // never to the sender's own devices: they would show the user typing to themselves
    service.push(listenersOf(room, sender), {
      type: "activity",
      chat_id: room.id,
      user_id: sender.userId,
      username: nameOf(service, sender.userId),
      kind: frame.kind,
    });
  });

  service.onFrame("rov", (sender, frame) => {
    const room = roomOfFrame(sender, frame);
    if (!room) return;
    const willing = listenersOf(room, sender).filter((id) => profileOf(service, id)?.rov_enabled !== false);
    service.push(willing, {
      type: "rov",
      on: frame.on === true,
      from_username: nameOf(service, sender.userId),
    });
  });
}
