/**
 * Holds the borders of the house: imports point down only (components → stores → server → platform), leave a folder
 * through its door and never run in a circle, types included; nobody import()s a door, since that would put the whole feature into
 * one late chunk. The linter's own rule on doors covers tests and the folders outside as well.
 */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { dirname, join, normalize, relative, sep } from "node:path";
import { parseSync } from "vite";

const SOURCE = "src";
/** Takes what it shares with the client from the ground floor; the client knows nothing of it. */
const SHELL = "desktop";
/** In plain Node the package starts a download: everything else must run, and be tested, without it. */
const SHELL_PROGRAM = { folder: "desktop/electron", packages: ["electron", "electron-updater"] };
/** From the ground up. */
const FLOORS = ["platform", "server", "stores", "components"];
/** The only folder of `components` that is a feature itself; the others are areas and hold features. */
const KIT = "kit";
/** The server's records are types, known on every floor. */
const RECORDS = "server/api/records";

/** @param {string} folder @returns {string[]} */
function listFiles(folder) {
  return readdirSync(folder).flatMap((name) => {
    const path = join(folder, name);
    if (statSync(path).isDirectory()) return listFiles(path);
    return /\.tsx?$/.test(name) && !/\.test\./.test(name) ? [path] : [];
  });
}

/**
 * What stands behind one door: "server/http", "components/chats/chat-list", also a single file as "platform/store";
 * "" for the files above the floors.
 * @param {string} path
 */
function unitOf(path) {
  const names = relative(SOURCE, path)
    .replace(/\.tsx?$/, "")
    .split(sep);
  if (!FLOORS.includes(names[0] ?? "")) return "";
  return names.slice(0, names[0] === "components" && names[1] !== KIT ? 3 : 2).join("/");
}

const floorOf = (/** @type {string} */ unit) => FLOORS.indexOf(unit.split("/")[0] ?? "");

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
  const text = readFileSync(file, "utf8");
  const { module } = parseSync(file, text);
  const unit = unitOf(file);
  const imports = module.staticImports.map((entry) => ({
    source: entry.moduleRequest.value,
    isType: entry.entries.length > 0 && entry.entries.every((name) => name.isType),
    isLate: false,
  }));
  const reexports = module.staticExports
    .flatMap((entry) => entry.entries)
    .filter((entry) => entry.moduleRequest)
    .map((entry) => ({ source: entry.moduleRequest?.value ?? "", isType: entry.isType, isLate: false }));
  const late = module.dynamicImports.map(({ moduleRequest: { start, end } }) => ({
    source: text.slice(start, end).replace(/^["'`]|["'`]$/g, ""),
    isType: false,
    isLate: true,
  }));

  for (const { source, isType, isLate } of [...imports, ...reexports, ...late]) {
    const target = resolveImport(file, source);
    if (!target) continue;
    if (target.startsWith(SHELL + sep)) faults.push(`${file}: "${source}" belongs to the shell`);
    if (isLate && ["index.ts", "index.tsx"].some((door) => existsSync(join(target, door)))) {
      faults.push(`${file}: import("${source}") loads a door`);
    }
    const targetUnit = unitOf(target);
    if (unit === targetUnit) {
      if (unit !== "" && source.startsWith("@/"))
        faults.push(`${file}: "${source}" stays in the folder; write it relative`);
      continue;
    }
    if (targetUnit === "") {
      if (unit !== "" && target.startsWith(SOURCE + sep))
        faults.push(`${file}: "${source}" stands above the floors`);
      continue;
    }
    if (isType && source === `@/${RECORDS}`) continue;
    if (source.startsWith(".") && unit !== "")
      faults.push(`${file}: "${source}" leaves the folder; write "@/${targetUnit}"`);
    else if (source.startsWith("@/") && source !== `@/${targetUnit}`)
      faults.push(`${file}: "${source}" goes past the door "@/${targetUnit}"`);
    if (unit !== "" && floorOf(unit) < floorOf(targetUnit))
      faults.push(`${file}: "${source}" stands on a higher floor`);
    if (unit !== "" && !isLate) {
      if (!edges.has(unit)) edges.set(unit, new Map());
      edges.get(unit)?.set(targetUnit, file);
    }
  }
}

for (const file of listFiles(SHELL)) {
  for (const { moduleRequest } of parseSync(file, readFileSync(file, "utf8")).module.staticImports) {
    const source = moduleRequest.value;
    if (SHELL_PROGRAM.packages.includes(source) && !file.startsWith(join(SHELL_PROGRAM.folder, sep)))
      faults.push(`${file}: only ${SHELL_PROGRAM.folder} may import "${source}"`);
    if (source.startsWith("@/") && !source.startsWith("@/platform/"))
      faults.push(`${file}: "${source}" belongs to the client; the shell shares the ground floor only`);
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
