/**
 * Holds the English for an update's course, from download to restart, and for the choice of the
 * test channel. "Качаю…" and "Качаю… {percent}%" are separate entries, so a change of wording has
 * to reach both. "update:Обновить" is found through `translateInContext` with the context
 * "update".
 */
export default {
  "Вжух — и новая версия, закачаешься": "Whoosh — a new version, and it's a good one",
  "Обновление готово": "The update is ready",
  "Версия {version}": "Version {version}",
  "Версия {version} установится при перезапуске": "Version {version} installs when you restart",
  "update:Обновить": "Update",
  "Обновить сейчас": "Update now",
  "Обновляю…": "Updating…",
  "Качаю…": "Downloading…",
  "Качаю… {percent}%": "Downloading… {percent}%",
  Перезапустить: "Restart",
  "Установщик запущен — следуй подсказкам": "The installer has started — follow its steps",
  "Обновление установлено — перезапускаюсь": "The update is installed — restarting",
  "Обновлено по воздуху (OTA)": "Updated over the air (OTA)",
  "Тестовый канал обновлений": "Test channel for updates",
  "Новый интерфейс приходит сюда раньше, чем остальным":
    "The new interface comes here before everybody else gets it",
  "Обновления — вместе со всеми": "Updates come when everybody gets them",
};
