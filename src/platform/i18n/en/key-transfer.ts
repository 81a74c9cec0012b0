/** The keys of secret chats, from one device of the user to another. */
export default {
  "На этом устройстве секретные чаты не поддерживаются": "This device doesn't support secret chats",
  "Ключи живут только на устройствах": "Keys live on devices only",
  "Секретный чат читается там, где его создали или приняли. Чтобы продолжить его на другом своём устройстве, ключи переносятся запечатанными: сервер видит только шифротекст, а QR и код нужны лишь для проверки.":
    "A secret chat can be read where it was created or accepted. To go on with it on another device of yours, its keys travel sealed: the server sees only ciphertext, and the QR and the code serve as a check.",
  "Получить ключи на это устройство": "Get keys on this device",
  "Это устройство новое. Покажем QR и код, которые нужно открыть там, где чаты уже читаются.":
    "This is the new device. We'll show a QR and a code: use them on a device where you can already read the chats.",
  "Отправить ключи с этого устройства": "Send keys from this device",
  "Здесь чаты читаются. Введите код с нового устройства или отсканируйте его QR камерой телефона.":
    "The chats can be read here. Enter the new device's code or scan its QR with your phone's camera.",
  "На устройстве, где секретные чаты читаются: Конфиденциальность → Перенести секретные чаты → «Отправить ключи». Отсканируйте QR камерой телефона или введите код.":
    "On the device where the secret chats can be read: Privacy → Move secret chats → “Send keys”. Scan the QR with the phone's camera or enter the code.",
  "QR для переноса": "QR for the transfer",
  "Код сеанса": "Session code",
  "Код проверки — должен совпасть на обоих экранах": "Check code: must be the same on both screens",
  "Ждём ключи…": "Waiting for the keys…",
  "Сеанс истёк: ключи не пришли за 10 минут.": "The session has expired: no keys came within 10 minutes.",
  "Начать заново": "Start again",
  "Перенесено секретных чатов: {n}": "Secret chats moved: {n}",
  "Ключей для переноса не нашлось": "There were no keys to move",
  "Ключ сеанса не совпадает — перенос отменён": "The session's key doesn't match; the transfer was cancelled",
  "Ключ в QR не совпадает с сеансом — перенос отменён":
    "The key in the QR isn't the session's; the transfer was cancelled",
  "Переносим ключ этого чата.": "Moving this chat's key.",
  "Код сеанса с нового устройства — 6 цифр под его QR. На нём: Конфиденциальность → Перенести секретные чаты → «Получить ключи», или откройте там этот чат.":
    "The new device's session code: the 6 digits below its QR. On it: Privacy → Move secret chats → “Get keys”, or open this chat there.",
  "Найти сеанс": "Find the session",
  "Сверьте код проверки с экраном нового устройства. Если он другой — не отправляйте: кто-то подменил сеанс.":
    "Compare the check code with the new device's screen. If it's different, don't send: somebody has swapped the session.",
  "Ключ пришёл из QR — совпадение проверено автоматически.":
    "The key came from the QR, so the match was checked automatically.",
  "Совпадает — отправить ключи": "It matches, send the keys",
  "Ключ чата отправлен.": "The chat's key was sent.",
  "Ключ этого чата отдать нельзя.": "This chat's key can't be handed over.",
  "Отправлено секретных чатов: {n}.": "Secret chats sent: {n}.",
  "Не перенеслись: {n}. Это чаты, созданные до обновления — их ключи устройство отдать не может. Создайте такой чат заново.":
    "Not moved: {n}. These chats were created before an update, and the device can't hand over their keys. Create such a chat anew.",
  "Собеседникам ушло сообщение, что вы добавили устройство. Новое устройство подхватит чаты само.":
    "The others were told that you added a device. The new device picks up the chats by itself.",
};
