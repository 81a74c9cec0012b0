/**
 * What went wrong between the app and the server: a lost connection, an ended session, and the
 * ways an upload or the processing after it can fail. With {i} 2, {n} 5 and {code} 500, a failed
 * part reads “Part 2 of 5: error 500”.
 */
export default {
  "Нет соединения с сервером": "Can't connect to the server",
  "Сеанс завершён — войдите снова": "You've been signed out. Please sign in again",
  "Загрузка отменена": "Upload cancelled",
  "Сеть оборвала загрузку": "The network cut the upload off",
  "Загрузка не уложилась во время": "The upload took too long",
  "Файл слишком большой для сервера": "The file is too large for the server",
  "Загрузка не удалась ({code})": "Upload failed ({code})",
  "Кусок {i} из {n}: ошибка {code}": "Part {i} of {n}: error {code}",
  "Обработка не удалась ({code})": "Processing failed ({code})",
  "Сервер слишком долго обрабатывает файл": "The server is taking too long to process the file",
};
