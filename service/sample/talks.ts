/*
 * Holds the texts of the sample: whole chats and stock lines for people who drop by. It is data
 * without logic. In telling.ts, readLines takes the lines of a talk apart and tell makes a room of
 * them, while visits.ts picks from SMALL_TALK and REPLIES. The script inside a talk is a small
 * language of its own, and the type checker sees only a string there: a misspelt login in people
 * or unread is caught while compiling, one in the script is not.
 */
import type { Login } from "./people";

/**
 * Counts in unread and pinnedLine go by lines of the script, not by messages: an album is one line
 * however many pictures it sends, and pauses don't count. In the first talk pinnedLine 7 passes
 * over the pause of three hours and lands on the line with the address. The name also decides the
 * kind of room: with one it is opened as a group, without one as a direct chat, however many
 * people are listed.
 */
export interface Talk {
  /** Everybody in it; the first one opened it. */
  people: readonly [Login, ...Login[]];
  /** A group has a name. */
  name?: string;
  /** How long ago the last line was written. */
  minutesAgo: number;
  /** Who hasn't read the last so many lines yet. */
  unread?: Partial<Record<Login, number>>;
  /**
   * Pinning is personal: tell sets pinned_at on the membership of each login named here and leaves
   * the others alone. The moment stored is the one at which the chat was opened. Only people of
   * the talk are looked at, so a login from outside has no effect. The line pinned for the whole
   * room is pinnedLine.
   */
  pinnedBy?: readonly Login[];
  /**
   * Personal as well, and again only for people of the talk. The mute is stored with muted_until
   * null, that is, without a moment at which it ends; there is no way here to write a mute for a
   * few hours.
   */
  mutedBy?: readonly Login[];
  /** The line, counted from the end, that stands above the chat. */
  pinnedLine?: number;
  /**
   * One message a line, "login: text". "--- 5h" is a pause. At the end of a line may stand, in any order,
   * "[↩2]" an answer to the line two before, "[❤️ anna boris]" a reaction, "[send sunset]" something from the shelf,
   * several of them as an album, "[voice]" and "[note]" the sender's own voice and face, who says what stands in the
   * line; "[note down]" turns it over.
   * "[sticker cat-ура]" is one of the figures, "[dots]" puts a dot in the place of each emoji that it can be.
   * "[spoiler the butler]" hides these words of the line; so do "bold", "italic" and "scramble" with their styles.
   */
  lines: string;
}

/**
 * The script has to start at the left margin. The patterns in telling.ts are tied to the beginning
 * of a line, and an indented one would match neither a pause nor a login and come out without
 * author and words. The blank first and last lines are trimmed away. Pauses know only h and m, so
 * a day and two hours is "--- 26h". Ages are in minutes: 2 * 24 * 60 + 95 is 2975, two days and a
 * good hour and a half. The entries aren't sorted by age; the last few are younger than those
 * before them.
 */
export const TALKS: readonly Talk[] = [
  {
    people: ["anna", "boris", "lena", "mama", "timur"],
    name: "Дача 🌿",
    minutesAgo: 4,
    unread: { anna: 4, boris: 2 },
    pinnedBy: ["anna"],
    pinnedLine: 7,
    lines: `
anna: Собрала всех, кто обещал приехать в субботу. Отступать поздно
mama: Я с пирогом. С капустой и с яблоками
boris: Тогда я с двумя пирогами внутри [😂 anna lena timur]
timur: Палатку брать?
anna: Бери, места в доме на четверых
--- 20h
lena: Вот такой вид с веранды был вчера [send sunset] [❤️ anna mama boris]
anna: Красота какая
lena: А это весь вид целиком, почти без забора [send veranda]
timur: Электричка в 9:40 с Ярославского, следующая через час
anna: Адрес: Сосновая, 12. Калитка зелёная, собака добрая
boris: Собака точно добрая? [↩1]
anna: Проверено тремя курьерами
--- 3h
mama: Взяла ещё варенье. Кто-нибудь заберёт меня от станции?
boris: Я на машине буду, встречу
timur: Уголь купил, решётку нет
lena: @Анна, а решётка на даче есть?
`,
  },
  {
    people: ["boris", "anna"],
    minutesAgo: 11,
    unread: { anna: 1 },
    pinnedBy: ["anna"],
    lines: `
boris: Привет! Твой велосипед готов
anna: Уже?! Ты волшебник
boris: Цепь, тормоза и звонок. Звонок теперь слышно в соседнем районе
anna: Сколько с меня?
boris: Пирог. Мамин
anna: Договорились, в субботу будет
--- 26h
boris: Вот он, красавец [send bicycle]
boris: Слышишь звонок? Соседи уже слышали [note down] [😂 anna]
anna: Слушай, а можно я заберу его завтра после шести?
boris: Можно, я до восьми в мастерской [👍 anna]
anna: Супер
anna: [sticker cat-ура]
--- 2h
boris: Кстати, нашёл тебе седло поудобнее. Смотреть будешь?
`,
  },
  {
    people: ["mama", "anna"],
    minutesAgo: 37,
    unread: { anna: 2 },
    lines: `
mama: Доченька, ты поела?
anna: Да, мам. Суп
mama: Какой?
anna: Горячий [😂 mama]
--- 21h
mama: Посмотри, какие цветы у соседки. Я тоже такие хочу [send daisies poppies asters yellow]
mama: Это ромашки и маки, а как третьи зовут, забыла. Спрошу у соседки и сразу тебе напишу [voice]
anna: Посадим весной у калитки
mama: Ты моё золото
mama: [sticker bear-люблю]
--- 4h
mama: Позвони, как освободишься
mama: Ничего срочного, просто соскучилась
`,
  },
  {
    people: ["mina", "anna"],
    minutesAgo: 52,
    lines: `
mina: 안녕, 안나! 오늘 수업 몇 시야?
anna: 안녕! В семь, как обычно
mina: Хорошо. Я выучила слово «пододеяльник»
anna: Самое важное слово в русском языке [❤️ mina]
mina: 정말 어려워요
anna: 괜찮아, 천천히
--- 5h
mina: Сегодня в кафе сказала «будьте добры», и мне улыбнулись
anna: Ты уже говоришь лучше меня по утрам
mina: [sticker axolotl-ура]
mina: 고마워! До вечера 😊 [dots]
`,
  },
  {
    people: ["lena", "boris", "anna", "katya", "ilya", "sonya"],
    name: "Проект «Маяк»",
    minutesAgo: 68,
    unread: { anna: 9, boris: 5 },
    mutedBy: ["anna"],
    lines: `
lena: Коллеги, новая схема двора в папке
katya: Скамейки у воды — да!
ilya: Свет посчитал, хватает шести фонарей
--- 18h
lena: Заказчик просит семь
ilya: Хватает шести
lena: Илья, он просит семь
ilya: Значит, один будет декоративным [😂 lena katya sonya boris]
katya: Предлагаю поставить туда рояль
sonya: Поддерживаю рояль
lena: Рояль в смету не войдёт
sonya: А пианино?
boris: Могу сделать стойку для велосипедов в виде скрипичного ключа
lena: Вот это уже разговор [🔥 sonya katya]
ilya: Созвон завтра в одиннадцать?
`,
  },
  {
    people: ["timur", "anna"],
    minutesAgo: 140,
    lines: `
timur: Мы на перевале! Связь появилась на пять минут
anna: Вы там живые?
timur: Живее всех. Смотри [send morning] [😮 anna]
anna: Господи, как красиво
timur: Это ещё не всё [send ridge lake camp forest balloons]
timur: Мы дошли! Тут облака ниже нас, а чай всё равно горячий [note] [❤️ anna]
timur: В следующий раз ты с нами
anna: Если там есть душ
timur: Есть ручей. Очень бодрый
`,
  },
  {
    people: ["sonya", "anna"],
    minutesAgo: 190,
    unread: { anna: 2 },
    lines: `
sonya: Черновики к пятнице. Последний записал Борис, я не виновата [send lullaby rain ride]
anna: Первую поставила на повтор [❤️ sonya]
sonya: И программа, чтобы мама знала, когда хлопать [send concert]
--- 4h
anna: Как репетиция?
sonya: Дирижёр сказал «неплохо». Это его высшая оценка
anna: Ура!! 🤩 [dots] [🎉 sonya]
--- 2h
sonya: Напела тебе ту мелодию, послушай
sonya: Вот здесь вступают скрипки, и всё, меня уже не остановить [voice]
`,
  },
  {
    people: ["emma", "anna"],
    minutesAgo: 260,
    lines: `
emma: Hi! Quick question: what's the difference between «щи» and «борщ»?
anna: Beetroot. And about forty minutes of argument
emma: Haha, noted [😂 anna]
emma: I made borsch yesterday. My neighbours asked for the recipe
anna: That's how it starts. Next you'll own a dacha
--- 90m
emma: See you on Thursday at the language club?
anna: Обязательно. That's your new word for today
`,
  },
  {
    people: ["lena", "anna"],
    minutesAgo: 330,
    lines: `
lena: Посмотришь план кухни?
anna: Давай
lena: Окно хочу перенести к раковине
anna: Мыть посуду с видом на сосны? Сразу да
lena: Вот и я так решила 🌲
`,
  },
  {
    people: ["jiho", "mina", "anna"],
    name: "언어 교환 ☕",
    minutesAgo: 25 * 60,
    lines: `
jiho: 이번 주 토요일에 카페에서 만날까요?
mina: 좋아요! 안나도 와요?
anna: 네, 갈게요! Только после трёх
jiho: 세 시 반 어때요?
mina: 완벽해요
`,
  },
  {
    people: ["vitya", "anna"],
    minutesAgo: 27 * 60,
    lines: `
vitya: Анюта, рыба сама себя не поймает
anna: Дядя Витя, в пять утра я сама себя не поймаю
vitya: Тогда привезу уже копчёную
anna: Вот за это мы вас и любим
vitya: И смету на крышу глянь, там всё по-честному [send estimate]
`,
  },
  {
    people: ["gosha", "anna"],
    minutesAgo: 2 * 24 * 60 + 95,
    lines: `
gosha: Барсик впервые увидел снег [send snow]
gosha: А это он услышал слово «рыба» [send joy] [😂 anna]
anna: Вырежи мне его, поставлю на холодильник
gosha: Держи [send cat]
--- 6h
gosha: Барсик съел твою открытку
anna: Всю?
gosha: Марку оставил. Коллекционер
`,
  },
  {
    people: ["vera", "anna"],
    minutesAgo: 4 * 24 * 60 + 200,
    lines: `
vera: Анна, здравствуйте. Книга, которую вы заказывали, пришла.
anna: Вера Павловна, спасибо! Зайду в четверг
vera: Ждём вас. Чай тоже будет.
`,
  },
  {
    people: ["stas", "anna"],
    minutesAgo: 9 * 24 * 60 + 45,
    lines: `
stas: Анна, только сегодня: пылесос, который моет окна!
anna: Спасибо, у меня есть тряпка
stas: А если два пылесоса?
`,
  },
  {
    people: ["rita", "anna"],
    minutesAgo: 12 * 24 * 60 + 130,
    lines: `
anna: Рита, ты снова унесла мой зонт ☂️
rita: Это был мой зонт
anna: Синий? С моим именем на ручке?
`,
  },
  {
    people: ["boris", "mina"],
    minutesAgo: 75,
    unread: { mina: 1 },
    lines: `
mina: Борис, здравствуйте! Анна сказала, вы чините велосипеды
boris: Здравствуйте! Чиню, разговариваю с ними, иногда пою
mina: Мой скрипит 🚲
boris: Привозите завтра, послушаем, на что жалуется
`,
  },
  {
    people: ["timur", "boris"],
    minutesAgo: 400,
    lines: `
timur: Берёшь гитару в субботу?
boris: Куда ж я денусь
`,
  },
  {
    people: ["sonya", "anna", "boris", "mina", "lena", "timur"],
    name: "Созвон по четвергам",
    minutesAgo: 5 * 24 * 60,
    lines: `
sonya: Собираемся здесь: кто где, а поговорить хочется
timur: Вшестером нас ещё никто не слышал
lena: В четверг в восемь, я с чаем
boris: Буду, если велосипед доедет
mina: 저도 갈게요!
anna: Позвоню всем сама
`,
  },
];

/**
 * Plain texts, not the script of a talk: no login stands in front and no marks at the end. Put
 * through readLines, they would yield neither author nor words.
 */
export const NOTES = [
  "Список на субботу: решётка, плед, лимонад, гитара для Бориса",
  "Пароль от домофона у Лены — спросить, а не записывать",
  "«Чтение — вот лучшее учение». Найти, кто сказал на самом деле",
];

/** What people write when they drop by. */
export const SMALL_TALK = [
  "Привет! Как день?",
  "Над трамваем сейчас радуга, честное слово",
  "Чай готов, мысли нет",
  "Как называлось то кафе у моста?",
  "Скоро буду на связи",
  "Нашлись старые фотографии, вечером пришлю",
  "В субботу обещают солнце ☀️",
  "Спасибо ещё раз!",
  "오늘 날씨 정말 좋네요",
  "Just saw this and thought of you",
];

/**
 * Chosen by chance and blind to what was said, so each has to suit a question, a joke or a picture
 * alike. Square brackets would be sent as they stand, since nobody reads marks here. Keep this
 * list and SMALL_TALK filled: from an empty one the visitor would get an empty string to say.
 */
export const REPLIES = [
  "Отличная мысль!",
  "Ха, вот это да",
  "Дай подумать до вечера",
  "Поддерживаю на все сто",
  "Расскажешь подробнее?",
  "Уже бегу 🙂",
  "Точно. Так и сделаем",
  "Звучит как план",
];
