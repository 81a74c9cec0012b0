/** What the service says of bots that one asks from the text field. */
export default {
  "Бот не найден": "Bot not found",
  "Пустой запрос": "The query is empty",
  "Ответ бота устарел": "The bot's answer has expired",
  "Такого бота нет": "There is no such bot",
  "У бота нет мини-приложения": "This bot has no mini app",
  "Бот не предлагал этот адрес": "The bot hasn't offered this address",
  "Приложение открыто не вами или слишком давно": "The app was opened by somebody else or too long ago",
};
