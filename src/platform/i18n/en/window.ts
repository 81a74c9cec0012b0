/** A conversation. */
export default {
  "Ошибка отправки: {error}": "Couldn't send: {error}",
  "в сети": "online",
  "{n} участник|{n} участника|{n} участников": "{n} member|{n} members",
};
