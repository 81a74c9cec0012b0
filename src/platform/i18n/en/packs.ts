/** Packs of stickers, custom emoji and sounds. */
export default {
  "Пак для взрослых": "Pack for adults",
  "Автор или модератор пометил его 18+. Чтобы открыть и добавить такой пак, включите «Показывать 18+» в настройках.":
    "Its author or a moderator marked it 18+. To open and add such packs, turn on “Show 18+ content” in Settings.",
  "Автор или модератор отметил его как пак для взрослых — здесь такие паки не показываются.":
    "Its author or a moderator marked it as a pack for adults. Such packs aren't shown here.",
  "Открыть настройки": "Open Settings",
  "Убрать «{name}» из моих наборов?": "Remove “{name}” from your packs?",
  "Удалить набор «{name}» у всех, кто его сохранил? Это необратимо.":
    "Delete the pack “{name}” for everyone who saved it? This can't be undone.",
  Убрать: "Remove",
  "Набор удалён": "Pack deleted",
  "Убрано из моих": "Removed from your packs",
  "Пока пусто. Добавьте набор по ссылке или сохраните чужой.":
    "Nothing here yet. Add a pack by its link or save someone else's.",
  "Набор по ссылке": "Add by link",
  "Мои наборы": "My packs",
  "Ссылка на набор стикеров или эмодзи": "Link to a sticker or emoji pack",
  "Импортирую…": "Importing…",
  "Добавить набор": "Add pack",
  "Вставьте ссылку на набор стикеров или эмодзи — он появится в ваших наборах: стикеры — в панели стикеров, эмодзи — во вкладке «Эмодзи». Анимированные тоже играют.":
    "Paste a link to a sticker or emoji pack and it will join yours: stickers in the sticker panel, emoji in its “Emoji” tab. Animated ones play too.",
  "«{name}» — {done} из {total}": "“{name}”: {done} of {total}",
  "Поделиться набором": "Share pack",
  "Удалить набор": "Delete pack",
  "Убрать из моих": "Remove from my packs",
  "packs:Добавить себе": "Add to my packs",
  "Пак не найден или приватный": "This pack doesn't exist or is private",
  "Автор: {name}": "By {name}",
  "Без автора": "No author",
  "Пак убран": "Pack removed",
  "Набор добавлен — он появится в панели эмодзи": "Pack added. You'll find it in the emoji panel",
  "Пак добавлен — он появится в панели стикеров": "Pack added. You'll find it in the sticker panel",
  "Это твой пак — он уже у тебя": "This is your pack, so you already have it",
  "Эмодзи ещё грузятся": "The emoji are still loading",
  "Стикеры ещё грузятся": "The stickers are still loading",
  "Набор «{name}» добавлен, не скачалось: {failed}": "Pack “{name}” added. Couldn't download: {failed}",
  "Набор эмодзи «{name}» добавлен — он во вкладке «Эмодзи» панели стикеров":
    "Emoji pack “{name}” added. It's in the “Emoji” tab of the sticker panel",
  "Набор «{name}» добавлен": "Pack “{name}” added",
  "Не удалось импортировать": "Couldn't import",
};
