/** The media and files of a chat. */
export default {
  "Медиа и файлы": "Media and files",
  Фото: "Photo",
  "media:Фото": "Photos",
  "media:Видео": "Videos",
  Голосовые: "Voice",
  Файлы: "Files",
  "Фото пока нет": "No photos yet",
  "Видео пока нет": "No videos yet",
  "Музыки пока нет": "No music yet",
  "Голосовых пока нет": "No voice messages yet",
  "Файлов пока нет": "No files yet",
  "Показать в чате": "Show in chat",
  Голосовое: "Voice message",
  "{n} КБ": "{n} KB",
  "{n} МБ": "{n} MB",
};
