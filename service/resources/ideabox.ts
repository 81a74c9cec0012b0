import { botAccount, createRoom } from "../chatting/opening";
import { type Found, post } from "../chatting/posting";
import { type Room, roomsOf } from "../chatting/rooms";
import { openChatFor } from "../chatting/views";
import { type Api, callerOf, type Service } from "../context";

const IDEAS_SCREEN = "ideas";

/** The own conversation with the bot that collects ideas, made on first use. */
export async function openIdeabox(service: Service, userId: string): Promise<Room> {
  const find = () => roomsOf(service, userId).find(({ kind }) => kind === "ideabox");
  const known = find();
  if (known) return known;
  const bot = await botAccount(service, "ovk-ideas", {
    username: "Долгий ящик",
    bio: "Идеи и предложения разработчику",
    aura_color: "#f5a524",
  });
  // two devices may have asked at once
  const room =
    find() ??
    createRoom(service, {
      kind: "ideabox",
      name: "Долгий ящик",
      creator: bot.id,
      members: { [userId]: {}, [bot.id]: {} },
    });
  post(service, room, bot.id, {
    content: "Сюда складывают идеи для OVK. Что добавить, что поменять, что бесит?",
    buttons: [[{ text: "Открыть доску идей", data: IDEAS_SCREEN }]],
  });
  return room;
}

/** What a button of the bot asks the client to do. */
export function pressIdeaButton({ room }: Found, data: string): { open: string } | null {
  return room.kind === "ideabox" && data === IDEAS_SCREEN ? { open: "/profile/ideas" } : null;
}

export function ideabox(api: Api, service: Service): void {
  api.get("/ideabox/", async (c) => {
    const { userId } = callerOf(c);
    return c.json(openChatFor(service, await openIdeabox(service, userId), userId));
  });
}
