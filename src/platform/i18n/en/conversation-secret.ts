/** Chat requests and secret chats in the window. */
export default {
  "Отклонить запрос? Чат удалится у вас и у собеседника.":
    "Decline the request? The chat will be deleted for you and the other person.",
  Отклонить: "Decline",
  Принять: "Accept",
  "Запрос отклонён": "Request declined",
  "{name} хочет начать с вами переписку": "{name} wants to chat with you",
  Собеседник: "The other person",
  "Пока вы не примете запрос, писать и звонить в этом чате нельзя. Если отклонить, чат удалится у вас обоих.":
    "Until you accept the request, nobody can write or call in this chat. If you decline, the chat will be deleted for both of you.",
  "Примите или отклоните запрос выше.": "Accept or decline the request above.",
  "Ждём, когда {name} примет запрос на переписку.": "Waiting for {name} to accept the chat request.",
  "Ждём, когда собеседник примет запрос на переписку.":
    "Waiting for the other person to accept the chat request.",
  собеседника: "the other person",
  "Секретный чат с {name}": "Secret chat with {name}",
  "Секретный чат от {name}": "Secret chat from {name}",
  "Сообщения шифруются на вашем устройстве и расшифровываются только на устройстве собеседника. Сервер хранит лишь шифротекст и прочитать его не может. Это отдельный чат — обычная переписка с {name} остаётся как была.":
    "Messages are encrypted on your device and decrypted only on the other person's. The server stores nothing but ciphertext and can't read it. This is a separate chat: your usual conversation with {name} stays as it was.",
  Можно: "What works",
  "Текст с оформлением, ответы, редактирование и удаление у всех":
    "Formatted text, replies, editing and deleting for everyone",
  "Фото, видео, музыка и файлы до 50 МБ — шифруются на устройстве до отправки":
    "Photos, videos, music and files up to 50 MB, encrypted on the device before they are sent",
  "Голосовые и кружки": "Voice and video messages",
  Нельзя: "What doesn't",
  "Стикеры и звуки": "Stickers and sounds",
  "Расшифровка голосовых в текст — её делает сервер":
    "Turning voice messages into text: the server does that",
  "Пересылать сообщения из чата и в чат": "Forwarding messages from the chat or into it",
  "Ботов и inline-ботов": "Bots and inline bots",
  "Читать на другом устройстве без переноса ключа — он делается из меню чата, по QR или коду":
    "Reading on another device without moving the key there: the chat's menu does it, by QR or a code",
  "Вернуть переписку после выхода из аккаунта": "Getting the messages back after signing out",
  "Сервер видит только, кто с кем переписывается, когда и какого размера файлы. Уведомления приходят без текста. Фото и файлы открываются чуть дольше обычного: сначала они загружаются на устройство. Ключ можно сверить с собеседником в меню чата — «Ключ шифрования».":
    "The server only sees who writes to whom, when, and how large the files are. Notifications come without the text. Photos and files take a little longer to open, since they are downloaded to the device first. You can compare the key with the other person in the chat's menu, under “Encryption key”.",
  "Создаю ключи…": "Creating keys…",
  "Понятно, создать секретный чат": "Got it, create the secret chat",
  "Принять на этом устройстве": "Accept on this device",
  "Секретный чат отклонён.": "The secret chat was declined.",
  "Готовлю ключ…": "Preparing the key…",
  "Примите или отклоните секретный чат выше.": "Accept or decline the secret chat above.",
  "Этот секретный чат создан на другом вашем устройстве.":
    "This secret chat was created on another device of yours.",
  "Ждём, когда {name} примет секретный чат на своём устройстве.":
    "Waiting for {name} to accept the secret chat on their device.",
  "Ждём, когда собеседник примет секретный чат на своём устройстве.":
    "Waiting for the other person to accept the secret chat on their device.",
  "Загружаю секретный чат…": "Loading the secret chat…",
  "Этот секретный чат открыт на другом устройстве — здесь его не прочитать и не написать.":
    "This secret chat is open on another device: it can't be read or written in here.",
  "Получить ключ с того устройства": "Get the key from that device",
  "Не удалось создать": "Couldn't create it",
  "Если у {name} на экране то же самое — переписку никто не подменил. Сверьте голосом или при встрече.":
    "If {name} sees the same on their screen, nobody has tampered with the chat. Compare by voice or in person.",
  "Нет ключа": "The key is missing",
  "В секретный чат — файлы до 50 МБ": "Files in a secret chat may have up to 50 MB",
  "Ключ этого секретного чата не на этом устройстве": "The key of this secret chat isn't on this device",
  "Звуки в секретный чат не отправляются": "Sounds can't be sent to a secret chat",
  "Это устройство не поддерживает шифрование": "This device doesn't support encryption",
  "🔒 Сообщение не открывается на этом устройстве": "🔒 The message can't be opened on this device",
};
