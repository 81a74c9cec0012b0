/** A conversation. */
export default {
  "Ошибка отправки: {error}": "Couldn't send: {error}",
  "Неизвестная ошибка": "Unknown error",
  "Это канал обновлений — только чтение": "This channel is for updates only",
  "в сети": "online",
  "{n} участник|{n} участника|{n} участников": "{n} member|{n} members",
  "Вы заблокировали {name} — писать ему нельзя.": "You blocked {name}: you can't write to them.",
  "Профиль собеседника": "Their profile",
  "Меню чата": "Chat menu",
};
