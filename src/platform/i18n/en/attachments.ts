/**
 * English wording for media attachments, keyed by Russian text; keep {n} unchanged.
 */
export default {
  Изображение: "Picture",
  Смотреть: "Watch",
  "Нажми, чтобы слушать": "Tap to listen",
  "В плейлист": "Add to playlist",
  "Все в плейлист · {n}": "Add all to playlist · {n}",
  ждёт: "queued",
  сжатие: "processing",
};
