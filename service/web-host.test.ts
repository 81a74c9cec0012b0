/*
 * Starts the web host on a small built site in a temporary folder and asks it for pages, files and
 * addresses that it must refuse. The folder holds just a page, a worker and one script, so the
 * other addresses that succeed are answered by the host itself.
 */
import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { CONFIG_SLOT } from "../scripts/page-config.mjs";
import { startWebHost } from "./web-host";

test("every route answers the page with its settings, files answer themselves", async () => {
  const folder = mkdtempSync(join(tmpdir(), "ovk-web-"));
  const dist = join(folder, "dist");
  mkdirSync(join(dist, "assets"), { recursive: true });
  // Lies beside `dist`, outside the folder that is served, and must not be reachable.
  writeFileSync(join(folder, "secret.json"), "{}");
  writeFileSync(join(dist, "index.html"), `<html>${CONFIG_SLOT}</html>`);
  writeFileSync(join(dist, "service-worker.js"), "// worker");
  writeFileSync(join(dist, "assets/main-1.js"), "// main");
  const host = await startWebHost({ folder: dist, config: { apiOrigins: ["http://a", "</script>"] } });
  onTestFinished(() => host.close());
  const get = async (path: string) => {
    const { status, headers, ...answer } = await fetch(host.origin + path).then(async (response) => ({
      status: response.status,
      headers: response.headers,
      text: await response.text(),
    }));
    return { status, type: headers.get("content-type"), cache: headers.get("cache-control"), ...answer };
  };

  const page = await get("/");
  expect(page.text).toContain(`"webHost":"${host.origin}","apiOrigins":["http://a","\\u003c/script>"]`);
  // A route may look like a file: `/u/anna.js` still gets the page, while the absent
  // `/assets/gone-2.js` below gets 404.
  for (const route of ["/chat", "/u/anna.js", "/t/1/", "/profile/themes/new", "/terms?x=1"]) {
    expect((await get(route)).text).toBe(page.text);
  }
  // Zoom 19 has 2 ** 19 = 524,288 columns, so 524287 is the last; zoom 1 has only 0 and 1, so
  // column 2 is refused. Refusals carry no `Cache-Control`, hence null.
  const files: Array<[string, number, string | RegExp, string | null]> = [
    ["/assets/main-1.js", 200, /^text\/javascript/, "public, max-age=31536000, immutable"],
    ["/service-worker.js", 200, /^text\/javascript/, "no-store"],
    ["/sw.js", 200, /^text\/javascript/, "no-store"],
    ["/.well-known/apple-app-site-association", 200, "application/json", "no-cache"],
    ["/.well-known/assetlinks.json", 200, "application/json", "no-cache"],
    ["/delete-account", 200, /^text\/html/, "no-cache"],
    ["/tiles/0/0/0.png", 200, "image/png", "public, max-age=86400"],
    ["/tiles/19/524287/0.png?v=1", 200, "image/png", "public, max-age=86400"],
    ["/tiles/1/2/0.png", 404, "text/plain", null],
    ["/tiles/20/0/0.png", 404, "text/plain", null],
    ["/assets/gone-2.js", 404, "text/plain", null],
    ["/%2e%2e/secret.json", 404, "text/plain", null],
    ["/..%2fsecret.json", 404, "text/plain", null],
  ];
  for (const [path, status, type, cache] of files) {
    const answer = await get(path);
    expect([path, answer.status, answer.cache]).toEqual([path, status, cache]);
    // A string only has to occur in the type, so a charset after it does no harm.
    expect(answer.type).toMatch(type);
  }
  expect((await get("/delete-account")).text).toContain("«Профиль → Конфиденциальность → Удалить аккаунт»");
});
