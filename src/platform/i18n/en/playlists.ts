/**
 * Counts of tracks, plays and likes, and the replies to liking a playlist. The track count has
 * plural forms: “1 track”, “5 tracks”.
 */
export default {
  "{n} трек|{n} трека|{n} треков": "{n} track|{n} tracks",
  Прослушивания: "Plays",
  "Прослушиваний: {n}": "{n} plays",
  Лайки: "Likes",
  "Лайков: {n}": "{n} likes",
  "Убрать лайк": "Remove like",
  "Лайкнуть плейлист": "Like the playlist",
  "Свой плейлист не лайкнуть": "You can't like your own playlist",
  "В плейлисте нет такого трека": "There is no such track in the playlist",
};
