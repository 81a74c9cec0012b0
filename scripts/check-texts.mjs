/**
 * Every Russian text that a user can see needs its English and Korean entry. Prints what is missing as
 * "file:line text" and fails; entries that nothing uses any more are listed without failing.
 *
 * Not for the dictionaries: a comment that begins "not shown" (search words, data) or "not translated" (the code
 * holds the text in all languages itself). Behind code it covers its line, on a line of its own the statement,
 * property or element that follows.
 */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { parseSync } from "vite";

const LANGUAGES = { en: "English", ko: "Korean" };
const DICTIONARIES = "src/platform/i18n";
/** Entries for texts that only the server spells out; our own sources needn't hold them. */
const SERVER_TEXTS = "server.ts";
/** Each document carries its own three languages. */
const LEGAL_TEXTS = "src/components/shell/legal/texts";

const isRussian = (/** @type {string} */ text) => /\p{Script=Cyrillic}/u.test(text);
const contextOf = (/** @type {string} */ key) => /^[a-z]+:(?=\S)/.exec(key)?.[0] ?? "";
const slotsOf = (/** @type {string} */ text) => (text.match(/\{\w+\}/g) ?? []).sort().join(" ");
const quote = (/** @type {string} */ text) => JSON.stringify(text);

/**
 * @typedef {{ type: string, start: number, end: number, [field: string]: any }} Node
 * @typedef {{ key: string, value: string, at: string, file: string }} Entry
 * @typedef {{ text: string, at: string, pattern?: RegExp }} Use
 */

/** @param {string} root @param {string} folder @returns {string[]} */
function listSources(root, folder) {
  if (!existsSync(join(root, folder))) return [];
  const entries = readdirSync(join(root, folder), { withFileTypes: true });
  entries.sort((a, b) => (a.name < b.name ? -1 : 1));
  return entries.flatMap((entry) => {
    const path = `${folder}/${entry.name}`;
    if (entry.isDirectory()) return listSources(root, path);
    return /\.tsx?$/.test(entry.name) && !/\.test\.|\.d\.ts$/.test(entry.name) ? [path] : [];
  });
}

/** @param {string} root @param {string} file */
function parse(root, file) {
  const code = readFileSync(join(root, file), "utf8");
  const { program, comments, errors } = parseSync(file, code);
  if (errors[0]) throw new Error(`${file}: ${errors[0].message}`);
  const place = (/** @type {number} */ offset) => `${file}:${code.slice(0, offset).split("\n").length}`;
  return { code, program: /** @type {Node} */ (program), comments, place };
}

/** The text that an expression spells out as a whole, also in joined pieces. @param {Node} node @returns {string | null} */
function textOf(node) {
  if (node.type === "Literal") return typeof node.value === "string" ? node.value : null;
  if (node.type === "TemplateLiteral")
    return node.expressions.length === 0 ? node.quasis[0].value.cooked : null;
  if (node.type === "BinaryExpression" && node.operator === "+") {
    const left = textOf(node.left);
    const right = textOf(node.right);
    return left === null || right === null ? null : left + right;
  }
  return null;
}

/** The nodes directly below that hold code; types say nothing to users. @param {Node} node @returns {Node[]} */
function childrenOf(node) {
  return Object.entries(node)
    .filter(([field]) => field !== "typeAnnotation" && field !== "returnType")
    .flatMap(([, value]) => value)
    .filter((value) => typeof value?.type === "string" && !/^TS(Type|Interface|Literal)/.test(value.type));
}

/**
 * The plural key of a counted phrase whose forms are kept as {one, few, many} or as a list. Three labels in a list
 * are no such phrase: they count by their placeholder or by an entry that exists.
 * @param {Node} node @param {(key: string) => boolean} isEntry
 */
function pluralKeyOf(node, isEntry) {
  /** @type {Node[]} */
  let forms = [];
  if (node.type === "ArrayExpression") forms = node.elements;
  if (node.type === "ObjectExpression") {
    forms = ["one", "few", "many"].map(
      (name) => node.properties.find((/** @type {Node} */ property) => property.key?.name === name)?.value,
    );
  }
  const texts = forms.map((form) => form && textOf(form));
  if (texts.length !== 3 || !texts.every((text) => text && isRussian(text))) return null;
  const key = texts.join("|");
  const isSure = node.type === "ObjectExpression" || texts.every((text) => text?.includes("{n}"));
  return isSure || isEntry(key) ? key : null;
}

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

/**
 * Collects the texts of one file.
 * @param {string} root @param {string} file @param {(key: string) => boolean} isEntry @param {string[]} faults
 */
function readTexts(root, file, isEntry, faults) {
  const { code, program, comments, place } = parse(root, file);
  const isService = file.startsWith("service/");
  /** @type {Use[]} */
  const uses = [];

  /** Where code goes on behind a comment. @param {number} offset @returns {number} */
  const nextCode = (offset) => {
    const start = offset + (/^\s*\}?\s*/.exec(code.slice(offset))?.[0].length ?? 0);
    const comment = comments.find((other) => other.start === start);
    return comment ? nextCode(comment.end) : start;
  };
  const excusedStarts = new Set();
  const excusedLines = new Set();
  for (const comment of comments) {
    if (!/^[\s*]*not (shown|translated)\b/.test(comment.value)) continue;
    const line = code.slice(code.lastIndexOf("\n", comment.start) + 1, comment.start);
    if (/[^\s{]/.test(line)) excusedLines.add(place(comment.start));
    else excusedStarts.add(nextCode(comment.end));
  }

  /** @param {Node} node @param {string} text */
  const use = (node, text) => {
    if (isRussian(text) && !excusedLines.has(place(node.start))) uses.push({ text, at: place(node.start) });
  };

  /** @param {Node} node @param {string} what */
  const blame = (node, what) => {
    if (!excusedLines.has(place(node.start))) faults.push(`${place(node.start)} ${what}`);
  };

  /** @param {Node} node @param {{ isShown: boolean, isLate: boolean }} where */
  const walk = (node, where) => {
    if (excusedStarts.has(node.start)) return;
    if (/Function|PropertyDefinition/.test(node.type)) where = { ...where, isLate: true };

    if (node.type === "CallExpression" || node.type === "NewExpression") {
      const { callee } = node;
      if (["console", "appLog"].includes(callee.object?.name)) return;
      if (/^(refuse|Refusal)$/.test(callee.name)) where = { ...where, isShown: true };
      const isPlural = callee.name === "plural";
      if (!isService && !where.isLate && (isPlural || /^translate(InContext)?$/.test(callee.name))) {
        blame(node, `${callee.name}() runs once, when the module loads: call it when the text is shown`);
      }
      if (isPlural && node.arguments.length === 4) {
        const forms = node.arguments.slice(1).map(textOf);
        if (forms.every((/** @type {string | null} */ form) => form !== null)) {
          use(node, forms.join("|"));
          walk(node.arguments[0], where);
          return;
        }
      }
    }

    if (node.type === "Property") {
      const name = node.key.name ?? node.key.value;
      walk(node.value, isService && /^(error|detail)$/.test(name) ? { ...where, isShown: true } : where);
      return;
    }

    if (node.type === "JSXText" && isRussian(node.value)) {
      // the text itself begins behind the line break and the indent
      const start = node.start + node.value.search(/\S/);
      if (!excusedStarts.has(start))
        blame({ ...node, start }, `${quote(node.value.trim())} isn't translated`);
      return;
    }
    if (node.type === "JSXOpeningElement" && /^[a-z]/.test(node.name.name ?? "")) {
      for (const { value } of node.attributes) {
        if (value?.type === "Literal" && isRussian(value.value))
          blame(value, `${quote(value.value)} isn't translated`);
      }
    }

    const text = pluralKeyOf(node, isEntry) ?? textOf(node);
    if (text !== null) {
      if (where.isShown) use(node, text);
      return;
    }
    if (node.type === "TemplateLiteral" && where.isShown) {
      /** @type {string[]} */
      const chunks = node.quasis.map((/** @type {Node} */ chunk) => chunk.value.cooked);
      if (isRussian(chunks.join(""))) {
        if (isService) {
          // the client looks up what arrives, with the value in it
          const pattern = new RegExp(
            `^${chunks.map((chunk) => chunk.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&")).join(".+")}$`,
            "u",
          );
          uses.push({ text: chunks.join("…"), at: place(node.start), pattern });
        } else {
          blame(node, `${quote(chunks.join("{…}"))} has values built in: translate it with {placeholders}`);
        }
      }
    }
    for (const child of childrenOf(node)) walk(child, where);
  };
  walk(program, { isShown: !isService, isLate: false });
  return uses;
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
