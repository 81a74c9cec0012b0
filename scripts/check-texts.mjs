/**
 * Every Russian text that a user can see needs its English and Korean entry. Prints what is missing as
 * "file:line text" and fails; entries that nothing uses any more are listed without failing.
 *
 * Not for the dictionaries: a comment that begins "not shown" (search words, data) or "not translated" (the code
 * holds the text in all languages itself). Behind code it covers its line, on a line of its own the statement,
 * property or element that follows.
 */
import { pathToFileURL } from "node:url";
import { listSources, parse, quote, readTexts, textOf } from "./source-texts.mjs";

const LANGUAGES = { en: "English", ko: "Korean" };
const DICTIONARIES = "src/platform/i18n";
/** Entries for texts that only the server spells out; our own sources needn't hold them. */
const SERVER_TEXTS = "server.ts";
/** Each document carries its own three languages. */
const LEGAL_TEXTS = "src/components/shell/legal/texts";

const contextOf = (/** @type {string} */ key) => /^[a-z]+:(?=\S)/.exec(key)?.[0] ?? "";
const slotsOf = (/** @type {string} */ text) => (text.match(/\{\w+\}/g) ?? []).sort().join(" ");

/** @typedef {import("./source-texts.mjs").Node} Node */
/** @typedef {{ key: string, value: string, at: string, file: string }} Entry */

/** @param {string} root @param {keyof typeof LANGUAGES} language @param {string[]} faults */
function readDictionary(root, language, faults) {
  /** @type {Map<string, Entry>} */
  const entries = new Map();
  for (const file of listSources(root, `${DICTIONARIES}/${language}`)) {
    if (file.endsWith("/index.ts")) continue;
    const { program, place } = parse(root, file);
    const table = program.body.find((/** @type {Node} */ node) => node.type === "ExportDefaultDeclaration");
    if (table?.declaration.type !== "ObjectExpression") {
      faults.push(`${file}:1 must export its table as the default`);
      continue;
    }
    for (const property of table.declaration.properties) {
      const at = place(property.start);
      const key = property.key?.name ?? property.key?.value;
      const value = property.value && textOf(property.value);
      if (typeof key !== "string" || property.computed || typeof value !== "string") {
        faults.push(`${at} is no plain entry "text": "translation"`);
        continue;
      }
      const earlier = entries.get(key);
      if (earlier) faults.push(`${at} ${quote(key)} stands in ${earlier.at} already`);
      else entries.set(key, { key, value, at, file });
    }
  }
  return entries;
}

/** A button that the text names, but not as it reads. @param {Entry} entry @param {Map<string, Entry>} entries */
function misnamedIn({ key, value }, entries) {
  const labels = Array.from(key.matchAll(/«([^»]+)»/g), ([, name]) => entries.get(name ?? "")?.value ?? "");
  return labels.find((label) => !value.toLowerCase().includes(label.toLowerCase()));
}

/** What is wrong with a translation itself. @param {Entry} entry @param {string} language */
function faultOf({ key, value }, language) {
  const source = key.slice(contextOf(key).length);
  const sources = source.split("|");
  const forms = value.split("|");
  const isPlural = sources.length > 1;
  if (!value || /[\r\n]/.test(key + value)) return "is empty or has a line break";
  if (isPlural && sources.length !== 3)
    return 'has "|", which only joins the three forms of a counted phrase';
  if (forms.length > (isPlural && language === "en" ? 2 : 1)) return "has too many forms";
  if (forms.some((form) => !form || slotsOf(form) !== slotsOf(sources[0] ?? ""))) {
    return `needs the same placeholders: ${slotsOf(sources[0] ?? "") || "none"}`;
  }
  const ends = (/** @type {string} */ text) => `${/^\s*/.exec(text)}|${/\s*$/.exec(text)}`;
  if (ends(source) !== ends(value)) return "needs the same blanks at its ends";
  if (source.includes("OVK") !== value.includes("OVK")) return 'keeps the name "OVK"';
  return null;
}

/** @param {string} root the project's folder */
export function checkTexts(root) {
  /** @type {string[]} */
  const faults = [];
  const tables = Object.entries(LANGUAGES).map(([code, name]) => ({
    code,
    name,
    entries: readDictionary(root, /** @type {keyof typeof LANGUAGES} */ (code), faults),
  }));

  const files = ["src", "themes", "service"]
    .flatMap((folder) => listSources(root, folder))
    .filter((file) => !file.startsWith(`${DICTIONARIES}/`) && !file.startsWith(`${LEGAL_TEXTS}/`));
  const isEntry = (/** @type {string} */ key) => tables.some(({ entries }) => entries.has(key));
  const used = new Set();
  for (const { text, at, pattern } of files.flatMap((file) => readTexts(root, file, isEntry, faults))) {
    const missing = tables.filter(({ entries }) => {
      const keys = pattern ? [...entries.keys()].filter((key) => pattern.test(key)) : [text];
      for (const key of keys) used.add(key);
      return !keys.some((key) => entries.has(key));
    });
    if (missing.length > 0)
      faults.push(`${at} ${quote(text)} has no ${missing.map(({ name }) => name).join(" and no ")} entry`);
  }

  /** @type {Map<string, string>} */
  const unused = new Map();
  for (const { code, entries } of tables) {
    for (const entry of entries.values()) {
      const fault = faultOf(entry, code);
      if (fault) faults.push(`${entry.at} ${quote(entry.key)} ${fault}`);
      const label = misnamedIn(entry, entries);
      if (label) faults.push(`${entry.at} ${quote(entry.key)} names what reads ${quote(label)}`);
      const context = contextOf(entry.key);
      // a context entry may be needed in one language only
      const lacking = context ? undefined : tables.find((table) => !table.entries.has(entry.key));
      if (lacking && !used.has(entry.key))
        faults.push(`${entry.at} ${quote(entry.key)} has no ${lacking.name} entry`);
      if (!used.has(entry.key.slice(context.length)) && !entry.file.endsWith(`/${SERVER_TEXTS}`)) {
        if (!unused.has(entry.key)) unused.set(entry.key, `${entry.at} ${quote(entry.key)}`);
      }
    }
  }
  return { faults, unused: [...unused.values()] };
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const { faults, unused } = checkTexts(process.cwd());
  if (unused.length > 0) console.log(`Nothing uses these entries any more:\n${unused.join("\n")}\n`);
  for (const fault of faults) console.error(fault);
  if (faults.length > 0) console.error(`\n${faults.length} to mend`);
  process.exit(faults.length > 0 ? 1 : 0);
}
