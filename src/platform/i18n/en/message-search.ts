/**
 * Searching the messages of one chat, from the hint about too short a query to the results.
 */
export default {
  "Введите хотя бы две буквы": "Type at least two letters",
  "Ищу…": "Searching…",
  "Ничего не найдено": "Nothing found",
  "Искать в чате…": "Search this chat…",
  "Расшифровка голосового": "Voice message transcript",
  "Показать ещё": "Show more",
};
