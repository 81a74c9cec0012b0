/**
 * Gives the translation screen its English, from the language choices to the copied result, keyed
 * by the exact Russian phrase; a phrase without an entry stays Russian.
 */
export default {
  Переводчик: "Translator",
  "Язык текста": "Text language",
  "Язык собеседника": "Their language",
  "Определять автоматически": "Detect automatically",
  "Текст для перевода": "Text to translate",
  "Вставьте или напишите текст: чужой язык переведём на ваш, ваш — на язык собеседника":
    "Paste or type a text. Other languages are translated into yours, and yours into theirs",
  Перевести: "Translate",
  "Перевожу…": "Translating…",
  "Скопировать перевод": "Copy translation",
  "Перевод скопирован": "Translation copied",
};
