/** One message. */
export default {
  Отменено: "Cancelled",
  "Не отправлено": "Not sent",
  "К цитируемому сообщению": "To the quoted message",
  Отправляется: "Sending",
  Прочитано: "Read",
  Доставлено: "Delivered",
  "изм.": "edited",
};
