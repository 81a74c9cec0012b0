import { theWall } from "../chatting/opening";
import type { Service } from "../context";
import { accountsOf, changeOwn } from "../profiles";
import type { SampleChannel, SamplePost } from "./feeds";
import type { Login } from "./people";
import type { Publisher } from "./publishing";

const LONG = 130;
const GREETINGS = ["Доброе утро", "Good morning", "좋은 아침"];
const AUTHORS: readonly Login[] = ["boris", "mina", "lena", "timur", "emma"];

/** One of everything that a post can carry, the last of them newest. */
const specials = (webHost: string): Array<Omit<SamplePost, "hoursAgo">> => [
  { text: "Три снимка", things: ["daisies", "poppies", "asters"] },
  { text: "Снимки с музыкой", things: ["ridge", "lake", "camp", "rain"] },
  { text: "Песня", things: ["lullaby"] },
  { text: "Плёнка", things: ["waves"] },
  { text: "Смета", things: ["estimate"] },
  { drawing: true },
  {
    text: `Ссылки: ${webHost}/c/quiet ${webHost}/u/${encodeURIComponent("Анна")} https://example.org/page`,
  },
  {
    text: "Спор",
    comments: `
anna: Один
> mina: Два
>> anna: Три
>>> mina: Четыре
>>>> anna: Пять
boris: ×
> anna: А что там было?
`,
  },
  { text: "Чай или кофе?", poll: { options: ["Чай", "Кофе"], votes: { mina: 0, lena: 1, timur: 1 } } },
  {
    text: "Кто съел пирог?",
    poll: { options: ["Я", "Не я"], anonymous: true, votes: { mina: 1, lena: 1 } },
  },
];

/** "Доброе утро 1" up to 120, then the special ones: an hour between two. */
function longFeed(webHost: string): SamplePost[] {
  const last = specials(webHost);
  return Array.from({ length: LONG }, (_, at) => ({
    hoursAgo: LONG - at,
    ...(last[at - (LONG - last.length)] ?? {
      text: `${GREETINGS[at % 3]} ${at + 1}`,
      ...(at % 12 === 5 && { things: ["sea" as const] }),
    }),
  }));
}

const YARD: Omit<SampleChannel, "posts"> = {
  owner: "boris",
  name: "Двор",
  username: "yard",
  description: "Всё, что видно из окна",
  picture: "forest",
  readers: ["anna", "lena"],
};

/**
 * For tests: a channel and the Wall that are longer than a page, a channel without comments, one that names its
 * authors, one without a handle. Boris runs them and moderates the Wall, Mina reads adult posts, Anna follows.
 */
export async function fillLongFeeds(
  service: Service,
  ids: Record<Login, string>,
  publisher: Publisher,
  open: (channel: SampleChannel) => Promise<unknown>,
): Promise<void> {
  changeOwn(service, accountsOf(service).get(ids.mina)!, { allow_adult: true });

  const posts = longFeed(service.settings.webHost);
  const short: SamplePost[] = [{ hoursAgo: 2, text: "Первый пост" }];
  await open({ ...YARD, posts });
  await open({ ...YARD, name: "Тихий двор", username: "quiet", silent: true, posts: short });
  await open({ ...YARD, name: "Подписанный двор", username: "signed", signed: true, posts: short });
  await open({ ...YARD, name: "Двор без имени", username: "", posts: short });

  const wall = theWall(service);
  for (const [at, sample] of posts.entries()) {
    const isGrown = at % 10 === 7 && !sample.poll;
    await publisher.publish(wall, AUTHORS[at % AUTHORS.length]!, {
      ...sample,
      ...(isGrown && { grown: true }),
    });
  }
}
