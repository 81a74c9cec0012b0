/** What the server says when it refuses something about music. */
export default {
  "Название длиннее 60 символов": "The name is longer than 60 characters",
  "Подпись длиннее 200 символов": "The caption is longer than 200 characters",
  "Порядок не понять": "The order can't be read",
  "Этот плейлист не удалить": "This playlist can't be deleted",
};
