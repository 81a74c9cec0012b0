/**
 * Browsers keep the text of each script in memory: one byte a letter, but two as soon as a single letter needs them.
 * Russian texts written as escapes keep the scripts at one byte, and compressed they are no larger than before.
 */

/** Includes a backslash before the letter: left in place, it would escape the backslash of the new escape. */
const WIDE_LETTER = /\\?[\u0100-\uffff]|\\[\s\S]/g;
const ALL_WIDE = 2;
const DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

const escapeLetter = (/** @type {string} */ found) => {
  const code = found.charCodeAt(found.length - 1);
  return code < 256 ? found : `\\u${code.toString(16).padStart(4, "0")}`;
};

/** @param {string} code */
export const narrowLetters = (code) => code.replace(WIDE_LETTER, escapeLetter);

/** @param {number} value */
function writeNumber(value) {
  let rest = value < 0 ? -value * 2 + 1 : value * 2;
  let text = "";
  do {
    text += DIGITS[(rest % 32) + (rest >= 32 ? 32 : 0)];
    rest = Math.floor(rest / 32);
  } while (rest > 0);
  return text;
}

/** The number at the start of a segment, and how many signs it takes. */
function readNumber(/** @type {string} */ segment) {
  let value = 0;
  let length = 0;
  let digit = 32;
  for (; digit >= 32; length++) {
    digit = DIGITS.indexOf(segment[length] ?? "A");
    value += (digit % 32) * 32 ** length;
  }
  return { value: value % 2 ? -(value - 1) / 2 : value / 2, length };
}

/**
 * The source map's mappings for the code with its escapes: each column moves by what was put in before it.
 * @param {string} mappings
 * @param {string} code as it was
 */
export function moveColumns(mappings, code) {
  const lines = code.split("\n");
  const moved = mappings.split(";").map((segments, at) => {
    if (!segments) return segments;
    const line = lines[at] ?? "";
    const escapes = line.matchAll(WIDE_LETTER);
    let next = escapes.next();
    let [column, added, last] = [0, 0, 0];
    return segments
      .split(",")
      .map((segment) => {
        const { value, length } = readNumber(segment);
        column += value;
        for (; !next.done && next.value.index < column; next = escapes.next()) {
          added += escapeLetter(next.value[0]).length - next.value[0].length;
        }
        const step = column + added - last;
        last = column + added;
        return writeNumber(step) + segment.slice(length);
      })
      .join(",");
  });
  return moved.join(";");
}

/** @returns {import("vite").Plugin} */
export const narrowScripts = () => ({
  name: "narrow-scripts",
  generateBundle(_options, bundle) {
    for (const chunk of Object.values(bundle)) {
      if (chunk.type !== "chunk") continue;
      const code = narrowLetters(chunk.code);
      // a dictionary, of little else than such letters: its escapes would take more memory than two bytes a letter
      if (code.length >= ALL_WIDE * chunk.code.length) continue;
      if (chunk.map) chunk.map.mappings = moveColumns(chunk.map.mappings, chunk.code);
      chunk.code = code;
    }
  },
});
