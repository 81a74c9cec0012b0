/*
 * Decides which language the shell speaks and translates its texts. The language is settled at the
 * first question, from the settings or else the system, and then kept in memory; setLang replaces
 * it, stores it and tells the listeners. tr asks anew at each call, but texts already shown change
 * only if a listener rebuilds them.
 */
import type { ShellHost } from "../host";
import type { Shell, ShellLang } from "../shell";
import { SHELL_DICT } from "./dictionary";

export { SHELL_DICT };

const SHELL_LANGS: readonly ShellLang[] = ["ru", "en", "ko"];

export function isShellLang(value: unknown): value is ShellLang {
  return SHELL_LANGS.includes(value as ShellLang);
}

function systemLang(locale: string): ShellLang {
  // Only the beginning counts: "en-US" gives English, while "de-DE" matches neither and falls to
  // Russian.
  const found = (["ko", "en"] as const).find((lang) => locale.toLowerCase().startsWith(lang));
  return found ?? "ru";
}

type Settings = Pick<Shell, "readSettings" | "writeSettings">;

/** The shell speaks as the client does, and as the system does until the client has said its language once. */
export function followLanguage(
  host: Pick<ShellHost, "locale">,
  { readSettings, writeSettings }: Settings,
): Pick<Shell, "tr" | "getShellLang" | "onShellLang"> & { setLang(value: unknown): void } {
  let lang: ShellLang | null = null;
  const listeners = new Set<() => void>();

  const getShellLang = (): ShellLang => {
    if (lang) return lang;
    const stored = readSettings().lang;
    if (stored) return (lang = stored);
    const locale = host.locale();
    // asked before the host knows it: the next question finds out
    if (locale === null) return "ru";
    return (lang = systemLang(locale));
  };

  return {
    getShellLang,
    tr(text, values = {}) {
      const table = SHELL_DICT[getShellLang()];
      // hasOwn keeps a text like "constructor" from finding an inherited member.
      const translated = Object.hasOwn(table, text) ? (table[text] ?? text) : text;
      return Object.entries(values).reduce(
        (filled, [name, value]) => filled.replaceAll(`{${name}}`, () => String(value)),
        translated,
      );
    },
    onShellLang(act) {
      listeners.add(act);
      return () => listeners.delete(act);
    },
    setLang(value) {
      if (!isShellLang(value)) return;
      // Must be asked before the write: with nothing in memory yet, it would read back the new
      // value, and the listeners would hear of no change.
      const previous = getShellLang();
      if (readSettings().lang !== value) writeSettings({ lang: value });
      lang = value;
      if (value !== previous) for (const act of listeners) act();
    },
  };
}
