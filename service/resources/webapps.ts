/*
 * Opens bots' mini apps for people and lists them. Opening checks that the bot offers the address,
 * remembers the person among its openers, and returns their data signed with an HMAC. The data
 * route takes that string back, and isOurs must accept it before the bot posts a reply in the
 * direct chat. The catalogue counts the remembered openers and puts the most used apps first.
 */
import { createHmac, timingSafeEqual } from "node:crypto";
import type { MiniAppBot, MiniAppListing, MiniAppSession, ProfileRecord } from "@/server/api/records";
import { post } from "../chatting/posting";
import { findRoom, messagesOf, roomOf, roomsOf } from "../chatting/rooms";
import { sightOf } from "../chatting/sight";
import { languageOfPerson } from "../chatting/translating";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountOf, accountsOf } from "../profiles";

const DAY_S = 24 * 60 * 60;

/** Who has ever opened a bot's app. */
interface Openers {
  /**
   * The bot's account id, so each bot has one record.
   */
  id: string;
  people: string[];
}

const openers = (service: Service) => service.store.collection<Openers>("webapp-openers");

/**
 * Picks three fields, so that the rest of the profile doesn't go out with the answer.
 */
const botOf = ({ id, username, avatar_url }: ProfileRecord): MiniAppBot => ({ id, username, avatar_url });

interface Button {
  data?: string;
  web_app?: { url?: string };
}

/** Whether the address stands in a button of this bot's messages that the person can see. */
function hasButton(service: Service, userId: string, botId: string, url: string): boolean {
  return roomsOf(service, userId).some((room) => {
    // Worked out once for each room, then asked only about messages that already match the bot and
    // the exact address.
    const sees = sightOf(service, room, userId);
    return messagesOf(service, room)
      .all()
      .some(
        (message) =>
          message.sender_id === botId &&
          ((message.buttons ?? []) as Button[][]).flat().some((button) => button.web_app?.url === url) &&
          sees(message),
      );
  });
}

const sign = (service: Service, text: string): string =>
  createHmac("sha256", service.sessions.secret("webapp")).update(text).digest("hex");

/** What the page learns of whoever opened it; its bot's server can check that it comes from us. */
function initData(service: Service, userId: string, botId: string, startParam: string): string {
  const { profile } = accountsOf(service).get(userId)!;
  // The page lies on another host, where a relative path would lead nowhere, so the avatar gets a
  // full address.
  const avatar = profile.avatar_url && new URL(profile.avatar_url, service.address()).href;
  const fields = new URLSearchParams({
    user: JSON.stringify({
      id: userId,
      username: profile.username,
      avatar_url: avatar || null,
      language: languageOfPerson(service, userId),
    }),
    auth_date: String(Math.floor(Date.now() / 1000)),
    bot_id: botId,
    ...(startParam && { start_param: startParam }),
  });
  // Signed before the signature itself is added. The order of the fields is part of the signed
  // text.
  fields.set("signature", sign(service, fields.toString()));
  return fields.toString();
}

/** Whether we gave this data to this person for this bot, not long ago. */
function isOurs(service: Service, data: string, userId: string, botId: string): boolean {
  const fields = new URLSearchParams(data);
  const given = Buffer.from(fields.get("signature") ?? "");
  // Taken out to get back the text that was signed; the other fields keep their order and are
  // encoded the same way again.
  fields.delete("signature");
  const own = Buffer.from(sign(service, fields.toString()));
  // timingSafeEqual throws on buffers of different lengths, so the lengths are compared first. A
  // missing signature is an empty buffer and fails here.
  if (given.length !== own.length || !timingSafeEqual(given, own)) return false;
  const user = JSON.parse(fields.get("user") ?? "{}") as { id?: string };
  const age = Date.now() / 1000 - Number(fields.get("auth_date"));
  // The signature alone isn't enough: the data must also be for this person and this bot. Age is
  // in seconds, so 23 hours (82,800) pass and a full day (86,400) doesn't.
  return user.id === userId && fields.get("bot_id") === botId && age < DAY_S;
}

/** Bots' mini apps: their pages lie elsewhere, the service introduces people to them. */
export function webapps(api: Api, service: Service): void {
  const bots = () =>
    accountsOf(service)
      .all()
      .filter(({ profile }) => profile.is_bot);

  api.post("/webapp/init/", async (c) => {
    const { id: userId } = accountOf(service, callerOf(c));
    const body = await bodyOf(c);
    const bot = accountsOf(service).get(textOf(body, "bot_id"));
    if (!bot?.profile.is_bot) refuse(404, "Такого бота нет");
    const chatId = textOf(body, "chat_id");
    if (chatId) roomOf(service, userId, chatId);
    const given = textOf(body, "url");
    const own = bot.profile.webapp_url ?? "";
    if (!given && !own) refuse(404, "У бота нет мини-приложения");
    // The bot's own address needs no button; any other must stand in one that this person can see.
    if (given && given !== own && !hasButton(service, userId, bot.id, given)) {
      refuse(400, "Бот не предлагал этот адрес");
    }
    const known = openers(service).get(bot.id)?.people ?? [];
    // The set keeps a person once however often they come, so the catalogue counts people, not
    // openings.
    openers(service).put({ id: bot.id, people: [...new Set([...known, userId])] });
    return c.json({
      url: given || own,
      init_data: initData(service, userId, bot.id, textOf(body, "start_param")),
      title: bot.profile.webapp_title ?? "",
      bot: botOf(bot.profile),
    } satisfies MiniAppSession);
  });

  api.post("/webapp/data/", async (c) => {
    const { id: userId } = accountOf(service, callerOf(c));
    const body = await bodyOf(c);
    const botId = textOf(body, "bot_id");
    if (!isOurs(service, textOf(body, "init_data"), userId, botId)) {
      refuse(403, "Приложение открыто не вами или слишком давно");
    }
    const room = findRoom(service, "direct", [userId, botId]);
    // Without a direct chat the data is dropped and none is created; the answer is the same.
    if (room) post(service, room, botId, { content: `Получено: ${textOf(body, "data")}` });
    return c.json({});
  });

  api.get("/webapps/", (c) => {
    callerOf(c);
    // With no query this is an empty string, which every text includes, so the whole list comes
    // back.
    const wanted = (c.req.query("q") ?? "").trim().toLowerCase();
    const apps = bots()
      .filter(({ profile }) => profile.webapp_url)
      .map(
        ({ id, profile }): MiniAppListing => ({
          bot: botOf(profile),
          title: profile.webapp_title || profile.username,
          description: profile.bio,
          users: openers(service).get(id)?.people.length ?? 0,
        }),
      )
      .filter(({ title, bot, description = "" }) =>
        [title, bot.username, description].some((text) => text.toLowerCase().includes(wanted)),
      )
      .sort((a, b) => (b.users ?? 0) - (a.users ?? 0));
    return c.json({ apps });
  });

  service.on("accountDeleted", (userId) => {
    // The account may have been a bot, whose own record goes first. The loop then takes the person
    // out of the other bots' lists and writes only those that change.
    openers(service).remove(userId);
    for (const { id, people } of openers(service).all()) {
      if (people.includes(userId)) {
        openers(service).put({ id, people: people.filter((person) => person !== userId) });
      }
    }
  });
}
