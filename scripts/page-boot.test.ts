/*
 * Builds a small page in a temporary folder with the `pageBoot` plugins, then reads from `dist`
 * the inline script, the policy with its hash and the files served beside the page.
 */
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { expect, onTestFinished, test } from "vitest";
import { pageBoot, scriptPolicy } from "./page-boot.mjs";
import { CONFIG_SLOT, writePageConfig } from "./page-config.mjs";

test("a built page runs its own scripts only, whatever settings are written into it", async () => {
  const root = mkdtempSync(join(tmpdir(), "ovk-page-"));
  onTestFinished(() => rmSync(root, { recursive: true }));
  for (const file of [
    "public/service-worker.js",
    "node_modules/lottie-web/build/player/lottie_light.min.js",
    "src/webapp.ts",
  ]) {
    // The plugins read these files below Vite's root, so the copies keep their relative paths. The
    // originals are looked up from the working directory.
    mkdirSync(join(root, file, ".."), { recursive: true });
    cpSync(file, join(root, file));
  }
  writeFileSync(join(root, "boot.ts"), "const greeting: string = 'hello';\nconsole.log(greeting);\n");
  writeFileSync(
    join(root, "index.html"),
    `<!doctype html><head>${CONFIG_SLOT}</head><script data-inline="/boot.ts"></script>`,
  );
  await build({ root, configFile: false, logLevel: "error", plugins: [pageBoot()] });

  const page = readFileSync(join(root, "dist/index.html"), "utf8");
  expect(page).toMatch(/<script>.*hello.*<\/script>/);
  const policy = /content="(script-src[^"]*)"/.exec(page)?.[1]?.replaceAll("&#39;", "'");
  expect(policy).toMatch(/^script-src 'self' 'wasm-unsafe-eval' 'sha256-[^']+';/);
  // The settings' script tag has attributes, so `scriptPolicy` doesn't hash it, and other settings
  // leave the policy as it was.
  expect(scriptPolicy(writePageConfig(page, { webHost: "https://ovk.example" }))).toBe(policy);
  const open = writePageConfig(page, { apiOrigins: ["http://127.0.0.1:4601"] });
  expect(open).toMatch(/frame-src https: http:\/\/localhost:\*.*connect-src .*wss: http:.* ws:\/\/127/);
  expect(writePageConfig(page, { apiOrigins: ["https://127.0.0.1.example"] })).not.toContain("localhost");
  const read = (file: string) => readFileSync(join(root, "dist", file), "utf8");
  expect(read("sw.js")).toBe(read("service-worker.js"));
  expect(read("splash-player.js")).toContain("loadAnimation");
  // strangers' pages run in web views that are years old
  expect(read("ovk-webapp.js")).toMatch(/^\(function/);
  // The es2018 target rewrites `?.` and `??` but adds no methods, so the source itself must do
  // without `Object.hasOwn` and `.at`.
  expect(read("ovk-webapp.js")).not.toMatch(/\?\.|\?\?|Object\.hasOwn|\.at\(/);
});
