export default {
  Изображение: "Picture",
  Видео: "Video",
  Смотреть: "Watch",
  Аудио: "Audio",
  "Нажми, чтобы слушать": "Tap to listen",
  "В плейлист": "Add to playlist",
  "Все в плейлист · {n}": "Add all to playlist · {n}",
  "Сохранить файл": "Save file",
  ждёт: "queued",
  сжатие: "processing",
};
