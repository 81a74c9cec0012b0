/** Saving files. */
export default {
  "Скачиваю…": "Downloading…",
  "Файл сохранён": "File saved",
  "Сохранено: Документы/{name}": "Saved: Documents/{name}",
  "Не удалось скачать файл": "Couldn't download the file",
  "Не удалось сохранить файл": "Couldn't save the file",
  "Не удалось сохранить: {error}": "Couldn't save: {error}",
  "неизвестная ошибка": "unknown error",
};
