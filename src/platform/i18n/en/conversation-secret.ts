/** Chat requests and secret chats in the window. */
export default {
  "Отклонить запрос? Чат удалится у вас и у собеседника.":
    "Decline the request? The chat will be deleted for you and the other person.",
  Отклонить: "Decline",
  Принять: "Accept",
  "Запрос отклонён": "Request declined",
  "{name} хочет начать с вами переписку": "{name} wants to chat with you",
  Собеседник: "The other person",
  "Пока вы не примете запрос, писать и звонить в этом чате нельзя. Если отклонить, чат удалится у вас обоих.":
    "Until you accept the request, nobody can write or call in this chat. If you decline, the chat will be deleted for both of you.",
  "Примите или отклоните запрос выше.": "Accept or decline the request above.",
  "Ждём, когда {name} примет запрос на переписку.": "Waiting for {name} to accept the chat request.",
  "Ждём, когда собеседник примет запрос на переписку.":
    "Waiting for the other person to accept the chat request.",
};
