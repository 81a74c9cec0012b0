/** Finds the Russian texts in source files, and those that no dictionary could help. */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { parseSync } from "vite";

/**
 * @typedef {{ type: string, start: number, end: number, [field: string]: any }} Node
 * @typedef {{ text: string, at: string, pattern?: RegExp }} Use
 * @typedef {{ isShown: boolean, isLate: boolean }} Where whether people see what stands there, and whether it runs
 *   later than its module loads
 */

export const isRussian = (/** @type {string} */ text) => /\p{Script=Cyrillic}/u.test(text);
export const quote = (/** @type {string} */ text) => JSON.stringify(text);

/** @param {string} root @param {string} folder @returns {string[]} */
export function listSources(root, folder) {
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
export function parse(root, file) {
  const code = readFileSync(join(root, file), "utf8");
  const { program, comments, errors } = parseSync(file, code);
  if (errors[0]) throw new Error(`${file}: ${errors[0].message}`);
  const place = (/** @type {number} */ offset) => `${file}:${code.slice(0, offset).split("\n").length}`;
  return { code, program: /** @type {Node} */ (program), comments, place };
}

/** The text that an expression spells out as a whole, also in joined pieces. @param {Node} node @returns {string | null} */
export function textOf(node) {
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

/**
 * What comments excuse: lines, and what starts at certain places.
 * @param {ReturnType<typeof parse>} source
 */
function readExcuses({ code, comments, place }) {
  /** Where code goes on behind a comment. @param {number} offset @returns {number} */
  const nextCode = (offset) => {
    const start = offset + (/^\s*\}?\s*/.exec(code.slice(offset))?.[0].length ?? 0);
    const comment = comments.find((other) => other.start === start);
    return comment ? nextCode(comment.end) : start;
  };
  const lines = new Set();
  const starts = new Set();
  for (const comment of comments) {
    if (!/^[\s*]*not (shown|translated)\b/.test(comment.value)) continue;
    const line = code.slice(code.lastIndexOf("\n", comment.start) + 1, comment.start);
    if (/[^\s{]/.test(line)) lines.add(place(comment.start));
    else starts.add(nextCode(comment.end));
  }
  return { lines, starts };
}

/** What arrives with values in place of the gaps. @param {string[]} chunks */
const patternOf = (chunks) =>
  new RegExp(`^${chunks.map((chunk) => chunk.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&")).join(".+")}$`, "u");

/**
 * Collects the texts of one file that need entries; what can't have one is a fault.
 * @param {string} root @param {string} file @param {(key: string) => boolean} isEntry @param {string[]} faults
 */
export function readTexts(root, file, isEntry, faults) {
  const source = parse(root, file);
  const { program, place } = source;
  const excused = readExcuses(source);
  const isService = file.startsWith("service/");
  /** @type {Use[]} */
  const uses = [];

  /** @param {Node} node @param {string} text @param {RegExp} [pattern] */
  const use = (node, text, pattern) => {
    const at = place(node.start);
    if (isRussian(text) && !excused.lines.has(at)) uses.push({ text, at, pattern });
  };
  /** @param {Node} node @param {string} what */
  const blame = (node, what) => {
    const at = place(node.start);
    if (!excused.lines.has(at)) faults.push(`${at} ${what}`);
  };

  /** Gives where the call's arguments stand; null when there is nothing left to read. @param {Node} node @param {Where} where */
  const readCall = (node, where) => {
    const { callee } = node;
    if (["console", "appLog"].includes(callee.object?.name)) return null;
    const isPlural = callee.name === "plural";
    if (!isService && !where.isLate && (isPlural || /^translate(InContext)?$/.test(callee.name))) {
      blame(node, `${callee.name}() runs once, when the module loads: call it when the text is shown`);
    }
    const forms = isPlural ? node.arguments.slice(1).map(textOf) : [];
    if (forms.length === 3 && forms.every((/** @type {string | null} */ form) => form !== null)) {
      use(node, forms.join("|"));
      walk(node.arguments[0], where);
      return null;
    }
    return /^(refuse|Refusal)$/.test(callee.name) ? { ...where, isShown: true } : where;
  };

  /** @param {Node} node */
  const checkMarkup = (node) => {
    if (node.type === "JSXText" && isRussian(node.value)) {
      // the text itself begins behind the line break and the indent
      const start = node.start + node.value.search(/\S/);
      if (!excused.starts.has(start))
        blame({ ...node, start }, `${quote(node.value.trim())} isn't translated`);
    }
    if (node.type === "JSXOpeningElement" && /^[a-z]/.test(node.name.name ?? "")) {
      for (const { value } of node.attributes) {
        if (value?.type === "Literal" && isRussian(value.value))
          blame(value, `${quote(value.value)} isn't translated`);
      }
    }
  };

  /** A text with values in it. @param {Node} node */
  const readTemplate = (node) => {
    /** @type {string[]} */
    const chunks = node.quasis.map((/** @type {Node} */ chunk) => chunk.value.cooked);
    // the client looks up what the service sends, with the values in it
    if (isService) use(node, chunks.join("…"), patternOf(chunks));
    else if (isRussian(chunks.join(""))) {
      blame(node, `${quote(chunks.join("{…}"))} has values built in: translate it with {placeholders}`);
    }
  };

  /** @param {Node} node @param {Where} outside */
  const walk = (node, outside) => {
    if (excused.starts.has(node.start)) return;
    /** @type {Where | null} */
    let where = /Function|PropertyDefinition/.test(node.type) ? { ...outside, isLate: true } : outside;
    if (node.type === "CallExpression" || node.type === "NewExpression") where = readCall(node, where);
    if (!where) return;
    if (node.type === "Property") {
      const isRefusal = isService && /^(error|detail)$/.test(node.key.name ?? node.key.value);
      walk(node.value, isRefusal ? { ...where, isShown: true } : where);
      return;
    }
    checkMarkup(node);

    const text = pluralKeyOf(node, isEntry) ?? textOf(node);
    if (text !== null) {
      if (where.isShown) use(node, text);
      return;
    }
    if (node.type === "TemplateLiteral" && where.isShown) readTemplate(node);
    for (const child of childrenOf(node)) walk(child, where);
  };
  walk(program, { isShown: !isService, isLate: false });
  return uses;
}
