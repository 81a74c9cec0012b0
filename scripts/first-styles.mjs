/**
 * The page waits for its style sheet, and most of that are utilities of screens that nobody has opened yet. So the
 * sheet of the first download keeps only the utilities that its scripts mention. All of them follow with the first late
 * part that draws something: such a part waits for its style sheets. That second sheet repeats the first ones, since
 * their order decides which of two utilities wins.
 */

const LAYER = "@layer utilities";
const DRAWS = /\.tsx$/;

/**
 * The rules and statements of a minified sheet, or of a block in it.
 * @param {string} css
 */
function* readRules(css) {
  let start = 0;
  let open = 0;
  let depth = 0;
  for (let at = 0; at < css.length; at++) {
    const sign = css[at];
    if (sign === "\\") at += 1;
    else if (sign === '"') at = css.indexOf('"', at + 1);
    else if (sign === "{" && depth++ === 0) open = at;
    else if ((sign === "}" && --depth === 0) || (sign === ";" && depth === 0)) {
      const head = css.slice(start, sign === "}" ? open : at);
      yield { head, body: sign === "}" ? css.slice(open + 1, at) : null, text: css.slice(start, at + 1) };
      start = at + 1;
    }
  }
}

/**
 * Keeps the rules for elements that the scripts can make: those of whose classes they name each one.
 * @param {string} css @param {(name: string) => boolean} isNamed @returns {string}
 */
export function pickRules(css, isNamed) {
  let kept = "";
  for (const { head, body, text } of readRules(css)) {
    if (body !== null && head.startsWith("@")) {
      const inner = pickRules(body, isNamed);
      if (inner) kept += `${head}{${inner}}`;
      continue;
    }
    const classes = [...head.matchAll(/\.((?:\\.|[\w-])+)/g)].map(([, name = ""]) => name.replace(/\\(.)/g, "$1"));
    // a rule may serve several utilities that mean the same
    if (head.includes(",") ? classes.some(isNamed) : classes.every(isNamed)) kept += text;
  }
  return kept;
}

/** @param {string} code */
function namedIn(code) {
  /** @type {Map<string, boolean>} */
  const known = new Map();
  return (/** @type {string} */ name) => {
    const pattern = () => `(?<![\\w-])${name.replace(/[^\w-]/g, "\\$&")}(?![\\w-])`;
    const isNamed = known.get(name) ?? new RegExp(pattern()).test(code);
    known.set(name, isNamed);
    return isNamed;
  };
}

/** @returns {import("vite").Plugin} */
export function firstStyles() {
  return {
    name: "first-styles",
    apply: "build",
    generateBundle: {
      // before the page and the late parts are told their style sheets
      order: "pre",
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
        const page = chunks.find(({ isEntry, name }) => isEntry && name === "index");
        const sheets = page?.viteMetadata?.importedCss;
        for (const fileName of sheets ?? []) {
          const sheet = bundle[fileName];
          if (!page || sheet?.type !== "asset") continue;
          let first = "";
          let all = "";
          for (const { head, body, text } of readRules(String(sheet.source))) {
            if (head !== LAYER || body === null) {
              first += text;
              continue;
            }
            all += text;
            first += `${LAYER}{${pickRules(body, namedIn(page.code))}}`;
          }
          if (!all) continue;
          const add = (/** @type {string} */ name, /** @type {string} */ source) =>
            this.getFileName(this.emitFile({ type: "asset", name, source }));
          const late = add("utilities.css", all);
          sheets?.delete(fileName);
          sheets?.add(add("index.css", first));
          delete bundle[fileName];
          for (const { isDynamicEntry, moduleIds, viteMetadata } of chunks) {
            if (isDynamicEntry && moduleIds.some((id) => DRAWS.test(id))) viteMetadata?.importedCss.add(late);
          }
        }
      },
    },
  };
}
