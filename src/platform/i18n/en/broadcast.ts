/** Calls in broadcast software. */
export default {
  "Трансляция в OBS": "Stream to OBS",
  "Звонок идёт в OBS: источников — {n}": "The call is in OBS, sources: {n}",
  "Ждём OBS: добавьте ссылку как источник «Браузер»": "Waiting for OBS: add the link as a “Browser” source",
  "Звук и видео звонка — в OBS или другую программу для стримов. Участники увидят, что звонок транслируется":
    "The call's sound and video in OBS or another streaming program. Everybody in the call will see that it's being streamed",
  "Что передавать в OBS": "What goes to OBS",
  Звук: "Sound",
  Экран: "Screen",
  "Ссылка: кто показывает экран": "Link: whoever shares a screen",
  "Ссылка: весь звонок": "Link: the whole call",
  "Ссылка: {name}": "Link: {name}",
  Я: "Me",
  "В OBS: Источники → «+» → Браузер, вставьте ссылку и включите «Управлять звуком через OBS». Ссылка на одного участника — отдельный ползунок в микшере. Свой микрофон в OBS можно не добавлять: ваш голос тоже идёт из звонка.":
    "In OBS: Sources → “+” → Browser, paste the link and turn on “Control audio via OBS”. A link to one person gives them a slider of their own in the mixer. You needn't add your microphone in OBS: your voice comes from the call, too.",
  "Камера и голос без интерфейса OVK, фон прозрачный: один участник — во всё окно, весь звонок — сеткой. Камера выключена — аватарка. Каждую ссылку — отдельным источником «Браузер», размер — как у сцены.":
    "Camera and voice without OVK's interface, on a transparent background: one person fills the window, the whole call is a grid. With the camera off there is an avatar. Add each link as a “Browser” source of its own, as large as the scene.",
  "Демонстрация экрана во всё окно со звуком компьютера показывающего, без голосов и интерфейса OVK. «Кто показывает» — того, кто показывает сейчас; никто — источник прозрачный.":
    "The shared screen in the whole window with that computer's sound, without voices and OVK's interface. “Whoever shares a screen” follows whoever is sharing now; while nobody is, the source is transparent.",
  "Новая ссылка (прежние перестанут работать)": "New link (earlier ones will stop working)",
  "Вы транслируете звонок в OBS": "You're streaming the call to OBS",
  "{name} транслирует звонок": "Streaming this call: {name}",
  "Ссылка для OBS скопирована": "OBS link copied",
  "Новая ссылка скопирована — прежние больше не работают": "New link copied: earlier ones no longer work",
  "Не удалось скопировать ссылку": "Couldn't copy the link",
};
