/** What one does with messages. */
export default {
  Ответить: "Reply",
  Скопировать: "Copy",
};
