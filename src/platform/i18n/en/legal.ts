/** The terms gate, and the labels to which the legal texts point. */
export default {
  "Правила {name}": "{name} Terms of Use",
  "У нас правила и политика конфиденциальности. Коротко: нулевая терпимость к недопустимому контенту, угрозам и оскорблениям. На любое сообщение, пост или человека можно пожаловаться и заблокировать его, а нарушителей модераторы удаляют в течение суток.":
    "We have terms and a privacy policy. In short: zero tolerance for objectionable content, threats and abuse. You can report any message, post or person and block them, and moderators remove offenders within a day.",
  "Полный текст:": "Read in full:",
  правила: "terms",
  и: "and",
  "политика конфиденциальности": "privacy policy",
  "Мне есть 17, принимаю": "I'm 17 or older and accept",
  "Сохраняю…": "Saving…",
  "Не принимаю — выйти": "Don't accept and sign out",

  Конфиденциальность: "Privacy",
  "Показывать 18+": "Show 18+ content",
  "Показывать время последнего входа": "Show last seen",
  Заблокированные: "Blocked",
  "Политика конфиденциальности": "Privacy Policy",
  Устройства: "Devices",
  "Почта для восстановления": "Recovery email",
  "Удалить аккаунт": "Delete account",
  Пожаловаться: "Report",
  жалоба: "report",
  Заблокировать: "Block",
};
