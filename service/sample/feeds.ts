/*
 * Holds the written content of sample channels and of a shared Wall as constants; no code runs
 * here. A channel wraps an ordered list of posts, and the Wall is a bare list of the same post
 * type, so one reader can handle both. People and pictures are referred to by typed names, which
 * lets the compiler catch a misspelt author or photo. Reactions and comments are compact strings
 * instead, and the logins inside them are not checked by the types.
 */
import type { Login } from "./people";
import type { ThingName } from "./shelf";

/** What people publish in channels and on the Wall. */
export interface SamplePost {
  /** In a channel its owner, unless said otherwise. */
  by?: Login;
  /**
   * Age instead of a calendar date, so the content doesn't grow old. Posts are listed oldest first
   * in each channel and on the Wall: the walks go 243, 171, 122, 75, 49, 26, 3.
   */
  hoursAgo: number;
  /**
   * Optional because a post may consist of something else, as Lena's drawing on the Wall does.
   */
  text?: string;
  /** Several of them are an album. */
  things?: readonly ThingName[];
  /** The author's own face. */
  note?: true;
  /**
   * Takes only true and names no picture, unlike things, which picks its files by name.
   */
  drawing?: true;
  /**
   * A vote is the place of the chosen option, counted from zero: in the walks poll "boris: 2" is
   * the tram and "lena: 0" the roofs. Votes must stay below the number of options, and a login can
   * vote once because it is a key. An anonymous poll still says here who chose what.
   */
  poll?: { options: readonly string[]; anonymous?: true; votes: Partial<Record<Login, number>> };
  /** "❤️ anna boris, 🔥 lena" */
  reactions?: string;
  /** "login: text" a line; each "> " before it stands one answer deeper. "login: ×" was deleted. */
  comments?: string;
  /** On the Wall: not marked as fit for everybody. */
  grown?: true;
}

/**
 * In the data below the owner is not repeated among the readers, and whoever reacts, votes or
 * comments is either a reader or the owner. A new login in a post therefore belongs in the readers
 * too.
 */
export interface SampleChannel {
  owner: Login;
  name: string;
  username: string;
  description: string;
  /**
   * Comes from the same set of names as the things in posts, so one photo can serve twice:
   * "forest" is the picture of the walks and also stands in their second post.
   */
  picture: ThingName;
  /**
   * The optional flags here and in posts admit only true, so "no" is said by leaving the field
   * out, not by writing false.
   */
  signed?: true;
  silent?: true;
  readers: readonly Login[];
  posts: readonly SamplePost[];
}

/**
 * No post here sets its author, so each belongs to the owner of its channel. Comments in backticks
 * begin and end with a line break, while the short ones in quotes don't, so whoever splits them
 * into lines has to pass over blank ones.
 */
export const CHANNELS: readonly SampleChannel[] = [
  {
    owner: "katya",
    name: "Городские прогулки",
    username: "walks",
    description: "Маршруты на два часа, без спешки и без асфальта, где это возможно.",
    picture: "forest",
    readers: ["anna", "boris", "lena", "emma", "sonya", "vera", "timur"],
    posts: [
      {
        hoursAgo: 243,
        text: "Здесь будут маршруты, которые я сначала прохожу сама. Правило одно: никуда не опаздываем.",
        reactions: "❤️ anna lena sonya vera",
      },
      {
        hoursAgo: 171,
        text: "Лес за конечной станцией. Двенадцать минут от метро, а связь пропадает как в тайге.",
        things: ["forest"],
        reactions: "🔥 timur boris",
        comments: `
timur: Проверял. Белка забрала у меня половину бутерброда
> katya: Это входит в маршрут
>> timur: Вторую половину она вернула
`,
      },
      {
        hoursAgo: 122,
        text: "Аптекарский огород отцвёл не весь. Ромашки, маки, астры и ещё жёлтые, которые никто не смог назвать.",
        things: ["daisies", "poppies", "asters", "yellow"],
        reactions: "❤️ anna vera emma, 😮 lena",
        comments: `
vera: Жёлтые — это рудбекия. В библиотеке есть определитель, приходите.
> katya: Вера Павловна, вы спасли подпись к фото!
emma: "Rudbeckia" is my new favourite Russian word
> anna: Эмма, оно латинское
>> emma: Even better
`,
      },
      {
        hoursAgo: 75,
        text: "Новая прогулка: от Яузы до старой оранжереи. Четыре километра, три кофейни, один мостик.",
        reactions: "👍 anna boris lena",
      },
      { hoursAgo: 49, text: "Кто идёт в воскресенье — возьмите что-нибудь для уток. Не хлеб, им вредно." },
      {
        hoursAgo: 26,
        text: "Так выглядело наше вчерашнее утро",
        things: ["sea"],
        reactions: "😮 anna sonya timur, ❤️ vera",
        comments: "lena: Это точно было два часа от города?\n> katya: Два часа и один поезд",
      },
      {
        hoursAgo: 3,
        text: "Куда идём на следующей неделе?",
        poll: {
          options: ["Крыши центра", "Ботанический сад", "Трамвай № 39 до конечной"],
          votes: { boris: 2, lena: 0, emma: 2, sonya: 2, vera: 1 },
        },
        comments: "boris: За трамвай голосую сердцем и ногами",
      },
    ],
  },
  {
    owner: "anna",
    name: "Кухня Анны",
    username: "anna_kitchen",
    description: "Рецепты, которые получаются с первого раза. Ну, со второго.",
    picture: "pie",
    readers: ["mama", "emma", "boris", "vitya", "mina"],
    posts: [
      {
        hoursAgo: 98,
        text: "Шарлотка без весов: стакан муки, стакан сахара, четыре яйца и все яблоки, что нашлись.",
        things: ["pie"],
        reactions: "😋 boris vitya mina",
        comments: `
mama: А корица?
> anna: Мама, корица подразумевается
boris: Яблоки нашлись. Пирога уже нет
`,
      },
      {
        hoursAgo: 30,
        text: "Суп из того, что осталось после гостей. Работает всегда.",
        reactions: "👍 mama emma",
      },
      {
        hoursAgo: 7,
        text: "Что готовим в субботу на даче?",
        poll: {
          options: ["Плов в казане", "Картошка в углях", "Что привезёт мама"],
          anonymous: true,
          votes: { boris: 0, mama: 2, vitya: 0, emma: 1 },
        },
      },
    ],
  },
  {
    owner: "mina",
    name: "한국어 한 스푼",
    username: "hangul_spoon",
    description: "한 번에 한 단어씩. По слову на завтрак. One word a day.",
    picture: "morning",
    signed: true,
    readers: ["anna", "emma", "jiho", "boris"],
    posts: [
      {
        hoursAgo: 51,
        text: "눈 — это и «снег», и «глаз». Проверьте себя: 눈에 눈이 들어갔어요.",
        reactions: "🤯 anna boris emma",
        comments: `
anna: Снег попал в глаз?
> mina: 맞아요! Отлично
emma: I need a second spoon for this one
`,
      },
      {
        hoursAgo: 20,
        text: "오늘의 단어: 소확행. A small but certain happiness — like this road.",
        things: ["road"],
      },
      { hoursAgo: 5, text: "Сегодня произносим вслух: 천천히 — «не спеша».", reactions: "❤️ anna jiho" },
    ],
  },
];

/**
 * Here there is no owner to fall back on, so each post names its author. Timur's thread goes four
 * answers deep, and his reply under "lena: ×" shows that a deleted comment must keep its place for
 * the answers below it. In "katya: В моём :)" the text has a colon of its own, so only the first
 * colon in a line ends the login.
 */
export const WALL_POSTS: readonly SamplePost[] = [
  {
    by: "vitya",
    hoursAgo: 168,
    text: "Клюёт. Место не скажу, но пахнет там мятой.",
    things: ["lake"],
    reactions: "👍 boris timur",
  },
  {
    by: "timur",
    hoursAgo: 120,
    text: "Пять дней без связи, зато с видом",
    things: ["ridge", "camp", "balloons"],
    reactions: "🔥 anna lena katya, 😮 mama",
    comments: `
mama: Тимур, а шапка где?
> timur: В рюкзаке
>> mama: А почему она в рюкзаке?
>>> timur: Греет рюкзак
>>>> mama: Ты весь в отца
lena: ×
> timur: Лена, я всё равно успел прочитать
`,
  },
  {
    by: "gosha",
    hoursAgo: 52,
    text: "Барсик освоил дверные ручки. Ищу дом без дверей.",
    things: ["joy"],
    reactions: "😂 anna boris sonya katya emma",
    comments: "sonya: Научите его закрывать за собой, и будет сосед мечты",
  },
  {
    by: "emma",
    hoursAgo: 30,
    text: "Today I ordered tea in Russian and got tea. Progress!",
    reactions: "🎉 anna mina",
    comments: "anna: С лимоном?\n> emma: With a lemon and a lecture about the weather",
  },
  {
    by: "vera",
    hoursAgo: 27,
    text: "В библиотеке на Садовой по средам читаем вслух. Приходите, у нас тихо и тепло.",
    reactions: "❤️ anna emma mina",
  },
  { by: "artyom", hoursAgo: 21, text: "Шашлык, баня и спорная настойка. Ищу сильных духом.", grown: true },
  {
    by: "boris",
    hoursAgo: 14,
    text: "Звонок на велосипеде, который вы просили",
    things: ["bicycle", "ride"],
    reactions: "🔥 timur",
  },
  { by: "timur", hoursAgo: 9, text: "Спустились. Ноги гудят, голова ясная.", note: true },
  { by: "lena", hoursAgo: 7, drawing: true, reactions: "❤️ anna mama sonya" },
  {
    by: "sonya",
    hoursAgo: 5,
    text: "Концерт в пятницу в семь. Вход свободный, аплодисменты приветствуются 🎻",
    things: ["lullaby", "concert"],
    reactions: "👏 anna vera lena",
  },
  { by: "mina", hoursAgo: 2, text: "오늘의 러시아어: «сугроб». 너무 귀여워요!", reactions: "❤️ anna jiho" },
  {
    by: "katya",
    hoursAgo: 1,
    text: "Нашла двор, в котором растёт виноград. В Москве. Никому не скажу где (скажу в канале).",
    comments: "lena: В каком канале?\n> katya: В моём :)\n>> lena: Хитро",
  },
];
