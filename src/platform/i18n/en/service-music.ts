/** What the server says when it refuses something about music. */
export default {
  "Название длиннее 60 символов": "The name is longer than 60 characters",
  "Подпись длиннее 200 символов": "The caption is longer than 200 characters",
  "Порядок не понять": "The order can't be read",
  "Этот плейлист не удалить": "This playlist can't be deleted",
  "Этим эфиром управляют другие": "Others run this station",
  "Эфир канала запускают его владелец и админы": "A channel's station is started by its owner and admins",
  "В плейлисте нечего ставить в эфир": "There's nothing in the playlist to put on air",
  "Эфир так не умеет": "A station can't do that",
};
