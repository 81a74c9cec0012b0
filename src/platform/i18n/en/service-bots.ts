/** What the service says of bots that one asks from the text field. */
export default {
  "Бот не найден": "Bot not found",
  "Пустой запрос": "The query is empty",
  "Ответ бота устарел": "The bot's answer has expired",
};
