/**
 * Wording for muting notifications: the durations offered and the resulting state, with {time}
 * marking its end.
 */
export default {
  "На 1 час": "For 1 hour",
  "На 4 часа": "For 4 hours",
  "На 8 часов": "For 8 hours",
  Навсегда: "Forever",
  "Уведомления включены": "Notifications on",
  "Без уведомлений": "Muted",
  "Без уведомлений до {time}": "Muted until {time}",
  "Без уведомлений до завтра, {time}": "Muted until tomorrow, {time}",
};
