/**
 * Names and descriptions of the effects a message can be sent with, keyed by the Russian text. The
 * length limit isn't written here: {n} leaves room for it.
 */
export default {
  "Высыплется по всему экрану": "Pops up all over the screen",
  Глюк: "Glitch",
  "Выскочит во весь экран и затрясётся": "Jumps out and shakes",
  "Затрясётся от злости и покраснеет": "Shakes with anger and turns red",
  "Как отправить": "How to send",
  Ливень: "Downpour",
  "Отправить с эффектом": "Send with an effect",
  "С эффектом": "With an effect",
  Скример: "Jump scare",
  "Упадёт сверху и соберётся в кучу": "Falls from above and piles up",
  "Эффекты — для сообщений до {n} знаков": "Effects are for messages of up to {n} characters",
  Ярость: "Rage",
};
