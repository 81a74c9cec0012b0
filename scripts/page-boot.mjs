/**
 * What the page holds beside the client: scripts written into it since they must run before anything loads,
 * the policy on scripts, and files that other packages ship.
 */
import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { minify, transformWithOxc } from "vite";
import { CONNECTIONS, FRAMES } from "./page-config.mjs";

const INLINE_SLOT = /<script data-inline="\/([^"]+)"><\/script>/g;
const INLINE_CODE = /<script>([\s\S]*?)<\/script>/g;

/** Served under these names. The service worker has a second one, where old installs look for it. */
const FILES = {
  "splash-player.js": "node_modules/lottie-web/build/player/lottie_light.min.js",
  "sw.js": "public/service-worker.js",
};

/** The script that bots' pages include: strangers' pages, also in web views that are years old. */
const PAGE_SCRIPT = { name: "ovk-webapp.js", source: "src/webapp.ts", target: "es2018" };

/**
 * Object URLs have the page's own origin: a stranger's SVG picture, opened in a tab of its own, would run its scripts
 * there and read the session. Only our files and the inline scripts, known by their hashes, may run. Frames hold bots'
 * pages: they and connections keep to the web, so that no page can call a private scheme of the app through them.
 * Pictures and media stay as free as they are.
 * @param {string} html
 */
export function scriptPolicy(html) {
  const hashes = [...html.matchAll(INLINE_CODE)].map(
    ([, code]) =>
      `'sha256-${createHash("sha256")
        .update(code ?? "")
        .digest("base64")}'`,
  );
  return [
    ["script-src 'self' 'wasm-unsafe-eval'", ...hashes].join(" "),
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'none'",
    `frame-src ${FRAMES}`,
    `connect-src ${CONNECTIONS}`,
  ].join("; ");
}

/** @returns {import("vite").Plugin[]} */
export function pageBoot() {
  let root = process.cwd();
  let isBuild = false;
  const read = (/** @type {string} */ file) => readFileSync(join(root, file), "utf8");
  const pageScript = async () => {
    const { source, target } = PAGE_SCRIPT;
    return (await transformWithOxc(read(source), source, { target, sourcemap: false })).code;
  };
  return [
    {
      name: "page-boot",
      configResolved(config) {
        root = config.root;
        isBuild = config.command === "build";
      },
      transformIndexHtml: {
        order: "pre",
        async handler(html) {
          let page = html;
          for (const [slot, file = ""] of html.matchAll(INLINE_SLOT)) {
            const { code } = await transformWithOxc(read(file), file, { sourcemap: false });
            const script = isBuild ? (await minify(file, code)).code : code;
            page = page.replace(slot, () => `<script>${script.trim()}</script>`);
          }
          return page;
        },
      },
      configureServer(server) {
        server.middlewares.use((request, response, next) => {
          if (request.url === `/${PAGE_SCRIPT.name}`) {
            const answer = (/** @type {string} */ code) =>
              response.setHeader("Content-Type", "text/javascript").end(code);
            return void pageScript().then(answer, next);
          }
          const source = Object.entries(FILES).find(([name]) => request.url === `/${name}`)?.[1];
          if (!source) return next();
          response.setHeader("Content-Type", "text/javascript").end(read(source));
        });
      },
      async generateBundle() {
        // without a target the minifier would write modern syntax back in
        const compress = { target: PAGE_SCRIPT.target };
        const { code } = await minify(PAGE_SCRIPT.source, await pageScript(), { compress });
        this.emitFile({ type: "asset", fileName: PAGE_SCRIPT.name, source: code });
        for (const [fileName, source] of Object.entries(FILES)) {
          this.emitFile({ type: "asset", fileName, source: read(source) });
        }
      },
    },
    {
      name: "page-policy",
      // the development server puts scripts of its own into the page
      apply: "build",
      transformIndexHtml: {
        order: "post",
        handler: (html) => [
          {
            tag: "meta",
            attrs: { "http-equiv": "Content-Security-Policy", content: scriptPolicy(html) },
            injectTo: "head-prepend",
          },
        ],
      },
    },
  ];
}
