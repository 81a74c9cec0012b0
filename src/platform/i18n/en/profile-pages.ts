/** Aura, devices, deletion of the account, and the problem report. */
export default {
  "Не удалось сохранить настройку": "Couldn't save the setting",
  "Аура сохранена": "Aura saved",
  "Аура по умолчанию": "The default aura is on",
  "Включён статус «Скрыт» — собеседники не видят, что вы в сети, и ауру тоже.":
    "You are hidden: others see neither that you're online nor your aura.",
  "Анимация ауры": "Aura animation",
  "Пламя вокруг аватаров тех, кто в сети": "Flames around the pictures of people online",
  "Статичный ореол цвета ауры": "A still glow in the aura's colour",
  Цвет: "Colour",
  Значение: "Meaning",
  "Например: работаю, не беспокоить": "For example: working, do not disturb",
  "Видно при наведении на аватар и в карточке профиля":
    "Shown when somebody points at your picture, and on your card",
  "Мои ауры": "My auras",
  "Без своей ауры — свечение по умолчанию": "No aura of my own: the default glow",
  "Аура светится вокруг аватара, только пока вы в сети. Не в сети — свечения нет.":
    "Your aura glows around your picture only while you're online.",
  "Удалить ауру": "Delete aura",
  "Цвет {color}": "Colour {color}",
  "Свой цвет": "Your own colour",
  "Это навсегда": "This is for good",
  "Сразу и без возможности восстановить удалятся: профиль, все ваши сообщения, личные чаты, «Избранное», ваши каналы, боты, паки стикеров и звуков. Группы останутся у участников, но без ваших сообщений. Логин освободится.":
    "Deleted at once and beyond recovery: your profile, all your messages, private chats, “Saved”, your channels, bots, and packs of stickers and sounds. Groups stay with their members, without your messages. Your login becomes free.",
  "Пароль от аккаунта": "Account password",
  "Удаляю…": "Deleting…",
  "Удалить аккаунт навсегда": "Delete account for good",
  "Аккаунт удалён": "The account is deleted",
  "Не удалось загрузить устройства": "Couldn't load the devices",
  "Выйти на устройстве «{name}»? Переписка и кэш там будут стёрты.":
    "Sign out on “{name}”? Chats and cache there will be erased.",
  "Выйти со всех устройств, кроме этого? На них сотрётся кэш переписки.":
    "Sign out on all devices but this one? Their copies of your chats will be erased.",
  "Выйти везде": "Sign out everywhere",
  "Завершено сеансов: {n}": "Sessions ended: {n}",
  "Других сеансов не было": "There were no other sessions",
  "devices:Сеанс завершён": "Session ended",
  "Это устройство": "This device",
  сейчас: "now",
  "Вход сделан до появления списка устройств. Выйдите и войдите снова, чтобы оно здесь появилось.":
    "You signed in before there was a list of devices. Sign out and in again to see this one here.",
  "Другие устройства": "Other devices",
  "Других входов нет.": "You aren't signed in anywhere else.",
  "Выйти со всех остальных устройств": "Sign out on all other devices",
  "На отозванном устройстве приложение само выходит и стирает кэш переписки, ключи секретных чатов и файлы. Если оно офлайн — сделает это при следующем запуске.":
    "A device that you sign out erases its copies of your chats, secret chat keys and files. If it's offline, it does so the next time the app starts.",
  "только что": "just now",
  "{n} мин назад": "{n} min ago",
  "{n} ч назад": "{n} h ago",
  "Опиши проблему или приложи скриншот": "Describe the problem or attach a screenshot",
  "Что случилось": "What happened",
  "Что делал, что ожидал, что произошло": "What you did, what you expected, what happened",
  "Что делал, что ожидал, что произошло. Скриншот можно вставить через Ctrl+V":
    "What you did, what you expected, what happened. Paste a screenshot with Ctrl+V",
  Скриншот: "Screenshot",
  "Репорт увидят только разработчики. Вместе с ним уходят версия {version} (сборка {build}), платформа и модель устройства.":
    "Only the developers see the report. It includes the version, {version} (build {build}), the platform and the device model.",
  "На компьютере: Ctrl/⌘+Shift+B отправит лог откуда угодно — даже если интерфейс сломался.":
    "On a computer, Ctrl/⌘+Shift+B sends the log from anywhere, even when the interface is broken.",
  "Выбрать из галереи": "Choose from gallery",
  "Убрать скриншот": "Remove screenshot",
  "Приложить лог приложения": "Attach the app's log",
  "Без лога разобраться сложнее": "Without the log it's harder to find the cause",
  "{n} строка за эту сессию · без текстов сообщений и паролей|{n} строки за эту сессию · без текстов сообщений и паролей|{n} строк за эту сессию · без текстов сообщений и паролей":
    "{n} line of this session · without messages and passwords|{n} lines of this session · without messages and passwords",
  "Скрыть лог": "Hide the log",
  "Посмотреть, что уйдёт": "See what is sent",
  "(пока пусто)": "(empty so far)",
};
