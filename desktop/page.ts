/** Whole pages for the shell's own windows: they stand on no file and no bundle of the client. */
import { createHash } from "node:crypto";
import type { ShellLink } from "./host";
import type { ShellLang } from "./shell";

declare global {
  /** Only in the pages of toasts and of the mini player. */
  var shellLink: ShellLink;
}

interface PageParts {
  lang: ShellLang;
  style: string;
  body: string;
  script: string;
  /** Where its pictures may come from. */
  pictures?: string;
  /** What it may speak to. */
  connections?: readonly string[];
}

const BASE_STYLE = `
* { box-sizing: border-box; margin: 0; }
html, body { height: 100%; overflow: hidden; }
body {
  color: #fff;
  font: 13px/1.3 Inter, system-ui, "Segoe UI", "Noto Sans", "Noto Sans KR", "Malgun Gothic", sans-serif;
  -webkit-user-select: none; user-select: none; cursor: default;
}
button { font: inherit; color: inherit; border: 0; background: none; padding: 0; }
`;

const hashOf = (text: string): string => `'sha256-${createHash("sha256").update(text).digest("base64")}'`;

/** Without half an emoji, which a cut may leave: it would be drawn as a question mark. */
export const dropHalves = (text: string): string => text.replace(/\p{Surrogate}/gu, "");

export const escapeHtml = (text: string): string =>
  dropHalves(text)
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll(">", "&gt;")
    .replaceAll('"', "&quot;");

/** What a page's script reads from its element `values`. */
export const pageValues = (values: unknown): string =>
  // "<" would end the element early
  `<script type="application/json" id="values">${JSON.stringify(values).replaceAll("<", "\\u003c")}</script>`;

/** Only the given script and style run in the page, whatever a name or a message holds. */
export function buildPage({ lang, style, body, script, pictures, connections = [] }: PageParts): string {
  const css = BASE_STYLE + style;
  const policy = [
    "default-src 'none'",
    `script-src ${hashOf(script)}`,
    `style-src ${hashOf(css)}`,
    `img-src ${pictures ?? "'none'"}`,
    `connect-src ${connections.join(" ") || "'none'"}`,
    "base-uri 'none'",
    "form-action 'none'",
  ].join("; ");
  return `<!doctype html>
<html lang="${lang}">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<title>OVK</title>
<style>${css}</style>
</head>
<body>${body}<script>${script}</script></body>
</html>`;
}
