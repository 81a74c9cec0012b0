/**
 * Writes the list of emoji that the service holds pictures and animations of, and the words they are searched by.
 * The choice below is the service's: names, order and words come from Unicode's own data.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";

const FOLDER = "src/components/content/emoji/data";
/** Without skin tones, in any order: the list is written in Unicode's order. */
const CHOSEN = {
  "smileys-emotion": `
    😀😃😄😁😆😅🤣😂🙂🙃🫠😉😊😇🥰😍🤩😘😗☺️😚😙🥲😋😛😜🤪😝🤑🤗🤭🫢🫣🤫🤔🫡🤐🤨😐😑😶😶‍🌫️😏😒🙄😬😮‍💨🤥
    😌😔😪🤤😴😷🤒🤕🤢🤮🤧🥵🥶🥴😵😵‍💫🤯🤠🥳🥸😎🤓🧐😕🫤😟🙁☹️😮😯😲😳🥺🥹😦😧😨😰😥😢😭😱😖😣😞😓😩😫🥱
    😤😡😠🤬😈👿💀☠️💩🤡👹👺👻👽👾🤖😺😸😹😻😼😽🙀😿😾🙈🙉🙊
    💌💘💝💖💗💓💞💕💟❣️💔❤️‍🔥❤️‍🩹❤️🩷🧡💛💚💙🩵💜🤎🖤🤍💋💯💢💥💫💦💨💬🗯️🕳️💭💤`,
  "people-body": `
    👋🤚🖐️✋🖖👌🤌🤏✌️🤞🤟🤘🤙👈👉👆🖕👇☝️👍👎✊👊🤛🤜👏🙌🫶👐🤲🤝🙏✍️💅🤳💪👂👃
    🙅🙆💁🙋🤦🤷💃🕺🙇🦵🦶🏃 🦾🧠🫀🦷👀👁️👅👄🫂👣🧞‍♂️🧟‍♂️👩‍👧`,
  "animals-nature": `
    🐵🐒🦍🐶🐕🐕‍🦺🐺🦊🦝🐱🐈🐈‍⬛🦁🐯🐴🐎🦄🦓🦌🐮🐄🐷🐖🐑🐫🦙🦒🐘🐭🐹🐰🐇🦔🦇🐻🐻‍❄️🐨🐼🦥🦦🦘🐾
    🐔🐣🐤🐦🐧🕊️🦅🦆🦢🦉🦩🦚🦜🦃🐸🐊🐢🦎🐍🐉🦕🦖🐳🐬🦭🐟🐠🐡🦈🐙🐚🦀🐌🦋🐛🐜🐝🐞🕷️
    💐🌸🌹🥀🌻🌷🌿🌲🌴🌵🍀🍁🍂🍄`,
  "food-drink": `
    🍇🍉🍊🍋🍌🍍🥭🍎🍐🍑🍒🍓🫐🥝🍅🥥🥑🍆🥕🌽🌶️🥒🥦🧄🥜🍞🥐🥨🥞🧀🍖🍗🍔🍟🍕🌭🥪🌮🥚🍳🍲🥗🍿
    🍙🍜🍝🍣🥠🍦🍩🍪🎂🍰🧁🍫🍬🍭🍯🍼☕🍵🍾🍷🍸🍺🥂🥤🧋`,
  "travel-places": `
    🌍🌎🌏🗺️🧭🏔️🌋🏕️🏖️🏝️🏞️🌃🏠🏡🏰🗼🗽⛺🌅🌆🌇🎠🎡🎢🎪🚂🚆🚌🚑🚒🚓🚕🚗🚜🏎️🏍️🛵🚲🛴🚨🚦⚓⛵🚤🚢✈️🚁🛰️🚀🛸
    🧳⏳⌚⏰⏱️🌙🌚🪐☀️🌞⭐🌟☁️🌛🌧️🌪️🌈☂️⚡❄️⛄☄️🔥🌊`,
  activities: `
    🎃🎄🎆🎇✨🎈🎉🎊🎁🎀🎫🏅🏆🥇🥈🥉⚽🏀🏐🏈🎾🎳🏓🥊⛳🏸🎣🎿🎯🪁🔮🪄🎮🕹️🎰🎲🧩🧸🥋🃏♟️🎭🎨`,
  objects: `
    👓🕶️👕👗🛍️🎒👟👠👑🎩🎓💄💍💎🔊📢🔔🎵🎶🎙️🎤🎧🎷🎺🎸🎹🎻🥁📱🔋💻🖥️🎬📺📷🕯️💡📚📰💰💸✉️📦✏️🖌️📝📈📌📎✂️🗑️
    🔒🔑🔨⚔️🛡️⚙️🧲🧪🔭💉💊🚪🛒🗿`,
  symbols: `
    ⚠️⛔🚫☢️➡️🔄🔝☮️☯️♾️✖️➕➖➗‼️⁉️❓❗♻️⭕✅🆙✔️❌🔞🆒🆓🆕🆗🆘🔴🟢🔵🔁🎦💲`,
  flags: "🏁🚩🏴🏳️",
};

/** How many emoji each group must hold: a change of the choice that breaks this is a mistake. */
const TOTALS = {
  "smileys-emotion": 161,
  "people-body": 333,
  "animals-nature": 95,
  "food-drink": 68,
  "travel-places": 74,
  activities: 43,
  objects: 65,
  symbols: 36,
  flags: 4,
};

/**
 * @typedef {{ emoji: string, label: string, tags?: string[], order?: number, skins?: Emoji[] }} Emoji
 */
const require = createRequire(import.meta.url);
const load = (/** @type {string} */ language) => require(`emojibase-data/${language}/data.json`);
/** @type {Emoji[]} */
const all = load("en");

/** The data also writes U+FE0F after characters that are emoji by themselves. @param {string} emoji */
const codeOf = (emoji) =>
  [...emoji.replace(/(\p{Emoji_Presentation})\uFE0F/gu, "$1")]
    .map((character) => character.codePointAt(0)?.toString(16))
    .join("_");

const known = new Map(all.map((entry) => [codeOf(entry.emoji), entry]));
const segments = new Intl.Segmenter("en", { granularity: "grapheme" });

/** One emoji with its variants in all skin tones. @param {Emoji} emoji */
const withTones = (emoji) => [emoji, ...(emoji.skins ?? [])];

const groups = Object.entries(CHOSEN).map(([group, text]) => {
  const emoji = Array.from(segments.segment(text.replace(/\s/g, "")), ({ segment }) => {
    const entry = known.get(codeOf(segment));
    if (!entry) throw new Error(`${segment} is no emoji`);
    return entry;
  });
  const sorted = [...new Set(emoji)].sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  const codes = sorted.flatMap(withTones).map((entry) => codeOf(entry.emoji));
  const wanted = TOTALS[/** @type {keyof typeof TOTALS} */ (group)];
  if (codes.length !== wanted) throw new Error(`${group}: ${codes.length} emoji instead of ${wanted}`);
  return { group, sorted, codes };
});

const languages = ["ru", "en", "ko"].map(
  (language) => new Map(load(language).map((/** @type {Emoji} */ entry) => [entry.emoji, entry])),
);
/** "name;words" in each language. @param {Emoji} emoji */
const lineOf = ({ emoji }) =>
  languages
    .map((words) => {
      const { label, tags = [] } = words.get(emoji);
      return `${label};${tags.join(" ")}`.toLowerCase();
    })
    .join("|");

const note = "// written by scripts/assets/emoji.mjs\n";
mkdirSync(FOLDER, { recursive: true });
writeFileSync(
  `${FOLDER}/codes.ts`,
  `${note}/** The codes of all emoji that have pictures, by group and in Unicode's order. */
export const EMOJI_CODES = [
${groups.map(({ group, codes }) => `  ["${group}", "${codes.join(" ")}"],`).join("\n")}
] as const;
`,
);
writeFileSync(
  `${FOLDER}/words.ts`,
  `${note}/**
 * Name and search words in Russian, English and Korean, a line for each emoji of the list that is no variant in
 * another skin tone.
 */
// not shown: search words
export const EMOJI_WORDS = \`
${groups.flatMap(({ sorted }) => sorted.map(lineOf)).join("\n")}
\`;
`,
);
