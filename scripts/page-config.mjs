/**
 * The client's settings (origins, web host, legal names) lie in the page as JSON, so that one build runs
 * against any server: the development server writes the local service's addresses, whoever serves a finished
 * build writes its own. A release build reads them from OVK_CONFIG, a JSON file.
 */
import { readFileSync } from "node:fs";

export const CONFIG_SLOT = '<script type="application/json" id="velk-config">{}</script>';

/** @param {string} html @param {object} config */
export function writePageConfig(html, config) {
  // "<" would end the script element early
  const json = JSON.stringify(config).replaceAll("<", "\\u003c");
  return html.replace(CONFIG_SLOT, () => CONFIG_SLOT.replace("{}", () => json));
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
