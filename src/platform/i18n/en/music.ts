/**
 * The music section: what is on air, the user's own and their contacts' playlists, the player's
 * shuffle and repeat modes, and the page of a shared playlist with the reasons why it may not
 * open. The count of plays holds its plural forms in one string, parted by “|”: three in the
 * Russian key, two in English, so 1 gives “1 play” and 5 gives “5 plays”. The key is the whole
 * string with its bars, and a change to any Russian form makes it another key.
 */
export default {
  "В эфире": "On air",
  "Ваш эфир": "Your station",
  пауза: "paused",
  "Видят собеседники": "Visible to your contacts",
  "{n} прослушивание|{n} прослушивания|{n} прослушиваний": "{n} play|{n} plays",
  "Музыка берётся из переписки: нажмите «+» у аудиофайла в чате, на Стене или в канале.":
    "Music comes from your chats: tap “+” on an audio file in a chat, on the Wall or in a channel.",
  "Плейлисты собеседников": "Your contacts' playlists",
  "Пока никто из собеседников не открыл свои плейлисты. Свой можно открыть значком глобуса в плейлисте.":
    "None of your contacts shows their playlists yet. To show one of yours, tap the globe icon in it.",
  "Название плейлиста": "Playlist name",

  "Добавить в плейлист": "Add to a playlist",
  Перемешать: "Shuffle",
  "Без повтора": "No repeat",
  "Повторять всё": "Repeat all",
  "Повторять один": "Repeat one",

  "Не удалось открыть плейлист": "Couldn't open the playlist",
  "Пусто. Загрузите свои треки кнопкой ниже или добавьте музыку из переписки: нажмите «+» у аудиофайла.":
    "Nothing here. Upload your tracks with the button below, or add music from your chats: tap “+” on an audio file.",

  "К музыке": "To the music",
  "Плейлиста нет": "No such playlist",
  "Плейлист пуст.": "The playlist is empty.",
  "Ссылка отозвана или неверна.": "The link has been revoked or is wrong.",
  "Владелец закрыл его или удалил.": "Its owner has made it private or deleted it.",
  "Сохранить себе": "Save a copy",
  "Сохранить плейлист себе": "Save a copy of the playlist",
  "Пожаловаться на трек": "Report the track",
};
