/**
 * Notices of what others did to the user's chats, groups, vibe and pets. Russian verbs agree with
 * the pet's gender, so the return home has two keys, one with «вернулась» and one with «вернулся».
 * English makes no such difference and gives both the same text, but each key has to stay, since a
 * text is found by its whole Russian wording.
 */
export default {
  "Собеседник отклонил запрос на переписку": "They declined your chat request",
  "Владелец удалил вас из группы": "The owner removed you from the group",
  "Владелец удалил этот канал": "The owner deleted this channel",
  "Владелец удалил эту группу": "The owner deleted this group",
  "Собеседник удалил этот чат": "The other person deleted this chat",
  "Вам снова можно писать на Стену": "You can post on the Wall again",
  "{name} поднял(а) ваш вайб": "{name} raised your vibe",
  "Кто-то поднял ваш вайб": "Someone raised your vibe",
  "Вайбометр: {n}": "Vibe meter: {n}",
  "ваш питомец": "your pet",
  группы: "the group",
  "{who} отправил(а) {name} домой из «{chat}»": "{who} sent {name} home from “{chat}”",
  "В «{chat}» стало меньше мест для питомцев — {name} вернулась домой":
    "“{chat}” has less room for pets now, so {name} came home",
  "В «{chat}» стало меньше мест для питомцев — {name} вернулся домой":
    "“{chat}” has less room for pets now, so {name} came home",
  "{who} покормил(а) питомца — {name}": "{who} fed {name}",
  "{who} погладил(а) питомца — {name}": "{who} petted {name}",
};
