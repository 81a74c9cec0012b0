/*
 * Builds the small player's page as one string from style, drawings, translated texts and script.
 * The texts are fixed at that moment; title, artist, progress and the choice between play and
 * pause come later by `state`. Ids in the markup must match those in the style and in the script.
 */
import { buildPage, escapeHtml } from "../page";
import type { Shell } from "../shell";
import script from "./page-script.mjs?raw";

/**
 * The card's 360 × 74 equal the window's `SIZE`. The whole card drags the window, so buttons are
 * exempted or they would get no clicks. The script's `playing` class on the body picks which
 * drawing `#toggle` shows.
 */
const STYLE = `
#card {
  position: relative; display: flex; align-items: center; gap: 2px; width: 360px; height: 74px; padding: 0 30px 3px 10px;
  overflow: hidden; border: 1px solid #333336; border-radius: 16px; background: #1a1a1b;
  -webkit-app-region: drag;
}
button { display: grid; flex: none; place-items: center; width: 30px; height: 30px; border-radius: 50%; cursor: pointer; -webkit-app-region: no-drag; }
button:hover { background: #ffffff14; }
button:disabled { opacity: 0.35; background: none; cursor: default; }
svg { width: 18px; height: 18px; fill: currentColor; }
#toggle { width: 40px; height: 40px; background: #d12b1f; }
#toggle:hover { background: #e03a2d; }
#toggle svg { width: 22px; height: 22px; }
.playing .play, body:not(.playing) .pause { display: none; }
#open { display: block; place-items: normal; flex: 1; min-width: 0; height: auto; margin-left: 8px; border-radius: 0; text-align: left; }
#open:hover { background: none; }
#title, #artist { display: block; overflow: hidden; white-space: nowrap; text-overflow: ellipsis; }
#title { font-weight: 600; }
#artist { color: #bec0c1; font-size: 12px; }
#close { position: absolute; top: 4px; right: 4px; width: 24px; height: 24px; color: #8a8a8a; font-size: 11px; }
#close:hover { color: #fff; }
#bar { position: absolute; left: 0; bottom: 0; width: 0; height: 3px; background: #d12b1f; transition: width 0.9s linear; }
`;

/** The same drawings as in the taskbar, on a field of 20 × 20. */
const GLYPHS = {
  play: "M6 4v12l10-6z",
  pause: "M5 4h3.5v12H5zM11.5 4H15v12h-3.5z",
  next: "M4 4v12l9-6zM13.5 4H16v12h-2.5z",
  prev: "M16 4v12l-9-6zM4 4h2.5v12H4z",
  stop: "M5 5h10v10H5z",
};
/**
 * The name is also the class by which the style hides play or pause.
 */
const glyph = (name: keyof typeof GLYPHS) =>
  `<svg class="${name}" viewBox="0 0 20 20" aria-hidden="true"><path d="${GLYPHS[name]}"/></svg>`;

/** Its texts are in the language of the moment; `state` fills in the rest. */
export function miniPlayerPage({ tr, getShellLang }: Pick<Shell, "tr" | "getShellLang">): string {
  // Quotes are escaped as well, since the texts stand in attributes.
  const text = (key: string) => escapeHtml(tr(key));
  const button = (id: "prev" | "next" | "stop", title: string) =>
    `<button type="button" id="${id}" title="${text(title)}">${glyph(id)}</button>`;
  // The page's policy allows style and script by their hashes, so a `style` or `onclick` attribute
  // in this markup would be ignored.
  return buildPage({
    lang: getShellLang(),
    style: STYLE,
    script,
    body: `<div id="card">
${button("prev", "Предыдущий")}
<button type="button" id="toggle" title="${text("Играть")}" data-play="${text("Играть")}" data-pause="${text("Пауза")}">${glyph("play")}${glyph("pause")}</button>
${button("next", "Следующий")}
${button("stop", "Стоп")}
<button type="button" id="open" title="${text("Открыть OVK")}"><span id="title" dir="auto"></span><span id="artist" dir="auto"></span></button>
<button type="button" id="close" title="${text("Закрыть мини-плеер")}">✕</button>
<div id="bar"></div>
</div>`,
  });
}
