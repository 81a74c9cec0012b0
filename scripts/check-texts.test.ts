/*
 * Runs the dictionary check against small projects written to disk and compares its complaints
 * word for word. A test hands its sources and translations to `check`, which lays them out in a
 * new temporary folder and returns what `checkTexts` found there. The folders gather in one shared
 * list, which is emptied after each test. Expected faults stand in the order in which they are
 * found: reading the dictionaries, then the sources, then judging the entries, English before
 * Korean.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, expect, it } from "vitest";
import { checkTexts } from "./check-texts.mjs";

const folders: string[] = [];
afterEach(() => {
  // `splice(0)` empties the list as it hands the folders over. Were they left in it, the next
  // round would remove them again, and `rmSync` throws on a missing path without `force`.
  for (const folder of folders.splice(0)) rmSync(folder, { recursive: true });
});

type Table = Record<string, string>;

/** Checks a small project: its files, and one dictionary file a language. */
function check(files: Record<string, string>, en: Table = {}, ko: Table = {}) {
  const root = mkdtempSync(join(tmpdir(), "texts-"));
  // Noted before anything is written, so that a failed write still leaves a folder that gets
  // removed.
  folders.push(root);
  const all = {
    "src/platform/i18n/en/main.ts": `export default ${JSON.stringify(en, null, 2)};`,
    "src/platform/i18n/ko/main.ts": `export default ${JSON.stringify(ko, null, 2)};`,
    ...files,
  };
  for (const [path, text] of Object.entries(all)) {
    mkdirSync(dirname(join(root, path)), { recursive: true });
    writeFileSync(join(root, path), text);
  }
  return checkTexts(root);
}

it("finds every text that lacks an entry, with its line", () => {
  const { faults } = check(
    {
      "src/Row.tsx": `
        // Комментарий
        const LABELS = ["Чат", "Группа", "Канал"];
        type Kind = "Вид";
        export function Row({ t }) {
          appLog.info("Ушло в журнал " + t);
          console.warn(\`Тоже \${t}\`);
          return <p title={t("Есть")}>{t("Нет " + "перевода")}{t(\`Только английский\`)}</p>;
        }`,
      "src/Row.test.tsx": 'it("Проверка", () => {});',
      "src/components/shell/legal/texts/ru.ts": 'export default "Условия";',
    },
    { Есть: "Here", "Только английский": "English only", Чат: "Chat", Группа: "Group", Канал: "Channel" },
    { Есть: "있음", Чат: "채팅", Группа: "그룹" },
  );
  expect(faults).toEqual([
    'src/Row.tsx:3 "Канал" has no Korean entry',
    'src/Row.tsx:8 "Нет перевода" has no English and no Korean entry',
    'src/Row.tsx:8 "Только английский" has no Korean entry',
  ]);
});

// "Рано" has both entries, so these faults come from how a text is used, not from a gap in the
// tables.
it("finds texts that no dictionary can help", () => {
  const { faults } = check(
    {
      "src/a.tsx": `export const early = translate("Рано");
        export const A = ({ name }) => <p title="Рано">
          Сразу на экран {translate(\`Привет, \${name}\`)}
        </p>;`,
    },
    { Рано: "Early" },
    { Рано: "일찍" },
  );
  expect(faults).toEqual([
    "src/a.tsx:1 translate() runs once, when the module loads: call it when the text is shown",
    'src/a.tsx:2 "Рано" isn\'t translated',
    'src/a.tsx:3 "Сразу на экран" isn\'t translated',
    'src/a.tsx:3 "Привет, {…}" has values built in: translate it with {placeholders}',
  ]);
});

// A comment inside a list covers just the next element: "Один" passes, "Два" doesn't. The last
// comment excuses nothing, since the words "not shown" don't begin it.
it("leaves out what a comment excuses, and nothing beside it", () => {
  const { faults } = check({
    "src/a.tsx": `
      const a = ["Слово"]; // not shown
      // not translated: all three languages stand here
      /** Words to search by. */
      export const WORDS = {
        ru: ["Собака", "Кошка"],
      };
      const b = [
        // not shown
        "Один",
        "Два",
      ];
      // it is not shown at once
      const c = "Три";`,
  });
  expect(faults.map((fault) => fault.split(" has")[0])).toEqual(['src/a.tsx:11 "Два"', 'src/a.tsx:14 "Три"']);
});

// Three forms become one key, joined with "|". English may have two forms and Korean one, and each
// form needs the placeholders: "days" lacks {n}.
it("joins the forms of counted phrases, wherever they are kept", () => {
  const { faults } = check(
    {
      "src/a.ts": `
        export const count = (n) => plural(n, "{n} звук", "{n} звука", "{n} звуков");
        const DAYS = ["{n} день", "{n} дня", "{n} дней"];
        const VOTES = { one: "голос", few: "голоса", many: "голосов" };
        const PETS = ["питомец", "питомца", "питомцев"];`,
    },
    {
      "{n} звук|{n} звука|{n} звуков": "{n} sound|{n} sounds",
      "{n} день|{n} дня|{n} дней": "{n} day|days",
      "питомец|питомца|питомцев": "pet|pets",
    },
    {
      "{n} звук|{n} звука|{n} звуков": "소리 {n}개|소리들 {n}개",
      "{n} день|{n} дня|{n} дней": "{n}일",
      "питомец|питомца|питомцев": "펫",
    },
  );
  expect(faults).toEqual([
    'src/a.ts:4 "голос|голоса|голосов" has no English and no Korean entry',
    'src/platform/i18n/en/main.ts:3 "{n} день|{n} дня|{n} дней" needs the same placeholders: {n}',
    'src/platform/i18n/ko/main.ts:2 "{n} звук|{n} звука|{n} звуков" has too many forms',
  ]);
});

// The spread has no key, so it is no plain entry. Of a repeated key the first entry is kept and
// judged.
it("finds damaged entries and those that stand twice", () => {
  const keys = ["Привет, {name}", "и ещё ", "Всё", "О программе OVK"];
  const { faults } = check(
    {
      "src/a.ts": `export const TEXTS = ${JSON.stringify(keys)};`,
      "src/platform/i18n/en/other.ts": 'export default { Всё: "All", ...more };',
    },
    { "Привет, {name}": "Hello, {nick}", "и ещё ": "and", Всё: "All", "О программе OVK": "About Ovk" },
    { "Привет, {name}": "{name}님, 안녕하세요", "и ещё ": "그리고 ", Всё: "", "О программе OVK": "OVK 정보" },
  );
  expect(faults).toEqual([
    'src/platform/i18n/en/other.ts:1 "Всё" stands in src/platform/i18n/en/main.ts:4 already',
    'src/platform/i18n/en/other.ts:1 is no plain entry "text": "translation"',
    'src/platform/i18n/en/main.ts:2 "Привет, {name}" needs the same placeholders: {name}',
    'src/platform/i18n/en/main.ts:3 "и ещё " needs the same blanks at its ends',
    'src/platform/i18n/en/main.ts:5 "О программе OVK" keeps the name "OVK"',
    'src/platform/i18n/ko/main.ts:4 "Всё" is empty or has a line break',
  ]);
});

// Case doesn't count, so "Choose the look" fits "Look". «Ещё» and «{name}» have no entries of
// their own and therefore raise nothing.
it("finds names of buttons that don't read so", () => {
  const keys = ["Вид", "Выберите «Вид»", "Вернуть: «Вид» → «Ещё»", "«{name}» убран"];
  const { faults } = check(
    { "src/a.ts": `export const TEXTS = ${JSON.stringify(keys)};` },
    {
      Вид: "Look",
      "Выберите «Вид»": "Choose the look",
      "Вернуть: «Вид» → «Ещё»": "Bring it back: “View” → “More”",
      "«{name}» убран": "“{name}” removed",
    },
    {
      Вид: "화면",
      "Выберите «Вид»": "‘화면’을 고르세요",
      "Вернуть: «Вид» → «Ещё»": "다시 표시: ‘화면’ → ‘더보기’",
      "«{name}» убран": "‘{name}’ 뺌",
    },
  );
  expect(faults).toEqual(['src/platform/i18n/en/main.ts:4 "Вернуть: «Вид» → «Ещё»" names what reads "Look"']);
});

// The text with `n` built in works as a pattern here, which "Не больше 5 чатов" satisfies.
it("asks for the service's refusals, not for its sample data", () => {
  const { faults } = check(
    {
      "service/chats.ts": `
        const sample = { name: "Алиса", content: "Привет" };
        export const find = (c) => (sample ? refuse(404, "Чат не найден") : c.json({ error: "Нельзя" }, 403));
        export const limit = (n) => refuse(400, \`Не больше \${n} чатов\`);`,
    },
    { Нельзя: "Not allowed", "Не больше 5 чатов": "At most 5 chats" },
    { Нельзя: "할 수 없습니다", "Не больше 5 чатов": "채팅은 5개까지" },
  );
  expect(faults).toEqual(['service/chats.ts:3 "Чат не найден" has no English and no Korean entry']);
});

// "Старое" is unused in both languages but listed once, at its English place. "saved:Все" may
// stand in Korean alone, and counts as used because "Все" is.
it("lists what nothing uses, without failing; texts of the server and contexts may stay", () => {
  const { faults, unused } = check(
    {
      "src/a.ts": 'export const show = () => translateInContext("saved", "Все");',
      "src/platform/i18n/en/server.ts": 'export default { "Слишком часто": "Too often" };',
      "src/platform/i18n/ko/server.ts": 'export default { "Слишком часто": "너무 잦습니다" };',
    },
    { Все: "All", Старое: "Old" },
    { Все: "전체", "saved:Все": "모두", Старое: "옛것" },
  );
  expect(faults).toEqual([]);
  expect(unused).toEqual(['src/platform/i18n/en/main.ts:3 "Старое"']);
});
