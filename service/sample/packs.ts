/*
 * Fills a service with stickers, custom emoji, notification sounds and actions, from tables that
 * cover many combinations of format, author and visibility. Files are saved first, and the records
 * then point at their addresses. The two lookups at the sticker part search what is already
 * stored, so they find nothing until the sticker packs have been filled. Accounts must exist
 * beforehand, because the tables name people by login and the records hold their ids.
 */
import { randomUUID } from "node:crypto";
import { readFile } from "node:fs/promises";
import type { Action, Sticker, TextEntity } from "@/server/api/records";
import { actionsOf } from "../actions";
import type { Service } from "../context";
import { withTranslations } from "../resources/actions";
import { type KeptSoundPack, soundPacksOf } from "../resources/sound-packs";
import { soundsOf } from "../resources/sounds";
import { fileAddress, type KeptPack, packsOf, shelfOf, shelves, stickersOf } from "../stickers";
import { hum } from "./drawings";
import type { Login } from "./people";
import { type DrawnSticker, dots, figures, signs } from "./stickers";
import { svgOf, tgsOf } from "./stickers/lottie";

type Ids = Record<Login, string>;

interface Item extends Pick<Sticker, "emoji" | "keyword" | "repaint"> {
  /** With its extension. */
  name: string;
  /**
   * Reading or drawing may still be going on; it is awaited just before the file is saved.
   */
  content: Buffer | Promise<Buffer>;
}

interface SamplePack extends Pick<KeptPack, "name" | "kind" | "open_add" | "is_adult"> {
  /**
   * Null makes a pack without an author, though its files still need an owner.
   */
  author: Login | null;
  savedBy: readonly Login[];
  /** Drawn still, for lists. */
  cover?: Buffer;
  items: readonly Item[];
}

const fromFile = (name: string): Promise<Buffer> =>
  readFile(new URL(`./stickers/files/${name}`, import.meta.url));
/**
 * A drawing frozen at one moment as SVG bytes, for covers, which are saved as cover.svg.
 */
const still = (drawing: DrawnSticker["drawing"], at = 0): Buffer => Buffer.from(svgOf(drawing, at));
/**
 * The name with .tgs at its end is stored as the file name, and figureId searches for exactly
 * that.
 */
const animated = ({ name, drawing, emoji, keyword }: DrawnSticker): Item => ({
  name: `${name}.tgs`,
  content: tgsOf(drawing),
  emoji,
  keyword,
});
/**
 * A misspelled name gives undefined here, and the packs then fail as soon as its drawing is read.
 */
const figure = (name: string): DrawnSticker => figures.find((entry) => entry.name === name)!;

/**
 * A function and not a constant, so that files are read and figures drawn when the packs are
 * filled and not on import.
 */
const packs = (): SamplePack[] => [
  {
    name: "Фигуры",
    kind: "sticker",
    author: "boris",
    savedBy: ["anna", "mina", "lena"],
    cover: still(figure("cat-привет").drawing, 0.5),
    items: figures.map(animated),
  },
  {
    name: "Смесь",
    kind: "sticker",
    author: "anna",
    savedBy: ["boris"],
    open_add: true,
    items: [
      { name: "hello.png", content: fromFile("hello.png"), keyword: "Привет." },
      { name: "friends.png", content: fromFile("friends.png"), keyword: "друзья" },
      { name: "dance.webm", content: fromFile("dance.webm"), keyword: "танцы" },
      { name: "party.mp4", content: fromFile("party.mp4"), keyword: "праздник" },
    ],
  },
  {
    name: "Точки",
    kind: "emoji",
    author: "lena",
    savedBy: ["anna", "boris", "mina"],
    cover: still(dots[0]!.drawing),
    items: dots.map(animated),
  },
  {
    name: "Знаки",
    kind: "emoji",
    author: "anna",
    savedBy: ["boris"],
    items: [
      { name: "heart.png", content: fromFile("heart.png"), emoji: "\u2764\uFE0F" },
      { name: "flame.png", content: fromFile("flame.png"), emoji: "🔥" },
      { name: "clover.png", content: fromFile("clover.png") },
    ],
  },
  {
    name: "Штрихи",
    kind: "emoji",
    author: "boris",
    savedBy: ["anna"],
    items: [
      { name: "stroke.png", content: fromFile("stroke.png"), emoji: "⭐", repaint: true },
      { name: "wink.tgs", content: tgsOf(signs.wink), emoji: "😉", repaint: true },
      { name: "dance.webm", content: fromFile("dance.webm"), emoji: "💃" },
    ],
  },
  {
    name: "После заката",
    kind: "sticker",
    author: "artyom",
    savedBy: ["anna"],
    is_adult: true,
    items: ["bear-люблю", "frog-сплю", "axolotl-кофе"].map((name) => animated(figure(name))),
  },
  {
    name: "Первые гости",
    kind: "sticker",
    author: null,
    savedBy: ["boris"],
    cover: still(figure("bear-привет").drawing, 0.5),
    items: figures.filter(({ name }) => name.startsWith("bear")).map(animated),
  },
];

/** Stickers and custom emoji of every kind that there is. */
export async function fillStickerPacks(service: Service, ids: Ids): Promise<void> {
  // What remains in fields after these four are taken out goes into the pack record unchanged, so
  // a new key in the table needs no code here.
  for (const { items, savedBy, cover, author, ...fields } of packs()) {
    const owner = ids[author ?? "boris"];
    // The address depends on the kind of the pack. An id is passed only for a film and its poster,
    // whose ids have to match.
    const save = async (name: string, content: Buffer, id?: string) =>
      fileAddress(fields.kind, (await service.files.save({ owner, name, open: true, id }, [content])).id);
    const pack = packsOf(service).put({
      ...fields,
      id: randomUUID(),
      author: author && ids[author],
      is_public: true,
      ...(cover && { cover: await save("cover.svg", cover) }),
    });
    // Saving runs in parallel, but Promise.all returns the addresses in the order of the items,
    // which lets files[order] below belong to the right sticker.
    const files = await Promise.all(
      items.map(async ({ name, content }) => {
        if (!name.endsWith(".mp4")) return save(name, await content);
        // a video goes by the name of its poster
        const id = `${randomUUID()}.mp4`;
        await save(name, await content, id);
        // For party.mp4 the picture is read from party.jpg, and its id is that of the film with
        // .jpg added, as in X.mp4 and X.mp4.jpg. The address returned is the poster's, and the
        // film is found by taking that ending off.
        return save(name, await fromFile(name.replace(".mp4", ".jpg")), `${id}.jpg`);
      }),
    );
    // The content is dropped here, so that marks holds only emoji, keyword and repaint and no
    // bytes get into the record.
    for (const [order, { name, content: _, ...marks }] of items.entries()) {
      const sticker = { id: randomUUID(), pack: pack.id, file_url: files[order]!, file_name: name, order };
      stickersOf(service).put({ emoji: null, keyword: "", repaint: false, ...sticker, ...marks });
    }
    // The shelf is read again for each pack, since it may have grown with an earlier one: Anna
    // gains four packs this way, in the order of the table.
    for (const login of savedBy) {
      const shelf = shelfOf(service, ids[login]);
      shelves(service).put({ ...shelf, saved: [...shelf.saved, pack.id] });
    }
  }
}

/** The id of a figure, as people send it. */
export const figureId = (service: Service, name = ""): string | undefined =>
  stickersOf(service).find(({ file_name }) => file_name === `${name}.tgs`)?.id;

/** Custom emoji in the place of those in a text that they stand for. */
export function dotsIn(service: Service, text: string): TextEntity[] {
  // Other packs use some emoji too, so only drawings from the dots may stand in for them in a
  // text.
  const isDot = ({ file_name = "" }: Sticker) => file_name.startsWith("dot-");
  // Offset and length count UTF-16 units, as JavaScript strings do: in "Да 🔥" the flame has offset
  // 3 and length 2. A match is one code point, so a variation selector behind an emoji is not part
  // of it. An emoji without a dot gives an empty list and stays plain text.
  return [...text.matchAll(/\p{Extended_Pictographic}/gu)].flatMap(({ 0: emoji, index }) => {
    const dot = stickersOf(service).find((sticker) => isDot(sticker) && sticker.emoji === emoji);
    return dot ? [{ type: "custom_emoji", offset: index, length: emoji.length, emoji_id: dot.id }] : [];
  });
}

interface SampleSounds extends Pick<KeptSoundPack, "name" | "is_adult" | "is_default"> {
  author?: Login;
  addedBy?: readonly Login[];
  /** Tones, then the seconds of each. */
  sounds: Record<string, readonly [notes: readonly number[], secondsEach: number]>;
}

/**
 * Two packs share the name "Мемы" but have different authors, so a name does not identify a pack.
 */
const SOUND_PACKS: readonly SampleSounds[] = [
  {
    name: "Стекло",
    is_default: true,
    sounds: {
      Бокал: [[1568], 0.4],
      "Две капли": [[1319, 988], 0.12],
      Льдинка: [[2093, 1760, 2093], 0.07],
    },
  },
  {
    name: "Дерево",
    is_default: true,
    sounds: {
      Ксилофон: [[523, 659, 784], 0.11],
      Калитка: [[392, 330], 0.16],
      Дятел: [[440, 440, 440], 0.05],
    },
  },
  {
    name: "Мастерская",
    author: "boris",
    addedBy: ["anna"],
    sounds: { "Звонок велосипеда": [[1760, 1760, 1760, 1760], 0.06], Клаксон: [[311, 233], 0.22] },
  },
  { name: "Полночь", author: "artyom", is_adult: true, sounds: { Шёпот: [[196, 185], 0.3] } },
  {
    name: "Мемы",
    author: "gosha",
    addedBy: ["anna"],
    sounds: { "Грустный тромбон": [[294, 277, 262, 247], 0.25], Барсик: [[698, 880, 587], 0.12] },
  },
  { name: "Мемы", author: "jiho", addedBy: ["anna"], sounds: { "Та-дам": [[392, 523], 0.14] } },
];

export async function fillSoundPacks(service: Service, ids: Ids): Promise<void> {
  for (const { sounds, author, addedBy = [], ...fields } of SOUND_PACKS) {
    // A pack without an author gets null as its creator, and one that nobody added gets an empty
    // list.
    const pack = soundPacksOf(service).put({
      ...fields,
      id: randomUUID(),
      creator: author ? ids[author] : null,
      added_by: addedBy.map((login) => ids[login]),
    });
    for (const [name, [notes, secondsEach]] of Object.entries(sounds)) {
      // Sonya owns the files of packs without an author; the pack itself does not mention her.
      const owner = ids[author ?? "sonya"];
      const file = await service.files.save({ owner, name: "sound.wav", open: true }, [
        hum(notes, secondsEach),
      ]);
      // The id serves as the slug as well, which keeps slugs distinct even where names repeat.
      const [id, url, updated_at] = [randomUUID(), `/media/${file.id}`, service.now()];
      soundsOf(service).put({ id, slug: id, name, url, caf_url: null, updated_at, pack: pack.id });
    }
  }
}

/**
 * The first action spells out many phrases and later ones fewer, down to a bare name and verb, so
 * code that shows them has to manage without. In a phrase, {who} marks the one who acts and {whom}
 * the one it is done to.
 */
const ACTIONS: ReadonlyArray<Action & { order: number }> = [
  {
    order: 10,
    emoji: "😉",
    name: "Подмигнуть",
    name_en: "Wink",
    name_ko: "윙크하기",
    verb: "подмигивает",
    fx: "wink",
    phrase_ru_self: "Вы подмигиваете {whom}",
    phrase_ru_you: "Вам подмигивает {who}",
    phrase_en: "{who} winks at {whom}",
    phrase_en_self: "You wink at {whom}",
    phrase_en_you: "{who} winks at you",
    phrase_ko: "{who}님이 {whom}님에게 윙크해요",
    phrase_ko_self: "{whom}님에게 윙크했어요",
    phrase_ko_you: "{who}님이 윙크했어요",
  },
  {
    order: 20,
    emoji: "🤗",
    name: "Обнять",
    name_en: "Hug",
    name_ko: "안아 주기",
    verb: "обнимает",
    fx: "hug",
    phrase_ru_you: "Вас обнимает {who}",
    phrase_en: "{who} hugs {whom}",
    phrase_en_self: "You hug {whom}",
    phrase_en_you: "{who} hugs you",
    phrase_ko: "{who}님이 {whom}님을 안아 줘요",
  },
  {
    order: 30,
    emoji: "❄️⛄🥶",
    name: "Кинуть снежок",
    name_en: "Throw a snowball",
    name_ko: "눈덩이 던지기",
    verb: "кидает снежок в",
    fx: "throw",
    phrase_en: "{who} throws a snowball at {whom}",
    phrase_ko: "{who}님이 {whom}님에게 눈덩이를 던져요",
  },
  {
    order: 40,
    emoji: "📝",
    name: "Запомнить",
    name_en: "Remember this",
    name_ko: "기억하기",
    verb: "запомнил это",
    solo: true,
    fx: "pop",
    phrase_en: "{who} will remember that",
    phrase_ko: "{who}님이 기억했어요",
  },
  { order: 50, emoji: "💋", name: "Поцеловать", verb: "целует", fx: "pop", adult: true },
  { order: 60, emoji: "🧪", name: "Проба", verb: "пробует", is_active: false },
  { order: 100, emoji: "", name: "Помахать", verb: "машет" },
];

/**
 * The ids are new at each call, so find an action by its name or order and not by an id from an
 * earlier fill.
 */
export function fillActions(service: Service): void {
  for (const action of ACTIONS) actionsOf(service).put(withTranslations({ ...action, id: randomUUID() }));
}
