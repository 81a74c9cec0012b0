/*
 * Builds the report page as one HTML string with its style, script and texts inside. The body
 * holds empty elements that the script finds by id and fills, so an id renamed here must change in
 * the script and in `STYLE` too. Texts and origins reach the script as JSON through `pageValues`,
 * and the same origins are given to `buildPage` as the page's connections.
 */
import { buildPage, pageValues } from "../page";
import script from "./page-script.mjs?raw";
import { REPORT_TEXTS } from "./texts";

/**
 * `#status` keeps the height of one line while it is empty, so the first status text doesn't move
 * the buttons below it.
 */
const STYLE = `
body { display: flex; flex-direction: column; gap: 12px; padding: 20px; background: #0f0f10; font-size: 14px; line-height: 1.4; }
h1 { font-size: 18px; line-height: 1.3; }
#hint { color: #bec0c1; }
#description {
  flex: 1; min-height: 80px; padding: 12px; resize: none; border: 1px solid #333336; border-radius: 16px;
  outline: none; background: #1a1a1b; color: inherit; font: inherit; -webkit-user-select: text; user-select: text;
}
#description:focus { border-color: #ffb10a; }
#status { min-height: 1.4em; overflow-wrap: anywhere; -webkit-user-select: text; user-select: text; }
#keys { display: flex; gap: 8px; }
button { flex: 1; min-height: 44px; padding: 8px 12px; border-radius: 22px; background: #292929; font-weight: 600; cursor: pointer; }
button:hover { background: #333336; }
button:focus-visible { outline: 2px solid #ffb10a; outline-offset: 2px; }
#send { background: #d12b1f; }
#send:hover { background: #e03a2d; }
button:disabled { opacity: 0.45; cursor: default; }
`;

/**
 * Served under the client's own address, so that it finds the session and the page's last log, and made of nothing
 * that a bundle could break. The address names the language.
 */
export const reportPage = (origins: readonly string[]): string =>
  buildPage({
    lang: "ru",
    style: STYLE,
    script,
    connections: origins,
    body: `<h1 id="heading"></h1>
<p id="hint"></p>
<textarea id="description"></textarea>
<p id="status" role="status"></p>
<div id="keys"><button type="button" id="reload"></button><button type="button" id="send"></button></div>
${pageValues({ texts: REPORT_TEXTS, origins })}`,
  });
