/** What the service says of bots that one asks from the text field. */
export default {
  "Бот не найден": "봇을 찾을 수 없습니다",
  "Пустой запрос": "검색어가 비어 있습니다",
  "Ответ бота устарел": "봇의 답변이 만료되었습니다",
};
