/** Sending where one is. */
export default {
  "Откройте настройки и включите «Геопозиция» для OVK.": "Open the settings and turn on Location for OVK.",
  "Настройки → Приложения → OVK → Разрешения → Местоположение.":
    "Settings → Apps → OVK → Permissions → Location.",
  "Определяю местоположение…": "Finding your location…",
  "точность ±{m} м": "accurate to ±{m} m",
  "Разрешите доступ к местоположению для этого сайта в настройках браузера.":
    "Allow this site to use your location in the browser's settings.",
  Уточнить: "Improve accuracy",
  "Ещё раз": "Try again",
};
