import type { Login } from "./people";
import { DAY_MS } from "./times";

export const CLUB: readonly Login[] = ["katya", "lena", "timur", "anna", "boris"];
const PHOTOS = 90;
const DAYS = 118;

/** Said to every sixth photo. */
const WORDS = [
  "Тема недели: вода. Начинаю",
  "Встала в пять утра. Ради этого можно один раз",
  "Это двор на Сретенке, клянусь",
  "Без обработки! Ну почти",
  "Кто угадает место, тому пирог",
  "Тема недели: окна",
  "Сорок минут ждал, пока туча отойдёт",
  "Снято на телефон, между прочим",
  "Тут ещё пахло мёдом, но это не передать",
  "Тема недели: дороги",
  "Барсик позировал за сыр",
  "Вот за это я и люблю октябрь, когда бы он ни был",
  "Резкость ушла гулять, зато настроение осталось",
  "Тема недели: свет",
  "Последняя с плёнки",
];
const PRAISE = ["❤️", "🔥", "😮", "👍"];

interface ClubPhoto {
  at: number;
  author: Login;
  number: number;
  text: string;
  reaction?: string;
}

/** The last evening of the month before, late enough to be the next month already in the east. */
function monthsEnd(now: number): number {
  const date = new Date(now);
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth(), 0, 23, 30);
}

/** Four months of photos, oldest first. */
export function clubPhotos(now = Date.now()): ClubPhoto[] {
  const step = ((DAYS - 1) * DAY_MS) / (PHOTOS - 1);
  const times = Array.from(
    { length: PHOTOS },
    (_, i) => now - DAYS * DAY_MS + i * step + ((i * 7) % 5) * 0.07 * step,
  );
  // the one that lies nearest moves there
  const end = monthsEnd(now);
  const nearest = times.reduce(
    (best, time, i) => (Math.abs(time - end) < Math.abs(times[best]! - end) ? i : best),
    0,
  );
  times[nearest] = end;
  return times
    .sort((one, other) => one - other)
    .map((at, i) => ({
      at,
      author: CLUB[(i * 3 + Math.floor(i / 4)) % CLUB.length]!,
      // neighbours in the list show different things
      number: (i * 7) % 100,
      text: i % 6 === 0 ? WORDS[(i / 6) % WORDS.length]! : "",
      reaction: i % 4 === 1 ? PRAISE[(i >> 2) % PRAISE.length] : undefined,
    }));
}
