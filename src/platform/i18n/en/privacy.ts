/** Whom the user keeps away, what others see of them, and who sees their saved pictures. */
export default {
  "saved:Все": "Everyone",
  Избранные: "Selected people",
  "Избранные люди": "Selected people",
  Никто: "Nobody",
  Статус: "Status",
  "Скрыть, что я в сети": "Hide when I'm online",
  "Статус «Скрыт»: собеседники видят вас не в сети": "Hidden: others see you as offline",
  "Собеседники видят, когда вы в сети": "Others see when you're online",
  "Собеседники видят «в сети 5 минут назад»": "Others see “last seen 5 minutes ago”",
  "Собеседники не увидят, когда вы заходили": "Others don't see when you were last here",
  "Пока включено «Скрыть, что я в сети», время последнего входа не показывается никому.":
    "While “Hide when I'm online” is on, nobody sees when you were last here.",
  "Подтверждать новые чаты": "Approve new chats",
  "Новый собеседник сначала присылает запрос — писать и звонить он сможет, когда вы примете":
    "New people send a request first. They can write and call once you accept",
  "Выключено — новые чаты появляются сразу": "Off: new chats appear at once",
  "Не показывать меня в поиске": "Hide me from search",
  "По нику вас найдут только те, с кем уже есть общий чат. По ссылке на профиль — как обычно":
    "Only people you share a chat with find you by nickname. Your profile link works as usual",
  "Выключено — вас находят по нику в поиске людей": "Off: people find you by your nickname",
  Правила: "Terms of Use",
  "Где выполнен вход; выйти с любого или со всех": "Where you're signed in; sign out of one or all",
  "Перенести секретные чаты": "Move secret chats",
  "Ключи на другое ваше устройство — по QR или коду": "Keys to another device of yours, by QR or code",
  "Без неё забытый пароль не вернуть": "Without it, a forgotten password can't be reset",
  "Безвозвратно, со всеми сообщениями": "For good, with all messages",
  "Остальные настройки — кто видит профиль и обложку — пока в разработке.":
    "Other settings, such as who sees your profile and cover, are still in the works.",
  "{name} разблокирован": "{name} is unblocked",
  "Никого. Заблокировать можно из карточки пользователя — его сообщения и пуши перестанут приходить.":
    "Nobody. You can block people from their profile card: their messages and notifications will stop coming.",
  Контент: "Content",
  "Паки для взрослых и посты Стены без отметки «4+» видны":
    "Packs for adults and Wall posts without the “4+” mark are shown",
  "Паки для взрослых и посты Стены без отметки «4+» скрыты":
    "Packs for adults and Wall posts without the “4+” mark are hidden",
  "Паки с пометкой 18+ могут содержать грубую лексику и материалы для взрослых. Включая показ, вы подтверждаете, что вам есть 18 лет.":
    "Packs marked 18+ may contain strong language and adult material. By showing them you confirm that you are 18 or older.",
  "Мне есть 18, включить": "I'm 18 or older, show them",
  "Сохранёнки видит любой, кто открыл профиль": "Anyone who opens your profile sees your saved pictures",
  "Только те, кого вы добавили в список": "Only the people on your list",
  "Сохранёнки видите только вы": "Only you see your saved pictures",
  "Кому открыто": "Who can see them",
  "Пока никого. Сохранёнки видите только вы — найдите человека ниже и добавьте.":
    "Nobody yet. Only you see your saved pictures. Find somebody below and add them.",
  "Имя или ник": "Name or nickname",
  "Поиск человека": "Find a person",
  "Никого не нашлось. С кем переписки ещё не было — введите ник целиком.":
    "Nobody found. For people you haven't written with, enter the whole nickname.",
  "Здесь люди, с которыми у вас есть переписка. Кого нет в списке — введите его ник целиком.":
    "These are the people you write with. For anybody else, enter the whole nickname.",
  добавить: "add",
};
