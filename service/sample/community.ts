/*
 * Gives the sample's people scores with a history, fills the idea box with votes and voices, and
 * lays down a month of load figures. fillCommunity needs accounts that exist and runs the parts in
 * turn: levels and reasons, scores, joining dates, then ideas and snapshots. Votes and figures are
 * worked out from positions and times instead of chance, so the same input gives the same result.
 * What varies comes from the moment of filling, from which nearly all dates are counted back.
 */
import type { Service } from "../context";
import { accountsOf, changeOwn } from "../profiles";
import { type KeptIdea, keepIdea } from "../resources/ideas";
import { snapshotsOf } from "../resources/metrics";
import { keepReason, saveLevels } from "../resources/vibe";
import { changeVibe } from "../resources/vibe-history";
import type { Login } from "./people";
import type { Shelf } from "./shelf";
import { ago, DAY_MS, HOUR_MS, MINUTE_MS } from "./times";

/**
 * Listed from the lowest threshold up. A score of 96 has passed 60 but not 120, so it belongs to
 * the third level.
 */
const LEVELS = [
  { min_vibe: 10, name: "Искра", color: "#e0913a", glow: false },
  { min_vibe: 30, name: "Огонёк", color: "#e8604c", glow: false },
  { min_vibe: 60, name: "Душа компании", color: "#3f9d6b", glow: false },
  { min_vibe: 120, name: "Маяк", color: "#3c82e0", glow: true },
  { min_vibe: 250, name: "Сверхновая", color: "#8b5cf6", glow: true },
];

/** What else people have by now; some stand below the first level, one above the last. */
const SCORES: Partial<Record<Login, number>> = {
  lena: 312,
  sonya: 147,
  katya: 96,
  timur: 64,
  mina: 41,
  emma: 33,
  mama: 28,
  gosha: 17,
  jiho: 12,
  vitya: 6,
  ilya: 1,
  stas: -14,
};

/** Who came later than the others, and how many days ago. */
const NEWCOMERS: Partial<Record<Login, number>> = {
  artyom: 1,
  rita: 3,
  stas: 3,
  vera: 6,
  ilya: 15,
  jiho: 16,
  gosha: 22,
  emma: 28,
};

/**
 * One idea to a line. Without trim the line break after the opening quote would make an empty
 * first idea and shift the others, and rememberVibe refers to ideas 0 and 8 by position.
 */
const IDEAS = `
Тёмная тема, которая включается с закатом
Закреплять в чате несколько сообщений сразу
Показывать, сколько минут займёт голосовое на выбранной скорости
Общий список покупок прямо в группе
Напоминание о сообщении: «вернуться вечером»
Искать по фотографиям словами: «собака на пляже»
Черновики, которые видно на всех устройствах
Отвечать на голосовое реакцией в определённую секунду
Папки для чатов: работа, семья, дача
Опросы, в которых можно изменить свой ответ
Тихий режим по расписанию, а не только «до утра»
Показывать погоду в чате поездки
Отдельная громкость для голосовых и для музыки
Календарь дней рождения из профилей
Сжимать видео перед отправкой — с выбором качества
Больше поз для спящего кота
Кнопка «прочитать всё» в списке чатов
Поиск внутри одного дня переписки
Субтитры в видеосообщениях
Ночью не будить уведомлениями из групп, кроме упоминаний
Обои, которые меняются вместе со временем года
Отправлять фото серией и подписывать каждое
Копировать часть сообщения, а не всё целиком
Подсказывать часовой пояс собеседника перед звонком
Плейлист, который собирают всем чатом
Показывать, какие стикеры я отправляю чаще всего
Общий альбом поездки
Проверка орфографии с объяснением ошибки
Чтобы эфир ставился на паузу на время звонка
Сохранять место, где остановился в длинном канале
Переводить подписи на фотографиях
Виджет с последним сообщением от мамы
Выделять цветом сообщения, на которые я не ответил
Рисовать вдвоём на одном холсте
Голосовать за место встречи на карте
Расшифровка голосовых ещё на ходу, пока человек говорит
Пересылать без имени автора — одной кнопкой
Режим для бабушки: крупные буквы и три кнопки
Показывать размер файла до загрузки
Звук печатной машинки по желанию
Счётчик дней без ссор в семейном чате
Пауза в видеосообщении, чтобы повернуть камеру
Импортировать переписку из старого телефона`
  .trim()
  .split("\n");

/**
 * Ideas that have been carried out. They are kept apart because they also get a done_at.
 */
const DONE = ["Скорость голосовых 1,5 и 2", "Питомцы, которые живут в чатах", "Корейский язык интерфейса"];

/** Scores with their history, a full idea box, and a month of figures. */
export async function fillCommunity(
  service: Service,
  ids: Record<Login, string>,
  shelf: Shelf,
): Promise<void> {
  saveLevels(service, { bar_length: 100, levels: LEVELS });
  keepReason(service, { name: "Помощь новичкам", points: 15 });
  keepReason(service, { name: "Спам в общих чатах", points: -10 });
  for (const [login, points] of Object.entries(SCORES) as Array<[Login, number]>) {
    // The whole score comes as a single change 39 days ago, one day after settlePeople says the
    // accounts were made. Anna and Boris aren't in SCORES; theirs is built up in rememberVibe.
    changeVibe(service, ids[login], {
      kind: "admin",
      by: null,
      points,
      reason: "Перенос баллов",
      at: ago(39 * DAY_MS),
    });
  }
  for (const [login, days] of Object.entries(NEWCOMERS) as Array<[Login, number]>) {
    const account = accountsOf(service).get(ids[login]);
    // Replaces the 40 days that settlePeople gave to everybody, so it must run after that.
    if (account) changeOwn(service, account, { created_at: ago(days * DAY_MS) });
  }
  rememberVibe(service, ids);
  await fillIdeas(service, ids, shelf);
  fillSnapshots(service);
}

/** One of everything that changes a score, the oldest from last year. */
function rememberVibe(service: Service, ids: Record<Login, string>): void {
  // Months count from 0, so 10 is November: the 18th at 19:40 local time, turned into UTC. Taking
  // the year before this one keeps the entry in last year on any day of filling.
  const lastYear = new Date(new Date().getFullYear() - 1, 10, 18, 19, 40).toISOString();
  // Oldest first, in the shape that changeVibe takes. These lines add up to 40 points for Anna,
  // and the saved picture below makes it 41.
  const lines: Array<Parameters<typeof changeVibe>[2]> = [
    { kind: "profile", by: ids.lena, points: 1, at: lastYear },
    { kind: "admin", by: null, points: 25, reason: "Помощь новичкам", at: ago(33 * DAY_MS) },
    { kind: "playlist_like", by: ids.sonya, points: 1, playlist: "Дорога на дачу", at: ago(21 * DAY_MS) },
    { kind: "idea_like", by: null, points: 10, idea: IDEAS[0], at: ago(12 * DAY_MS) },
    { kind: "idea_vote", by: null, points: 5, idea: IDEAS[8], at: ago(9 * DAY_MS) },
    { kind: "report", by: null, points: -1, at: ago(8 * DAY_MS) },
    { kind: "admin", by: null, points: -5, at: ago(6 * DAY_MS) },
    { kind: "pet_care", by: ids.boris, points: 1, action: "feed", at: ago(4 * DAY_MS) },
    { kind: "pet_care", by: null, points: 1, pet: "Граф", action: "pet", at: ago(3 * DAY_MS) },
    { kind: "profile", by: null, points: 1, at: ago(30 * HOUR_MS) },
    { kind: "profile", by: ids.timur, points: 1, at: ago(5 * HOUR_MS) },
  ];
  const picture = service.store
    .collection<{ id: string; owner: string; file_url: string }>("saved-images")
    .find(({ owner }) => owner === ids.anna);
  // The entry needs the address of a real picture, so without a saved image of Anna's it is left
  // out.
  if (picture) {
    lines.push({ kind: "saved", by: ids.katya, points: 1, image: picture.file_url, at: ago(2 * HOUR_MS) });
  }
  for (const line of lines) changeVibe(service, ids.anna, line);
  // Boris gets 74 and 1, which makes 75.
  changeVibe(service, ids.boris, { kind: "admin", by: null, points: 74, at: ago(20 * DAY_MS) });
  changeVibe(service, ids.boris, { kind: "profile", by: ids.sonya, points: 1, at: ago(7 * HOUR_MS) });
}

async function fillIdeas(service: Service, ids: Record<Login, string>, shelf: Shelf): Promise<void> {
  const everybody = Object.values(ids);
  // Picks who voted and how from the idea's number alone. The author is left out along with the
  // two named below.
  const votesFor = (author: string, i: number): KeptIdea["votes"] => {
    // Anna and Boris have still to vote
    const voters = everybody.filter((id) => ![author, ids.anna, ids.boris].includes(id));
    // The remainder is smaller than the number of voters, so at least one of them hasn't voted.
    // Idea 0 gets three votes.
    const count = (i * 7 + 3) % voters.length;
    // Here at is a voter's place in the list and not a time. For idea 0 the sums are 0, 5 and 10,
    // and only the first divides by 6, so the votes are -1, 1 and 1.
    return Object.fromEntries(voters.slice(0, count).map((id, at) => [id, (at * 5 + i) % 6 === 0 ? -1 : 1]));
  };
  // Stores one idea under an author picked in steps of five through the people. Ages grow by 17
  // hours: 3, 20, 37. The given fields are spread last and win over what is worked out here.
  const keep = (text: string, i: number, fields: Partial<KeptIdea> = {}) => {
    const author = everybody[(i * 5) % everybody.length]!;
    const created_at = ago((3 + i * 17) * HOUR_MS);
    keepIdea(service, { author, text, created_at, votes: votesFor(author, i), ...fields });
  };
  for (const [i, text] of IDEAS.entries()) keep(text, i);
  // Adding 50 makes these older than the open ideas. The first was written 853 hours ago, some 35
  // days, and done 4 days ago, so the writing comes before the doing.
  for (const [i, text] of DONE.entries()) keep(text, i + 50, { done_at: ago((4 + i * 9) * DAY_MS) });

  // Spread into Boris's idea alone. created_at is an ISO string, while heard_at is a number of
  // milliseconds.
  const heard = { author: ids.boris, created_at: ago(40 * MINUTE_MS), heard_at: Date.now() - HOUR_MS };
  const spoken = [
    {
      ...heard,
      ...(await voiceOf(shelf, "boris")),
      spoken: "Хочу, чтобы велосипедные маршруты открывались прямо в чате.",
    },
    {
      ...(await voiceOf(shelf, "mama")),
      author: ids.mama,
      spoken: "Сделайте, пожалуйста, буквы покрупнее в календаре.",
    },
  ];
  // An idea's own created_at replaces the one set here: Boris's stays at 40 minutes, and the
  // other, second in the list, gets 50.
  for (const [i, idea] of spoken.entries())
    keep("", i, { created_at: ago((i + 1) * 25 * MINUTE_MS), ...idea });
}

/**
 * Reshapes what the shelf returns for a voice message into the voice of an idea. A duration that
 * is missing, zero or no number becomes undefined, so NaN is not stored.
 */
async function voiceOf(shelf: Shelf, login: Login): Promise<Pick<KeptIdea, "voice">> {
  const { voice_url, voice_duration } = await shelf.voice(login);
  return { voice: { url: String(voice_url), duration: Number(voice_duration) || undefined } };
}

/** How many of the friends are there at an hour of the day: few at night, most in the evening. */
const BUSY = [2, 1, 1, 0, 0, 1, 2, 4, 5, 6, 6, 5, 7, 7, 6, 5, 6, 8, 9, 11, 12, 11, 8, 4];

/**
 * Writes two stretches that meet without overlapping: hourly records for 29 days, then one a
 * minute for the last day. The id is the time itself, so two records for one moment would
 * overwrite each other.
 */
function fillSnapshots(service: Service): void {
  const snapshots = snapshotsOf(service);
  const keep = (at: number, minutes: number) => {
    // Two waves of different length add up to something between -2 and 2, enough to keep the days
    // from looking alike.
    const wave = Math.sin(at / (37 * MINUTE_MS)) + Math.sin(at / (11 * HOUR_MS));
    // Takes the local hour, so the evening peak falls in the evening where the service runs.
    const busy = BUSY[new Date(at).getHours()] ?? 0;
    // At night the wave can pull the sum below zero, and nobody can be fewer than none.
    const online = Math.max(0, Math.round(busy + wave));
    // An hour's peak lies 1 to 3 above its online figure. In a record of a single minute the two
    // are the same.
    const peak = minutes > 1 ? online + 1 + (Math.round(at / HOUR_MS) % 3) : online;
    // With busy from 0 to 12 and the wave within 2 either way, this stays between 0 and 54.
    const cpu = 6 + busy * 3.5 + wave * 3;
    snapshots.put({ id: String(at), online, peak, cpu, mem: 41 + busy * 0.8 + wave, minutes });
  };
  const now = Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;
  // The full hour at or before this time yesterday: at 14:25 that is 14:00 of the day before. The
  // minutes start there, which makes 1465 of them in this case, and between 1440 and 1499 in
  // general.
  const lastHour = Math.floor((now - DAY_MS) / HOUR_MS) * HOUR_MS;
  // Stops short of lastHour, which belongs to the minutes: 29 times 24 makes 696 records.
  for (let at = lastHour - 29 * DAY_MS; at < lastHour; at += HOUR_MS) keep(at, 60);
  for (let at = lastHour; at < now; at += MINUTE_MS) keep(at, 1);
}
