/**
 * Pairs Russian navigation labels with English ones; `{n}` stays a slot.
 */
export default {
  Разделы: "Sections",
  "Новых постов: {n}": "New posts: {n}",
  Сверху: "Top",
  "По центру": "Middle",
  Снизу: "Bottom",
};
