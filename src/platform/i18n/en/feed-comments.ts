/** What readers write under a post. */
export default {
  "Пока нет комментариев": "No comments yet",
  "Комментарий удалён": "Comment deleted",
  "Пост удалили — комментарий не отправлен": "The post was deleted; your comment was not sent",
  "Показать ответы: {n}": "Show replies: {n}",
  "Скрыть ответы": "Hide replies",
  "Ответ {name}": "Reply to {name}",
  "Не отвечать": "Don't reply",
  "Ответ…": "Reply…",
  "Подпись…": "Caption…",
  "Комментарий…": "Comment…",
  "Загружаю… {n}%": "Uploading… {n}%",
  "Убрать вложение": "Remove attachment",
  "Открыть фото": "Open photo",
  Трек: "Track",
};
