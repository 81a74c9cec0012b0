/**
 * Pairs Russian texts about refused, failed or slow positioning, and the names of three map
 * services, with their English wording.
 */
export default {
  "Нет доступа к геопозиции — разрешите его в настройках":
    "No access to your location: allow it in the settings",
  "Не удалось определить местоположение": "Couldn't find your location",
  "Местоположение определяется слишком долго — попробуйте ещё раз":
    "Finding your location takes too long: try again",
  "Яндекс Карты": "Yandex Maps",
  "Apple Карты": "Apple Maps",
  "Google Карты": "Google Maps",
};
