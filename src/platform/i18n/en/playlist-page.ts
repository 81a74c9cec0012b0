/**
 * The page of one playlist: who may see it, sharing, uploading tracks and editing. The texts tell
 * three degrees of openness apart: private, shown to the people one has direct chats with, and
 * open to anyone with the link. Closing the link also stops the cards already sent in messages.
 * Placeholders must keep the names used in the key, and {n} changes its meaning between lines: in
 * “Uploading {i} of {n}” it is the total, so 2 and 5 give “Uploading 2 of 5”, while in “{n} of
 * {all} uploaded” it is the part done, so 4 and 5 give “4 of 5 uploaded”.
 */
export default {
  "Открыть плейлист собеседникам": "Show the playlist to your contacts",
  "Сделать плейлист личным": "Make the playlist private",
  "Плейлист видят ваши собеседники": "Your contacts can see the playlist",
  "Плейлист снова только ваш": "The playlist is yours alone again",
  "Изменить плейлист": "Edit the playlist",
  "Удалить плейлист": "Delete the playlist",
  "Удалить плейлист «{name}»? Сама музыка в переписке останется.":
    "Delete the playlist “{name}”? The music in your chats stays.",
  "Сообщение удалено, музыка осталась": "The message is gone, the music has stayed",
  "Убрать из плейлиста": "Remove from the playlist",
  "Плейлист видят ваши собеседники по личной переписке: могут слушать и сохранить себе. Нажмите значок глобуса, чтобы закрыть.":
    "The people you have direct chats with can see this playlist: they can listen to it and save a copy. Tap the globe icon to make it private.",
  "Плейлист открыт по ссылке: его слушают и сохраняют все, у кого она есть, — в том числе карточкой в сообщениях и постах. Закрыть ссылку — в «Поделиться».":
    "Anyone with the link can listen to the playlist and save a copy, also from its card in messages and posts. Close the link under “Share”.",

  "Поделиться плейлистом": "Share the playlist",
  "В чате или посте плейлист появится карточкой: его можно послушать, развернуть и сохранить себе.":
    "In a chat or a post the playlist becomes a card: people can listen to it, unfold it and save a copy.",
  "Отправить в чат": "Send to a chat",
  "Поделиться ссылкой": "Share the link",
  "Закрыть ссылку": "Close the link",
  "Карточки в сообщениях перестанут открываться": "Cards in messages will stop opening",
  "Ссылка отозвана": "The link has been revoked",
  Отправлено: "Sent",
  "Пока некуда отправлять — нет чатов.": "Nowhere to send it yet: you have no chats.",

  "Загрузить свои треки": "Upload your tracks",
  Папку: "A folder",
  "Можно перетащить сюда файлы или папки.": "You can drop files or folders here.",
  "Музыки не нашлось — поддерживаются MP3, M4A, FLAC, WAV, OGG, OPUS":
    "No music found. MP3, M4A, FLAC, WAV, OGG and OPUS work",
  "Музыки — {n} из {all}, остальное пропущено": "{n} of {all} are music, the rest was skipped",
  "Не удалось открыть выбор файлов": "Couldn't open the file picker",
  "Готовлю файлы…": "Preparing the files…",
  "Загружаю {i} из {n}": "Uploading {i} of {n}",
  "Загружено {n} из {all}": "{n} of {all} uploaded",
  "Не загрузилось: {n}": "Not uploaded: {n}",

  "Сменить обложку": "Change the cover",
  "Выбрать обложку": "Choose a cover",
  "Убрать обложку": "Remove the cover",
  "Перетащите за ручку слева, чтобы поменять порядок. Тап по треку — изменить подпись.":
    "Drag by the handle on the left to change the order. Tap a track to change its caption.",
  "В плейлисте нет треков.": "There are no tracks in the playlist.",
  Перетащить: "Drag",
  "Изменить подпись": "Change the caption",
  "Вернуть убранные ({n})": "Bring back removed ones ({n})",
  "Плейлист сохранён": "Playlist saved",
  "Подпись трека": "Track caption",
  Исполнитель: "Artist",
};
