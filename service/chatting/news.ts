/*
 * Lets the service write to a person through a bot account. The system chat is found or created
 * first, and the message is then posted in the name of the room's creator, which is the bot.
 */
import type { Service } from "../context";
import { botAccount, createRoom } from "./opening";
import { post } from "./posting";
import { type Room, roomsOf } from "./rooms";

/** The chat in which the service itself speaks to somebody; made when it first has something to say. */
async function newsChat(service: Service, userId: string, created_at?: string): Promise<Room> {
  const bot = await botAccount(service, "ovk-news", {
    username: "OVK",
    bio: "Новости сервиса",
    readonly_bot: true,
    aura_color: "#4c8dff",
  });
  const known = roomsOf(service, userId).find(({ kind }) => kind === "system");
  if (known) return known;
  return createRoom(service, {
    kind: "system",
    name: "OVK",
    creator: bot.id,
    members: { [userId]: { read_at: service.now() }, [bot.id]: {} },
    ...(created_at && { created_at }),
  });
}

export async function tellNews(service: Service, userId: string, content: string, at?: string) {
  // With `at`, a newly made chat is dated to that time too, and `post` stores the message without
  // notifying anybody.
  const room = await newsChat(service, userId, at);
  return post(service, room, room.creator!, { content }, { at });
}
