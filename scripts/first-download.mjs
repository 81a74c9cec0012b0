/** What the page loads before anything can be read. */

const LAYER = "@layer utilities";
/** Modules that may draw something, and so need styles. */
const DRAWS = /\.tsx$/;
/** An import of `api` itself: `firstApi as api` is what the first download may have. */
const WHOLE_TABLE = /import \{[^}]*\bapi\b(?<!firstApi as api)[^}]*\} from "@\/server\/api"/;

/** The client's first script. @param {Array<import("vite").Rolldown.OutputAsset | import("vite").Rolldown.OutputChunk>} files */
export const findPage = (files) =>
  files.filter((file) => file.type === "chunk").find(({ isEntry, name }) => isEntry && name === "index");

/**
 * The rules and statements of a minified sheet, or of a block in it.
 * @param {string} css
 */
function* readRules(css) {
  let start = 0;
  let open = 0;
  let depth = 0;
  // escaped or quoted brackets open and close nothing
  for (const { 0: sign, index } of css.matchAll(/\\.|"(?:\\.|[^"\\])*"|[{};]/gs)) {
    if (sign === "{" && depth++ === 0) open = index;
    if ((sign === "}" && --depth === 0) || (sign === ";" && depth === 0)) {
      const body = sign === "}" ? css.slice(open + 1, index) : null;
      yield { head: css.slice(start, body === null ? index : open), body, text: css.slice(start, index + 1) };
      start = index + 1;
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
    const classes = [...head.matchAll(/\.((?:\\.|[\w-])+)/g)].map(([, name = ""]) =>
      name.replace(/\\(.)/g, "$1"),
    );
    // a rule with several selectors serves several utilities: one of them is enough
    if (head.includes(",") ? classes.some(isNamed) : classes.every(isNamed)) kept += text;
  }
  return kept;
}

/** @param {string} code */
export function namedIn(code) {
  /** @type {Map<string, boolean>} */
  const known = new Map();
  return (/** @type {string} */ name) => {
    const pattern = () => `(?<![\\w-])${name.replace(/[^\w-]/g, "\\$&")}(?![\\w-])`;
    const isNamed = known.get(name) ?? new RegExp(pattern()).test(code);
    known.set(name, isNamed);
    return isNamed;
  };
}

/**
 * Names the modules that bring the whole table of operations into the first download.
 * @returns {import("vite").Plugin}
 */
function firstOperations() {
  return {
    name: "first-operations",
    apply: "build",
    generateBundle(_, bundle) {
      const page = findPage(Object.values(bundle));
      if (!page?.moduleIds.some((id) => id.endsWith("/src/server/api/all.ts"))) return;
      const guilty = page.moduleIds.filter((id) => WHOLE_TABLE.test(this.getModuleInfo(id)?.code ?? ""));
      this.error(`Part of the first download, so they need "firstApi as api":\n${guilty.join("\n")}`);
    },
  };
}

/**
 * The page waits for its style sheet, and most of that are utilities of screens that nobody has opened yet. So the
 * sheet of the first download keeps only the utilities that its scripts mention. All others follow in one second sheet
 * with the first late part that draws something: such a part waits for it. It repeats the first utilities, since their
 * order decides which of two wins; and it is one for all parts, since each new sheet styles the whole page anew.
 * @returns {import("vite").Plugin}
 */
function firstStyles() {
  return {
    name: "first-styles",
    apply: "build",
    generateBundle: {
      // before Vite writes into the page and the late parts which style sheets they load
      order: "pre",
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
        const page = findPage(chunks);
        if (!page) return;

        /** Takes these chunks' sheets out of the bundle. @param {Array<typeof page>} owners */
        const takeStyles = (owners) => {
          const files = new Set(owners.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]));
          for (const { viteMetadata } of owners) viteMetadata?.importedCss.clear();
          return [...files].sort().map((name) => {
            const sheet = bundle[name];
            delete bundle[name];
            return sheet?.type === "asset" ? String(sheet.source) : "";
          });
        };
        const addSheet = (/** @type {string} */ name, /** @type {string} */ source) =>
          this.getFileName(this.emitFile({ type: "asset", name, source }));

        let first = "";
        let late = "";
        for (const { head, body, text } of readRules(takeStyles([page]).join(""))) {
          if (head === LAYER && body !== null) {
            late += text;
            first += `${LAYER}{${pickRules(body, namedIn(page.code))}}`;
          } else first += text;
        }
        const drawing = chunks.filter(
          ({ isEntry, moduleIds }) => !isEntry && moduleIds.some((id) => DRAWS.test(id)),
        );
        late += takeStyles(drawing).join("");
        page.viteMetadata?.importedCss.add(addSheet("index.css", first));
        const lateSheet = addSheet("late.css", late);
        for (const { viteMetadata } of drawing) viteMetadata?.importedCss.add(lateSheet);
      },
    },
  };
}

export const firstDownload = () => [firstOperations(), firstStyles()];
