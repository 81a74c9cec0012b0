/**
 * Last-seen wording, with plural forms split by “|”. Russian keys hold three forms and English
 * values two, so positions don't correspond: 21 takes the first Russian form but the second
 * English one.
 */
export default {
  "не в сети": "offline",
  "в сети только что": "last seen just now",
  "в сети {n} минуту назад|в сети {n} минуты назад|в сети {n} минут назад":
    "last seen {n} minute ago|last seen {n} minutes ago",
  "в сети {n} час назад|в сети {n} часа назад|в сети {n} часов назад":
    "last seen {n} hour ago|last seen {n} hours ago",
  "в сети вчера": "last seen yesterday",
  "в сети {n} день назад|в сети {n} дня назад|в сети {n} дней назад":
    "last seen {n} day ago|last seen {n} days ago",
  "в сети {date}": "last seen {date}",
};
