/**
 * Maps the Russian source phrases for listening to, starting, stopping and moderating a station to
 * their English texts. A key must repeat the phrase passed to `translate` exactly, since a miss
 * shows the Russian text instead. Names in braces, such as `{now}` or `{p}`, have to stay the same
 * in the English, because `fill` finds values by them and leaves an unknown one visible. Keys that
 * start with "music:" answer `translateInContext`: "music:Снять" gives "Take down" here, while the
 * plain "Снять" among the Wall's texts gives "Lift".
 */
export default {
  "Сейчас играет": "Now playing",
  "Подключаюсь…": "Connecting…",
  "В эфире пока тихо": "The station is quiet for now",
  "Эфир на паузе": "The station is paused",
  "У вас без звука — эфир идёт": "Muted for you, the station goes on",
  "Дальше в эфире": "Next on air",
  "Вперемешку: вкл.": "Shuffle: on",
  "Вперемешку: выкл.": "Shuffle: off",
  "Выйти из эфира": "Leave the station",
  "Все слушают эфир одновременно: перемотки нет, трек меняется у всех разом. Понравившееся забирайте себе — а потом запускайте свой эфир из любого плейлиста.":
    "Everyone hears a station at the same time: there's no seeking, and the track changes for all at once. Take what you like for yourself, then start your own station from any playlist.",
  "Поделиться эфиром": "Share the station",

  Дальше: "Next",
  "Остановить эфир «{name}»? Слушатели его потеряют.":
    "Stop the station “{name}”? Its listeners will lose it.",
  "Эфир остановлен": "The station has been stopped",
  "Снять трек везде": "Take the track down everywhere",
  "Снять «{name}» везде — из всех плейлистов, эфиров и сообщений? Это для жалоб правообладателей, вернуть нельзя.":
    "Take “{name}” down everywhere, from all playlists, stations and messages? This is for complaints of rights holders and can't be undone.",
  "music:Эфир": "On air",
  "music:Снять": "Take down",
  "Снято: плейлистов {p}, сообщений {m}": "Taken down: playlists {p}, messages {m}",

  "Запустить эфир": "Go on air",
  "От чьего имени эфир?": "Who goes on air?",
  "Свой эфир видят собеседники по личке, эфир канала — его подписчики.":
    "Your own station is seen by the people you have direct chats with, a channel's by its subscribers.",
  "От себя": "Myself",
  "Сейчас в эфире «{now}». Поставить вместо него «{name}»?":
    "“{now}” is on air now. Play “{name}” in its place?",
  Поставить: "Replace",
  "Эфир запущен": "You're on air",
};
