/*
 * Builds the HTML of one toast from a title, a body and the address of a picture. toastPage hands
 * the markup, the style and the page script to buildPage. The markup starts out with the title's
 * initial and carries the picture's address in data-picture, from where the script loads it once
 * the page is there. STYLE and the script find their elements by the ids written in the markup, so
 * a renamed id has to change in all of them.
 */
import { buildPage, dropHalves, escapeHtml } from "../page";
import type { ShellLang } from "../shell";
import script from "./page-script.mjs?raw";

interface ToastTexts {
  title: string;
  body: string;
  /** Address of a picture; "" for none. */
  avatar: string;
}

const STYLE = `
#card {
  position: absolute; inset: 1px 4px 6px; display: flex; align-items: center; gap: 12px; padding: 0 34px 0 14px;
  border: 1px solid #333336; border-radius: 16px; background: #1a1a1b; box-shadow: 0 2px 5px #0009; cursor: pointer;
  animation: come 0.18s ease-out;
}
@keyframes come { from { transform: translateY(12px); opacity: 0; } }
@media (prefers-reduced-motion: reduce) { #card { animation: none; } }
#avatar {
  flex: none; display: grid; place-items: center; width: 44px; height: 44px; overflow: hidden;
  border-radius: 50%; background: #9e1e1a; font-size: 18px; font-weight: 700;
}
#avatar img { width: 100%; height: 100%; object-fit: cover; background: #1a1a1b; }
#texts { min-width: 0; flex: 1; }
#title { overflow: hidden; white-space: nowrap; text-overflow: ellipsis; font-weight: 600; }
#body {
  display: -webkit-box; overflow: hidden; -webkit-box-orient: vertical; -webkit-line-clamp: 2;
  overflow-wrap: anywhere; color: #bec0c1; font-size: 12px;
}
#close {
  position: absolute; top: 4px; right: 4px; width: 26px; height: 26px; border-radius: 50%;
  color: #8a8a8a; font-size: 11px; cursor: pointer;
}
#close:hover { color: #fff; background: #ffffff14; }
#mark { position: absolute; right: 10px; bottom: 6px; color: #8a8a8a; font-size: 9px; letter-spacing: 0.04em; }
`;

/** A family or a flag is one sign of several characters. */
function initialOf(title: string): string {
  // Half a surrogate pair goes before the trimming, so a title of nothing else leaves no segment
  // and ends as "?", just as an empty one does; "  ёж" gives "Ё".
  const [first] = new Intl.Segmenter().segment(dropHalves(title).trim());
  return first?.segment.toUpperCase() ?? "?";
}

/**
 * The initial is taken before the escaping: a title that starts with "<" gives "&lt;", while the
 * other order would cut that down to "&".
 */
export const toastPage = ({ title, body, avatar }: ToastTexts, lang: ShellLang): string =>
  buildPage({
    lang,
    style: STYLE,
    script,
    // those of the client itself come from its own scheme
    pictures: "https: http: data: app:",
    body: `<div id="card">
<div id="avatar" data-picture="${escapeHtml(avatar)}">${escapeHtml(initialOf(title))}</div>
<div id="texts"><div id="title" dir="auto">${escapeHtml(title)}</div><div id="body" dir="auto">${escapeHtml(body)}</div></div>
<button id="close" type="button">✕</button><span id="mark">OVK</span>
</div>`,
  });
