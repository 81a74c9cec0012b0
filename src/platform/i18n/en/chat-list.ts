/** The list of chats, its menus and the look into a chat. */
export default {
  "Изм.": "Edit",
  "Поиск чатов, людей и сообщений": "Search chats, people, messages",
  Все: "All",
  Непрочитанные: "Unread",
  Каналы: "Channels",
  Скрыт: "Hidden",
  "Не удалось загрузить профиль": "Couldn't load your profile",

  "Идеи и предложения разработчику": "Ideas for the developers",
  "Общая лента · новых: {n}": "Everyone's feed · {n} new",
  "Общая лента — пишут все": "Everyone's feed: anyone can post",
  "Сообщения для себя": "Messages to yourself",
  "Плейлисты и эфиры": "Playlists and stations",
  Скрыть: "Hide",
  "Скрыть Стену": "Hide the Wall",
  "Скрыть «Долгий ящик»": "Hide the Idea box",
  "Скрыто. Вернуть можно в «Профиль» → «Внешний вид» → «Разделы»":
    "Hidden. To bring it back, go to Profile\u00a0→ Appearance\u00a0→ Sections",

  "Чат {id}...": "Chat {id}…",
  "Без названия": "Untitled",
  вчера: "yesterday",
  Закреплён: "Pinned",
  "Секретный чат": "Secret chat",
  "Здесь питомец": "A pet is here",
  "Вас упомянули": "You were mentioned",
  "Вас упомянули или ответили вам": "Someone mentioned you or replied to you",

  "Запрос на переписку": "Wants to chat with you",
  "Ждём, когда собеседник примет запрос": "Waiting for them to accept your request",
  "Ждём, когда собеседник примет": "Waiting for them to accept",
  "Приглашение в секретный чат": "Invitation to a secret chat",
  "Секретный чат отклонён": "Secret chat declined",
  "Черновик:": "Draft:",
  "Вы: ": "You: ",
  "Сообщение скрыто": "Message hidden",
  "Сообщений пока нет": "No messages yet",
  "Зашифрованное сообщение": "Encrypted message",
  Геопозиция: "Location",
  "📍 Геопозиция": "📍 Location",
  Опрос: "Poll",

  Закрепить: "Pin",
  Открепить: "Unpin",
  "Закрепить чат": "Pin chat",
  "Открепить чат": "Unpin chat",
  "Включить уведомления": "Turn notifications on",
  "Выключить уведомления": "Turn notifications off",
  "Удалить чат": "Delete chat",
  Отписаться: "Unsubscribe",
  "Выйти из группы": "Leave group",

  'Вы уверены, что хотите удалить чат "{title}"?': "Are you sure you want to delete the chat “{title}”?",
  "Удалить навсегда": "Delete forever",
  "Канал удалится вместе со всеми постами и не сохранится.":
    "The channel and all its posts will be deleted for good.",
  "Группа удалится у всех участников вместе с перепиской и не сохранится.":
    "The group and its messages will be deleted for all members, for good.",
  "Переписка удалится у вас и у собеседника и не сохранится. Если потом снова начать чат с этим человеком, он будет пустым.":
    "The messages will be deleted for both of you, for good. If you start a chat with this person again, it will be empty.",
  "Чат удален": "Chat deleted",
  "Не удалось удалить чат": "Couldn't delete the chat",
  "Отписаться от канала «{title}»?": "Unsubscribe from “{title}”?",
  "Выйти из группы «{title}»? У остальных участников переписка останется.":
    "Leave the group “{title}”? The other members keep the messages.",
  "Вы отписались от канала": "You unsubscribed from the channel",
  "Вы вышли из группы": "You left the group",

  Люди: "People",
  написать: "message",
  "Ещё люди: {n}": "More people: {n}",
  Сообщения: "Messages",

  "Нет чатов. Создайте первый чат!": "No chats yet. Start your first one!",
  "Пригласить друзей": "Invite friends",
  "Ссылка на профиль скопирована — отправьте её друзьям": "Profile link copied. Send it to your friends",
};
