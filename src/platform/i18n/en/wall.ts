/** The Wall as a whole: its rules, hidden authors, bans, and posts that go there from channels. */
export default {
  "Общая лента: пишут все, читают все. Посты без отметки «Контент 4+» видят только те, кто включил «Показывать 18+».":
    "A public feed: everybody writes, everybody reads. Posts without the mark “Suitable for ages 4+” are seen only by people who turned on “Show 18+ content”.",
  "Общая лента: пишут все, читают все. Посты без отметки «Контент 4+» видят не все.":
    "A public feed: everybody writes, everybody reads. Posts without the mark “Suitable for ages 4+” aren't seen by everybody.",
  "Переводить посты на мой язык": "Translate posts into my language",
  "Посты на другом языке показываются в переводе. Нажмите «перевод» под постом, чтобы увидеть оригинал. Любой пост можно перевести и через меню «⋯».":
    "Posts in other languages are shown translated. Press “translated” under a post to see the original. Any post can also be translated from the “⋯” menu.",
  "Скрытые авторы": "Hidden authors",
  "Никого — всё видно": "Nobody: you see everything",
  Вернуть: "Show again",
  "Вкладка и строка Стены пропадут. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы».":
    "The Wall's tab and row will go. You can bring them back under “Profile” → “Appearance” → “Sections”.",
  "Запреты (админ)": "Bans (admin)",
  "Никому не запрещено": "Nobody is banned",
  Снять: "Lift",
  "до {date}": "until {date}",
  навсегда: "for good",
  "Вам запретили писать на Стену до {date}": "You're banned from writing on the Wall until {date}",
  "Вам запретили писать на Стену навсегда": "You're banned from writing on the Wall for good",
  "Причина: {reason}": "Reason: {reason}",
  "Покайтесь во грехе и возвращайтесь — читать и реагировать можно.":
    "Repent and come back. You can still read and react.",
  "— без мата и материалов для взрослых": "— no swearing and nothing for adults",
  "Читатели по тапу на отправителя попадут в ваш канал и смогут подписаться.":
    "Readers who tap the sender get to your channel and can subscribe.",
  "На Стену": "To the Wall",
  "Опубликовано на Стене": "Published on the Wall",
};
