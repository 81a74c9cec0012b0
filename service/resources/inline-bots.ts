/*
 * Lets a person ask a bot from the text field and post one of its answers. A query makes the
 * answers at once, keeps them in memory under fresh ids and pushes them to the asker alone, with
 * the delay of that bot. Choosing looks the answer up by those ids and posts its text as the
 * caller's message, marked with the bot. Kept queries and running timers are both dropped on reset
 * and closing.
 */
import { randomUUID } from "node:crypto";
import type { InlineResult } from "@/server/api/records";
import { compose, findSent } from "../chatting/composing";
import { botAccount } from "../chatting/opening";
import { post, requireWriter } from "../chatting/posting";
import { roomOf } from "../chatting/rooms";
import { messageFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";

/**
 * Longer queries are cut and not refused.
 */
const LONGEST_QUERY = 256;
/** Queries that nobody chose from are forgotten, the oldest first. */
const MOST_KEPT = 200;

interface Answer {
  title: string;
  /** What is posted when it is chosen. */
  text: string;
  /** Code of the emoji that stands beside it. */
  picture: string;
}

interface Bot {
  username: string;
  bio: string;
  /** Until its answers come; 0 brings them before the reply to the query, without it none ever come. */
  delayMs?: number;
  /**
   * An empty list is a valid answer: the client is still told, with no results.
   */
  answer: (query: string) => Answer[];
}

/**
 * From 1 to sides, both included: with 6, a random 0.99 gives 5 + 1.
 */
const roll = (sides: number): number => 1 + Math.floor(Math.random() * sides);

/** By the name that one types. The last three are as bots sometimes are. */
const BOTS: Record<string, Bot> = {
  letters: {
    username: "letters",
    bio: "Пишу то же самое, но иначе",
    delayMs: 300,
    // Spreading splits by code points, so a simple emoji isn't torn in half when the text is
    // spaced out or reversed.
    answer: (query) => [
      { title: "Громко", text: query.toUpperCase(), picture: "1f4e3" },
      { title: "С расстановкой", text: [...query].join(" "), picture: "1f40c" },
      { title: "Задом наперёд", text: [...query].reverse().join(""), picture: "1f643" },
    ],
  },
  dice: {
    username: "dice",
    bio: "Решаю за вас",
    delayMs: 0,
    // Thrown when the query is asked. The text is kept, so what gets posted is the throw that was
    // shown.
    answer: (query) => [
      { title: "Бросить кубик", text: `🎲 ${query}: ${roll(6)}`, picture: "1f3b2" },
      { title: "Да или нет", text: `🔮 ${query}: ${roll(2) === 1 ? "да" : "нет"}`, picture: "1f52e" },
    ],
  },
  nothing: { username: "nothing", bio: "Ищу и не нахожу", delayMs: 300, answer: () => [] },
  snail: {
    username: "snail",
    bio: "Отвечаю не спеша",
    delayMs: 15_000,
    answer: (query) => [{ title: "Наконец-то", text: `🐌 ${query}`, picture: "1f40c" }],
  },
  silent: { username: "silent", bio: "", answer: () => [] },
};

/**
 * What choosing needs later. The chat and the text come from here, so the client can't swap them
 * when it chooses.
 */
interface Query {
  userId: string;
  chatId: string;
  botId: string;
  botName: string;
  answers: Map<string, Answer>;
}

/** Bots that one asks from the text field: "@dice who washes up?". */
export function inlineBots(api: Api, service: Service): void {
  const queries = new Map<string, Query>();
  const timers = new Set<NodeJS.Timeout>();
  // The timers must go too, or answers to forgotten queries would still be pushed.
  const forget = () => {
    for (const timer of timers) clearTimeout(timer);
    timers.clear();
    queries.clear();
  };
  service.on("reset", forget);
  service.on("closing", forget);

  api.post("/bots/inline/query/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const name = textOf(body, "bot").toLowerCase();
    // Only own keys count, so a name such as "constructor" isn't taken for a bot.
    const bot = Object.hasOwn(BOTS, name) ? BOTS[name]! : refuse(404, "Бот не найден");
    const room = roomOf(service, userId, textOf(body, "chat_id"));
    const query = textOf(body, "query").trim().slice(0, LONGEST_QUERY);
    if (!query) refuse(400, "Пустой запрос");

    const { id: botId } = await botAccount(service, `inline-${name}`, {
      username: bot.username,
      bio: bot.bio,
    });
    // The ids are new for each query, which lets a result's id serve as the client_id of the
    // message.
    const answers = new Map(bot.answer(query).map((answer) => [randomUUID(), answer]));
    const queryId = randomUUID();
    queries.set(queryId, { userId, chatId: room.id, botId, botName: bot.username, answers });
    // A Map keeps the order of insertion, so the first keys are the oldest. With 201 kept, one
    // goes; up to 200 the slice is empty.
    for (const old of [...queries.keys()].slice(0, Math.max(0, queries.size - MOST_KEPT)))
      queries.delete(old);

    const results = [...answers].map(
      ([id, { title, text, picture }]): InlineResult => ({
        id,
        title,
        description: text,
        thumb_url: `/media/noto/${picture}/emoji.svg`,
      }),
    );
    // The results are ready here already; a bot's delay only holds back the telling.
    const tell = () => service.push([userId], { type: "inline_results", query_id: queryId, results });
    // A bot without delayMs passes both branches: the query gets its id, but no results follow.
    if (bot.delayMs === 0) tell();
    else if (bot.delayMs) {
      const timer = setTimeout(() => {
        // A timer that has fired leaves the set, which so holds only those still waiting.
        timers.delete(timer);
        tell();
      }, bot.delayMs);
      timers.add(timer);
    }
    return c.json({ query_id: queryId });
  });

  api.post("/bots/inline/:id/choose/", async (c) => {
    const { userId } = callerOf(c);
    const query = queries.get(c.req.param("id"));
    const client_id = textOf(await bodyOf(c), "result_id");
    const answer = query?.answers.get(client_id);
    // A forgotten query, somebody else's and an unknown result all get the same reply.
    if (!query || query.userId !== userId || !answer) refuse(404, "Ответ бота устарел");
    const room = roomOf(service, userId, query.chatId);
    // browsers repeat a request by themselves
    const sent = findSent(service, room, userId, { client_id });
    // A repeat gets the message already posted, with 200 in place of 201. This comes before the
    // check for writing, so it works even if the caller may no longer write.
    if (sent) return c.json(messageFor(service, room, sent, userId));
    requireWriter(service, room, userId);
    // The client_id goes along so that findSent can recognise a repeat.
    const draft = compose(service, room, userId, { content: answer.text, client_id });
    const via_bot = { id: query.botId, username: query.botName };
    // The sender is the person who chose; the bot is named only in via_bot.
    const message = post(service, room, userId, { ...draft, via_bot });
    return c.json(messageFor(service, room, message, userId), 201);
  });
}
