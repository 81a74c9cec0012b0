/** What is said of messages that didn't go out. */
export default {
  "Не удалось отправить — нажми «Повторить»": "Couldn't send it: press “Try again”",
  "Не удалось отправить стикер": "Couldn't send the sticker",
  "Не удалось отправить геопозицию": "Couldn't send the location",
  "Не удалось отправить трек": "Couldn't send the track",
};
