/**
 * The client's settings (origins, web host, legal names) lie in the page as JSON, so that one build runs
 * against any server: the development server writes the local service's addresses, whoever serves a finished
 * build writes its own. A release build reads them from OVK_CONFIG, a JSON file.
 */
import { readFileSync } from "node:fs";

export const CONFIG_SLOT = '<script type="application/json" id="velk-config">{}</script>';
const FILLED_SLOT = /(<script type="application\/json" id="velk-config">)(.*?)(?=<\/script>)/s;

/** Where the page's frames and requests may lead: see its policy. */
export const FRAMES = "https:";
export const CONNECTIONS = "'self' blob: data: https: wss:";
const LOCAL = "http://localhost:* http://127.0.0.1:*";
const LOCAL_HOST = /^http:\/\/(localhost|127\.0\.0\.1)(:|\/|$)/;

/**
 * A service on this machine speaks without encryption: then, and only then, the policy lets the page reach it.
 * @param {string} html @param {Record<string, unknown>} config
 */
function openToThisMachine(html, { apiOrigins }) {
  const isLocal = Array.isArray(apiOrigins) && apiOrigins.some((origin) => LOCAL_HOST.test(String(origin)));
  if (!isLocal) return html;
  const sockets = LOCAL.replaceAll("http:", "ws:");
  return html
    .replace(`frame-src ${FRAMES}`, `frame-src ${FRAMES} ${LOCAL}`)
    .replace("https: wss:", `https: wss: ${LOCAL} ${sockets}`);
}

/**
 * Lays the settings over those that the page holds already.
 * @param {string} html @param {Record<string, unknown>} config
 */
export function writePageConfig(html, config) {
  return openToThisMachine(html, config).replace(FILLED_SLOT, (_, begin, held) => {
    // "<" would end the script element early
    const json = JSON.stringify({ ...JSON.parse(held), ...config }).replaceAll("<", "\\u003c");
    return begin + json;
  });
}

/** @param {string} html @returns {Record<string, unknown>} */
export function readPageConfig(html) {
  return JSON.parse(FILLED_SLOT.exec(html)?.[2] ?? "{}");
}

/** @returns {import("vite").Plugin} */
export function pageConfig() {
  return {
    name: "page-config",
    transformIndexHtml: {
      order: "post",
      handler(html) {
        if (process.env.OVK_PAGE_CONFIG)
          return writePageConfig(html, JSON.parse(process.env.OVK_PAGE_CONFIG));
        if (process.env.OVK_CONFIG) {
          return writePageConfig(html, JSON.parse(readFileSync(process.env.OVK_CONFIG, "utf8")));
        }
        return html;
      },
    },
  };
}
