/**
 * Why the user's place couldn't be found (no permission, a failure or too long a wait), and the
 * names of the map services.
 */
export default {
  "Нет доступа к геопозиции — разрешите его в настройках":
    "Can't see your location. Allow access in the settings",
  "Не удалось определить местоположение": "Couldn't find your location",
  "Местоположение определяется слишком долго — попробуйте ещё раз":
    "Finding your location is taking too long. Try again",
  "Яндекс Карты": "Yandex Maps",
  "Apple Карты": "Apple Maps",
  "Google Карты": "Google Maps",
};
