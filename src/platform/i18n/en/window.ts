/** A conversation. */
export default {
  "Ошибка отправки: {error}": "Couldn't send: {error}",
  "Неизвестная ошибка": "Unknown error",
  "Это канал обновлений — только чтение": "This channel is for updates only",
  "в сети": "online",
  "{n} участник|{n} участника|{n} участников": "{n} member|{n} members",
};
