/**
 * Wording for sending the app's log to the developers, keyed by the exact Russian text, so
 * changing a key here alone breaks the match. The texts cover three occasions: a report the user
 * starts, a crash noticed from the previous run, and an error that has just broken the screen.
 */
export default {
  "Отправить лог разработчику": "Send the log to the developers",
  "Уйдёт журнал приложения за эту сессию. Опишите, что случилось (можно пропустить).":
    "This sends the app's log of this session. Tell us what happened, or leave it blank.",
  "Что случилось?": "What happened?",
  "Спасибо, репорт ушёл": "Thank you, the report is on its way",
  "Похоже, в прошлый раз OVK упал": "It looks like OVK crashed last time",
  "Отправить разработчику журнал того запуска? Можно написать, что вы делали перед этим (необязательно).":
    "Send the developers the log of that run? You can add what you were doing, if you like.",
  "Не надо": "No, thanks",
  "Что-то сломалось": "Something broke",
  "Ошибка уже в журнале. Перезагрузите экран, а если повторяется — отправьте лог, разберёмся.":
    "The error is already in the log. Reload the screen. If it happens again, send us the log and we'll look into it.",
  Перезагрузить: "Reload",
  "Отправить лог": "Send the log",
};
