/**
 * Installs what a fresh checkout lacks, and nothing when it is all there, so that a second run works offline.
 * Runs before the commands of package.json; "--browser" is for those that need Chromium. Uses nothing but Node itself.
 */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { findChromium } from "./chromium.mjs";

const STAMP = "node_modules/.installed-lock";

/** @param {string} command @param {string[]} words */
function run(command, words) {
  console.log(`> ${command} ${words.join(" ")}`);
  const { status, error } = spawnSync(command, words, {
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  if (status !== 0) {
    console.error(error?.message ?? `${command} ended with ${status}`);
    process.exit(1);
  }
}

const lock = createHash("sha256").update(readFileSync("package-lock.json")).digest("hex");
if (!existsSync(STAMP) || readFileSync(STAMP, "utf8") !== lock) {
  run("npm", ["ci", "--no-audit", "--no-fund"]);
  writeFileSync(STAMP, lock);
}

if (process.argv.includes("--browser") && !findChromium()) {
  const isDebianRoot = existsSync("/etc/debian_version") && process.getuid?.() === 0;
  if (isDebianRoot) {
    run("apt-get", ["update", "-qq"]);
    run("apt-get", ["install", "-y", "-qq", "--no-install-recommends", "chromium"]);
  } else {
    run("npx", ["playwright", "install", "chromium"]);
  }
}
