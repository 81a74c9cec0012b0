/** What the server says about packs, stickers, sounds and actions. */
export default {
  "В этот набор добавляет только его автор": "Only its author can add to this pack",
  "Макрос — одно слово, не длиннее 40 символов": "A shortcut is one word of up to 40 characters",
  "Менять стикеры может только автор набора": "Only the pack's author can change its stickers",
  "Не больше 20 звуков за раз": "Up to 20 sounds at a time",
  "Ни один файл не оказался звуком": "None of the files is a sound",
  "Нужен один эмодзи": "Use a single emoji",
  "Нужны название и глагол": "A name and a verb are needed",
  "Придумайте название набора": "Give the pack a name",
  "Придумайте название пака": "Give the pack a name",
  "Сначала загрузите файл стикера": "Upload the sticker's file first",
  "Стикером может быть картинка, видео или анимация .tgs":
    "A sticker can be a picture, a video or a .tgs animation",
  "Это пак для взрослых": "This pack is for adults",
  "Это может только автор набора": "Only the pack's author can do this",
  "Это может только автор пака": "Only the pack's author can do this",
  "Это не ссылка на набор стикеров": "This isn't a link to a sticker pack",
};
