/** The page with the chat list and the open chat. */
export default {
  "Выберите чат": "Choose a chat",
  "Слева — список чатов. Откройте любой, чтобы начать переписку или позвонить.":
    "Your chats are on the left. Open any of them to write or call.",
  "Стена ещё не загрузилась": "The Wall hasn't loaded yet",
  "Не удалось открыть": "Couldn't open it",
  "{name} ревёт": "{name} is roaring",
  "Собеседник ревёт": "Someone is roaring at you",
};
