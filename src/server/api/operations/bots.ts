/*
 * Builds the requests that start a bot, query it inline and serve the web apps it opens. Each
 * entry turns its arguments into the snake_case body or query that the server reads, then chains
 * the expected reply and a text for failure. `operations` makes the table of calls out of these
 * descriptions.
 */
import { filled, GET, operations, POST } from "../operation";
import type { MiniAppListing, MiniAppSession } from "../records";

interface MiniAppOptions {
  url?: string;
  chatId?: string | null;
  startParam?: string;
}

export const bots = operations({
  startBot: (botId: string) =>
    POST`/bots/${botId}/start/`.mayGive<{ chat_id: string }>().errorOr("Не удалось начать"),
  inlineQuery: (bot: string, query: string, chatId: string) =>
    POST`/bots/inline/query/`
      .json({ bot, query, chat_id: chatId })
      .mayGive<{ query_id: string }>()
      .errorOr("Бот не отвечает"),
  inlineChoose: (queryId: string, resultId: string) =>
    POST`/bots/inline/${queryId}/choose/`.json({ result_id: resultId }).mayGive().errorOr("Не вышло"),
  // The `{}` default lets a caller pass the bot id alone. `bot_id` stays outside `filled`, so it
  // is part of the body whatever the other three hold.
  webappInit: (botId: string, { url, chatId, startParam }: MiniAppOptions = {}) =>
    POST`/webapp/init/`
      .json({ bot_id: botId, ...filled({ url, chat_id: chatId, start_param: startParam }) })
      .mayGive<MiniAppSession>()
      .errorOr("Не удалось открыть приложение"),
  listMiniApps: (query = "") =>
    GET`/webapps/`
      .ask(filled({ q: query }))
      .lists<MiniAppListing>("apps")
      .or("Не удалось загрузить мини-приложения"),
  webappSendData: (botId: string, initData: string, data: string) =>
    POST`/webapp/data/`
      .json({ bot_id: botId, init_data: initData, data })
      .errorOr("Не удалось отправить данные боту"),
});
