export default {
  Разделы: "Sections",
  "Новых постов: {n}": "New posts: {n}",
};
