/** Writing posts for channels and the Wall. */
export default {
  "Новый пост": "New post",
  "Что нового?": "What's new?",
  "Написать в канал…": "Write to the channel…",
  Опубликовать: "Publish",
  "Публикую…": "Publishing…",
  Медиа: "Media",
  "Настройки поста": "Post settings",
  "— без мата и материалов для взрослых. Без отметки пост увидят только те, кто включил «18+». Выбор запоминается.":
    "— no swearing and nothing for adults. Without the mark only people who turned on “18+” will see the post. Your choice is remembered.",
  "— без мата и материалов для взрослых. Без отметки пост видят не все. Выбор запоминается.":
    "— no swearing and nothing for adults. Without the mark not everybody sees the post. Your choice is remembered.",
  "Отпусти — прикреплю к посту": "Drop to attach to the post",
  "Выбрано {n} — уйдут по 10 в посте": "{n} selected: they go out 10 to a post",
  Вопрос: "Question",
  "Варианты ответа": "Answers",
  "Вариант {n}": "Answer {n}",
  "Убрать вариант": "Remove answer",
  "Добавить вариант": "Add answer",
  "Убрать опрос": "Discard poll",
  "никто не узнает, кто как проголосовал.": "nobody will know who voted for what.",
  "выключено: проголосовавшие и автор увидят, кто что выбрал.":
    "off: voters and the author will see who chose what.",
  "Напишите вопрос": "Write a question",
  "Нужно хотя бы два разных варианта ответа": "At least two different answers are needed",
  "Звук пуша": "Notification sound",
  "Звук пуша:": "Notification sound:",
  "Звук уведомления для поста": "Notification sound for the post",
  "Тап по треугольнику — опубликовать": "Tap the triangle to publish",
  "Сменить камеру": "Switch camera",
  "Опубликовать видео": "Publish video",
  "Не удалось записать видео": "Couldn't record the video",
  "Не удалось опубликовать": "Couldn't publish",
  "Не удалось опубликовать «{name}»": "Couldn't publish “{name}”",
  "Не удалось опубликовать видео — нажми «Повторить»": "Couldn't publish the video. Press “Try again”",
  "Пост можно изменить в течение суток после публикации.":
    "You can edit a post for a day after publishing it.",
};
