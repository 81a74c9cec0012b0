/** What one does with messages. */
export default {
  Ответить: "답장",
  Скопировать: "복사",
};
