/*
 * Starts the talk between a person and a bot: finds or opens their direct chat and answers with
 * its id. The bot greets only in a new chat, so starting it again posts nothing.
 */
import { createRoom, freshMembers, tellOpened } from "../chatting/opening";
import { post } from "../chatting/posting";
import { findRoom } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";
import { accountOf, accountsOf } from "../profiles";

/** The first word of a bot to whoever starts it. */
function greetingOf(webappUrl = "") {
  const start = { text: "Начать", data: "start" };
  if (!webappUrl) return { content: "Здравствуйте! Чем помочь?", buttons: [[start]] };
  // Without the closing slash, URL would replace the last part of the path: /app would give
  // /hello/, while /app/ gives /app/hello/.
  const page = new URL("hello/", webappUrl.endsWith("/") ? webappUrl : `${webappUrl}/`).href;
  return {
    content: "Здравствуйте! Откройте приложение или нажмите «Начать».",
    buttons: [[{ text: "Открыть приложение", web_app: { url: page } }], [start]],
  };
}

export function bots(api: Api, service: Service): void {
  api.post("/bots/:id/start/", (c) => {
    const { id: userId } = accountOf(service, callerOf(c));
    const bot = accountsOf(service).get(c.req.param("id"));
    // An ordinary account is refused just like an unknown id.
    if (!bot?.profile.is_bot) refuse(404, "Такого бота нет");
    const known = findRoom(service, "direct", [userId, bot.id]);
    if (known) return c.json({ chat_id: known.id });
    const room = createRoom(service, {
      kind: "direct",
      creator: userId,
      members: freshMembers(service, [userId, bot.id]),
    });
    tellOpened(service, room);
    post(service, room, bot.id, greetingOf(bot.profile.webapp_url));
    return c.json({ chat_id: room.id });
  });
}
