/**
 * Holds the borders of the house, beyond what the linter's own rule on doors can see:
 * imports point down only (components → lib), leave a folder through its door and never run in a circle;
 * nobody import()s a door, since that would put the whole feature into one late chunk.
 */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { dirname, join, normalize, relative, sep } from "node:path";
import { parseSync } from "vite";

const SOURCE = "src";

/** @param {string} folder @returns {string[]} */
function listFiles(folder) {
  return readdirSync(folder).flatMap((name) => {
    const path = join(folder, name);
    if (statSync(path).isDirectory()) return listFiles(path);
    return /\.tsx?$/.test(name) && !/\.test\./.test(name) ? [path] : [];
  });
}

/** The feature or service that a file belongs to: "lib/http", "components/kit"; "" for the files above them. */
function unitOf(/** @type {string} */ path) {
  const [layer, unit, ...rest] = relative(SOURCE, path).split(sep);
  if (rest.length === 0 && !existsSync(join(SOURCE, layer ?? "", unit ?? "", "."))) return "";
  return layer === "lib" || layer === "components" ? `${layer}/${unit}` : "";
}

/** @param {string} from @param {string} source */
function resolveImport(from, source) {
  if (source.startsWith("@/")) return join(SOURCE, source.slice(2));
  if (source.startsWith(".")) return normalize(join(dirname(from), source));
  return null;
}

/** @type {string[]} */
const faults = [];
/** @type {Map<string, Map<string, string>>} */
const edges = new Map();

for (const file of listFiles(SOURCE)) {
  const { module } = parseSync(file, readFileSync(file, "utf8"));
  const text = readFileSync(file, "utf8");
  const unit = unitOf(file);
  const stays = module.staticImports
    .filter((entry) => !(entry.entries.length > 0 && entry.entries.every((name) => name.isType)))
    .map((entry) => entry.moduleRequest.value);
  const reexports = module.staticExports
    .flatMap((entry) => entry.entries)
    .filter((entry) => entry.moduleRequest && !entry.isType)
    .map((entry) => entry.moduleRequest?.value ?? "");
  const late = module.dynamicImports.map((entry) =>
    text.slice(entry.moduleRequest.start, entry.moduleRequest.end).replace(/^["'`]|["'`]$/g, ""),
  );

  for (const source of late) {
    const target = resolveImport(file, source);
    if (target && existsSync(join(target, "index.ts")))
      faults.push(`${file}: import("${source}") loads a door`);
    if (target && existsSync(join(target, "index.tsx")))
      faults.push(`${file}: import("${source}") loads a door`);
  }
  for (const source of new Set([...stays, ...reexports, ...late])) {
    const target = resolveImport(file, source);
    if (!target) continue;
    const targetUnit = unitOf(
      `${target}${existsSync(target) && statSync(target).isDirectory() ? "/index.ts" : ""}`,
    );
    if (unit === targetUnit || targetUnit === "") continue;
    if (source.startsWith(".") && unit !== "")
      faults.push(`${file}: "${source}" leaves the folder; write "@/${targetUnit}"`);
    if (unit.startsWith("lib/") && targetUnit.startsWith("components/")) {
      faults.push(`${file}: a service must not import the screen "${source}"`);
    }
    if (unit !== "" && !late.includes(source)) {
      if (!edges.has(unit)) edges.set(unit, new Map());
      edges.get(unit)?.set(targetUnit, file);
    }
  }
}

/** @type {Set<string>} */
const done = new Set();
/** @param {string} unit @param {string[]} path */
function walk(unit, path) {
  if (path.includes(unit)) {
    const circle = [...path.slice(path.indexOf(unit)), unit];
    const last = path.at(-1) ?? "";
    faults.push(`circle: ${circle.join(" → ")} (closed by ${edges.get(last)?.get(unit)})`);
    return;
  }
  if (done.has(unit)) return;
  for (const next of edges.get(unit)?.keys() ?? []) walk(next, [...path, unit]);
  done.add(unit);
}
for (const unit of edges.keys()) walk(unit, []);

for (const fault of new Set(faults)) console.error(fault);
process.exit(faults.length > 0 ? 1 : 0);
