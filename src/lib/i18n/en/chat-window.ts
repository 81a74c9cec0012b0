/** A conversation. */
export default {
  "Сообщений пока нет": "No messages yet",
  "Ошибка отправки: {error}": "Couldn't send: {error}",
  "в сети": "online",
  "{n} участник|{n} участника|{n} участников": "{n} member|{n} members",
  "Зашифрованное сообщение": "Encrypted message",
  "📍 Геопозиция": "📍 Location",
};
