/** What one tells the moderators, and what the service says to it. */
export default {
  "Сексуальный контент": "Sexual content",
  "Насилие или угрозы": "Violence or threats",
  "Оскорбления, травля": "Insults, bullying",
  "Спам или мошенничество": "Spam or fraud",
  Противозаконное: "Illegal content",
  "Нарушение авторских прав": "Copyright infringement",
  Другое: "Something else",
  "Жалоба отправлена": "Report sent",
  "Что именно не так (необязательно)": "What exactly is wrong (optional)",
  "Отправить жалобу": "Send report",
  "Такую жалобу не принять": "This report can't be accepted",
  "Слишком длинный комментарий": "The comment is too long",
};
