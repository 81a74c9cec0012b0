/** What one does with messages. */
export default {
  Ответить: "Reply",
  Скопировать: "Copy",
  Реакция: "React",
  "Действие…": "Action…",
  "Действие для {name}": "Action for {name}",
  "Выделить текст": "Select text",
  "Показать оригинал": "Show original",
  Закреплено: "Pinned",
  Откреплено: "Unpinned",
  "Не удалось": "It didn't work",
  Переслать: "Forward",
  "Переслать {n}": "Forward {n}",
  "Переслано: {label}": "Forwarded to {label}",
  "Переслано {n}: {label}": "{n} forwarded to {label}",
  "Скачать видео": "Save video",
  "В избранное": "Add to Saved",
  "В избранное: {n}": "Added to Saved: {n}",
  "Избранное недоступно": "Saved isn't available",
  "Просмотры и реакции": "Views and reactions",
  "Удалить у себя": "Delete for me",
  "Удалить у всех": "Delete for everyone",
  Выбрать: "Select",

  "Сообщение слишком длинное для расшифровки": "The message is too long to transcribe",
  "Расшифровываю и перевожу…": "Transcribing and translating…",

  "Сообщение удалено": "Message deleted",
  "Удалено сообщений: {n}": "Messages deleted: {n}",
  "Удалить сообщение?": "Delete the message?",
  "Удалить сообщения: {n}?": "Delete {n} messages?",
  "Выбранные сообщения": "Selected messages",
  "Отменить выбор": "Cancel selection",
  "Выбрано: {n}": "Selected: {n}",
  "Выберите сообщения": "Select messages",

  "Выделите текст": "Select the text",
  Оригинал: "Original",
  "Выделите кусок — его можно процитировать в ответе. Без выделения копируется весь текст.":
    "Select a part to quote it in a reply. Without a selection the whole text is copied.",
  "Без выделения копируется весь текст.": "Without a selection the whole text is copied.",
  "Скопировать выделенное": "Copy selection",
  "Скопировать всё": "Copy all",
  Цитировать: "Quote",

  Прочитали: "Read by",
  "Пока никто. Тех, кто скрыл статус «в сети», здесь не будет.":
    "Nobody yet. People who hide when they are online don't show up here.",
  "Реакций нет": "No reactions",

  "Добавить в сохранёнки": "Add to saved pictures",
  "Добавлено в сохранёнки": "Added to saved pictures",
  "Уже в сохранёнках": "Already among your saved pictures",
  "Сохранёнки лежат в профиле — кому они видны, настраивается в разделе «Конфиденциальность»":
    "Saved pictures are in your profile. Under “Privacy” you choose who sees them.",

  "Поиск по сообщениям": "Search messages",
  "Добавить участников": "Add people",
  "Ключ шифрования": "Encryption key",
  "Перенести на другое устройство": "Move to another device",
};
