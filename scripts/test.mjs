/**
 * Everything that has to hold: types, lint, borders, dictionaries, unit and browser tests, then the flows against
 * the built client. Checks run side by side; each prints when it is done. "npm test -- flows" runs one step.
 */
import { spawn } from "node:child_process";
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join, relative } from "node:path";

const REPORTS = ".local/reports";
/**
 * Projects of vitest. Each runs in a process of its own: a single one would be busy handing out modules for most of the
 * run.
 */
const PROJECTS = ["logic", "browser"];
const only = process.argv.slice(2);
// the flows open the built client, and an older build would test old code
if (only.includes("flows")) only.push("build");

const secondTriesOf = (/** @type {string} */ name) => `${name}-second-tries.json`;

/** @param {string} name @param {string[]} words */
function step(name, words) {
  return new Promise((resolve) => {
    const started = Date.now();
    let output = "";
    // with colours each dot takes ten more characters, and the important lines would drown
    const env = { ...process.env, NO_COLOR: "1", SECOND_TRIES_FILE: join(REPORTS, secondTriesOf(name)) };
    const child = spawn(words[0], words.slice(1), { stdio: ["ignore", "pipe", "pipe"], env });
    const collect = (/** @type {Buffer} */ chunk) => {
      output += chunk;
    };
    child.stdout.on("data", collect);
    child.stderr.on("data", collect);
    child.on("close", (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(`\n=== ${name}: ${code === 0 ? "ok" : "FAILED"} (${seconds} s)`);
      if (code !== 0 || [...PROJECTS, "flows", "soak", "calls"].includes(name)) console.log(output.trimEnd());
      resolve(code === 0);
    });
  });
}

/** @param {string} file @returns {any} */
function report(file) {
  try {
    return JSON.parse(readFileSync(join(REPORTS, file), "utf8"));
  } catch {
    return null;
  }
}

/** The flows that ended so, by file and title. @param {string} status @param {any[]} [suites] @returns {string[]} */
function flowsThatWere(status, suites = []) {
  return suites.flatMap(({ file, specs = [], suites: inner }) => [
    ...specs
      .filter((/** @type {any} */ spec) =>
        spec.tests.some((/** @type {any} */ test) => test.status === status),
      )
      .map((/** @type {any} */ spec) => `e2e/${file}: ${spec.title}`),
    ...flowsThatWere(status, inner),
  ]);
}

/** With the first line of what went wrong. @param {any} unit @returns {string[]} */
const failedUnits = (unit) =>
  (unit?.testResults ?? []).flatMap((/** @type {any} */ { name, status, message, assertionResults }) => {
    const file = relative(process.cwd(), name);
    const failed = assertionResults.filter((/** @type {any} */ each) => each.status === "failed");
    // a file that couldn't even be read has no tests
    if (failed.length === 0) return status === "failed" ? [`${file}: ${message?.split("\n")[0]}`] : [];
    return failed.map(
      (/** @type {any} */ { fullName, failureMessages }) =>
        `${file}: ${fullName.trim()}: ${failureMessages[0]?.split("\n")[0]}`,
    );
  });

const bin = (/** @type {string} */ name) => join("node_modules", ".bin", name);
const node = process.execPath;

/** @param {string} name */
function runProject(name) {
  const reporters = ["dot", "json", "./scripts/vitest/second-tries.ts"].map((each) => `--reporter=${each}`);
  return [
    bin("vitest"),
    "run",
    "--project",
    name,
    ...reporters,
    `--outputFile.json=${join(REPORTS, `${name}.json`)}`,
  ];
}

/** Groups run one after the other, their steps side by side. */
const groups = [
  {
    types: [bin("tsc"), "-p", "."],
    lint: [bin("biome"), "ci", "--colors=off", "."],
    borders: [node, "scripts/check-borders.mjs"],
    texts: [node, "scripts/check-texts.mjs"],
    build: [bin("vite"), "build", "--logLevel", "warn"],
  },
  Object.fromEntries(PROJECTS.map((project) => [project, runProject(project)])),
  {
    flows: [bin("playwright"), "test", "--pass-with-no-tests"],
    // a fixed seed: the same troubles each time
    soak: [node, "scripts/soak.mjs", "300", "1"],
    calls: [node, "scripts/soak.mjs", "calls", "15", "1"],
  },
];

rmSync(REPORTS, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });
process.env.PLAYWRIGHT_JSON_OUTPUT_NAME = join(REPORTS, "flows.json");

let isGood = true;
for (const group of groups) {
  const wanted = Object.entries(group).filter(([name]) => only.length === 0 || only.includes(name));
  const results = await Promise.all(wanted.map(([name, words]) => step(name, words)));
  isGood = isGood && results.every(Boolean);
}

const units = PROJECTS.map((name) => report(`${name}.json`));
const flowReport = report("flows.json");
const flows = flowReport?.stats;
const sum = (/** @type {number[]} */ counts) => counts.reduce((all, count) => all + (count ?? 0), 0);
const passed = sum([...units.map((each) => each?.numPassedTests), flows?.expected, flows?.flaky]);
const failed = sum([...units.map((each) => each?.numFailedTests), flows?.unexpected]);
console.log(`\n${passed} passed, ${failed} failed`);
// again at the end, for readers who see only the last lines
for (const name of [...units.flatMap(failedUnits), ...flowsThatWere("unexpected", flowReport?.suites)])
  console.log(`!!! failed: ${name}`);

const secondTries = [
  ...PROJECTS.flatMap((name) => report(secondTriesOf(name)) ?? []),
  ...flowsThatWere("flaky", flowReport?.suites),
];
if (secondTries.length > 0) {
  // doesn't change the exit code: the cause may be a busy machine
  console.log(
    `\n!!! ${secondTries.length} passed only at the second try. Each is a fault to mend, here or in the test:`,
  );
  for (const name of secondTries) console.log(`!!!   ${name}`);
}
process.exit(isGood ? 0 : 1);
