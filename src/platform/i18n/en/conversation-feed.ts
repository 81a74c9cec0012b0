/** The messages of a conversation as a whole. */
export default {
  "Не удалось вернуться к последним сообщениям": "Couldn't return to the latest messages",
  "Сообщение не найдено — возможно, удалено": "Message not found; it may have been deleted",
  "Показать более ранние": "Show earlier messages",
  "Загружаю…": "Loading…",
  "Не удалось загрузить сообщения": "Couldn't load the messages",
  "Ищем сообщение…": "Looking for the message…",
  "К последним сообщениям": "To the latest messages",
  Вниз: "Down",
  "Новых сообщений: {n}. Вниз": "New messages: {n}. Down",
  "Закреплённое сообщение": "Pinned message",
};
