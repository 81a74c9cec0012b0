/** The pages of notifications and sounds, and of the microphone. */
export default {
  "Звук отправки сообщений": "Sound when sending",
  "Звук при нажатии кнопки отправки. Выключите — сообщения будут уходить без звука":
    "Plays when you tap the send button. Turn it off to send without a sound",
  "Звук входящих сообщений": "Sound of incoming messages",
  "Выключен — сообщения приходят без звука. Звук, который вам отправили специально, всё равно проиграется":
    "Off: messages arrive without a sound. A sound sent to you on purpose still plays",
  "Включён — у сообщений звук отправителя или обычный":
    "On: messages play their sender's sound or the usual one",
  "Вот теперь вы вайбитесь! Вайб вернули целиком": "Now you're vibing! You have all your vibe back",
  "Вы вообще не вайбитесь — штраф −99999 к вайбометру": "You aren't vibing at all: −99999 on your vibe meter",
  "Звук звонка": "Ringtone",
  "Звонок: {name}": "Ringtone: {name}",
  "Из каталога: {name}": "From the catalogue: {name}",
  "Выбрать из каталога звуков…": "Choose from the sound catalogue…",
  "Тап по варианту — короткий прослух. На телефоне звонит система, этот звук — для веб-версии и компьютера.":
    "Tap one to hear a bit of it. On phones the system rings; this sound is for the web and the computer.",
  "Мой звук уведомлений": "My notification sound",
  "{name} — так звучат мои сообщения у других": "{name}: what others hear when I write",
  "Обычный — выбери свой, его услышат собеседники": "The usual one. Choose your own, and others will hear it",
  "Теперь твои сообщения звучат как «{name}»": "Your messages now sound like “{name}”",
  "Базовые есть у всех, чужие — по ссылке автора":
    "Everyone has the basic ones; add others with a link from their author",
  "Принимать Р.Ё.В": "Receive R.O.A.R.",
  "У кнопки записи в чате есть режим Р.Ё.В.: пока собеседник держит её, ваш телефон вибрирует. Выключите, если не хотите получать такие вибрации":
    "Your phone vibrates while the other person holds the record button in R.O.A.R. mode. Turn it off if you'd rather not",
  "Посты собеседников на Стене": "Wall posts of people I chat with",
  "Пуш, когда тот, с кем у вас есть личный чат, пишет на Стене. Отдельного автора можно заглушить в меню его поста":
    "A notification when somebody you have a private chat with posts on the Wall. You can mute an author in their post's menu",
  "Напоминания питомца": "Pet reminders",
  "Если сутки не ухаживали — питомец напомнит о себе, раз в день":
    "After a day without care your pet reminds you of itself, once a day",
  "Текст в уведомлениях": "Text in notifications",
  "Выключи — в пуше будет только «Новое сообщение»": "Turn it off to see only “New message”",
  "Обработка звука в звонках и голосовых": "Sound processing in calls and voice messages",
  Эхоподавление: "Echo cancellation",
  "Чтобы собеседник не слышал себя из вашего динамика. Выключайте только в наушниках":
    "Keeps others from hearing themselves through your speaker. Turn it off only with headphones on",
  Автогромкость: "Automatic volume",
  "Выравнивает громкость голоса. Выключите для музыки или если громкость прыгает":
    "Evens out your voice. Turn it off for music or if the volume jumps",
  "Настройки этого устройства, действуют со следующего звонка. Телефон обрабатывает голос и сам, поэтому шум и эхо приглушаются даже с выключенными настройками.":
    "For this device, from the next call on. The phone also processes the voice itself, so noise and echo are softened even with these off.",
  "Настройки этого устройства. В идущем звонке применяются сразу.":
    "For this device. They apply at once, also during a call.",
  Устройство: "Device",
  "Как в системе": "System default",
  Отключён: "Unplugged",
  "Микрофон {n}": "Microphone {n}",
  "Разрешить доступ, чтобы увидеть названия микрофонов": "Allow access to see the microphones' names",
  Проверить: "Test",
  Стоп: "Stop",
  "Слышать себя — только в наушниках, иначе засвистит": "Hear myself: only with headphones, or it will howl",
  "Скажите что-нибудь: полоска покажет громкость с текущими настройками. Со «Слышать себя» можно сравнить звук с шумоподавлением и без.":
    "Say something: the bar shows the volume with these settings. With “Hear myself” you can compare the sound with and without noise suppression.",
};
