/** Calls. */
export default {
  "Нет доступа к микрофону — вас не слышно. Разрешите его в настройках, а пока можно отвечать в чате":
    "No access to the microphone: nobody hears you. Allow it in the settings; meanwhile you can answer in the chat",
  "Микрофон занят другой программой — вас не слышно. Можно отвечать в чате":
    "Another program is using the microphone: nobody hears you. You can answer in the chat",
  "Микрофон не найден — вас не слышно. Можно отвечать в чате":
    "No microphone found: nobody hears you. You can answer in the chat",
  "Не удалось получить доступ к микрофону": "Couldn't get access to the microphone",
  "Не удалось установить ответ звонка": "Couldn't set up the call",
  "Не удалось добавить ICE-кандидат": "One way to connect the call couldn't be used",
  "Не удалось обработать входящий звонок": "Couldn't take the call",
  "Нет доступа к камере. Разрешите его в настройках браузера или системы и нажмите ещё раз":
    "No access to the camera. Allow it in the browser's or the system's settings and press again",
  "Камера не найдена": "No camera found",
  "Не удалось включить камеру": "Couldn't turn on the camera",
  "Не удалось переключить камеру": "Couldn't switch the camera",
  "Разрешите OVK запись экрана: Системные настройки → Конфиденциальность и безопасность → Запись экрана":
    "Allow OVK to record the screen: System Settings → Privacy & Security → Screen Recording",
  "Не удалось показать экран": "Couldn't share the screen",
  "Автотюн включён — собеседники слышат эффект": "Autotune is on: the others hear the effect",
  "Автотюн выключен": "Autotune is off",
  "Не удалось включить автотюн": "Couldn't turn on autotune",
  "Не удалось переключить шумоподавление": "Couldn't switch noise suppression",
};
