import "./theme.css";
import { isIos, phonePlugin } from "@/platform/host";
import { prefersReducedMotion } from "@/platform/motion";
import type { Theme } from "@/server/api/records";
import { applyThemeVars, setThemeAttributes, themeCssVariables } from "./variables";

/** The colours fade this long where the host has no view transitions. */
const COLOR_FADE_MS = 520;

/** The last theme asked for. A view transition changes the page a frame late and must not bring back an older one. */
let wanted: Theme | undefined;
let switches = 0;

function dressPhone(theme: Theme): void {
  const style = theme.base === "light" ? "LIGHT" : "DARK";
  // the plugin's own constants are these words
  phonePlugin("StatusBar")
    ?.setStyle({ style: style as never })
    .catch(() => {});
  if (isIos()) void resetAppIcon().catch(() => {});
}

/** Earlier versions gave some themes an icon of their own. */
async function resetAppIcon(): Promise<void> {
  const plugin = phonePlugin("AppIcon");
  const icon = await plugin?.getName();
  if (icon?.value) await plugin?.reset({ suppressNotification: false });
}

/** Dresses the whole client at once. */
export function applyThemeToDocument(theme: Theme): void {
  wanted = theme;
  const root = document.documentElement;
  if (theme.id === "dark") {
    // the style sheet has this theme's values itself
    for (const name of Object.keys(themeCssVariables(theme))) root.style.removeProperty(name);
    setThemeAttributes(root, theme);
  } else {
    applyThemeVars(root, theme);
  }
  root.style.colorScheme = theme.base;
  document.querySelector('meta[name="theme-color"]')?.setAttribute("content", theme.colors.background);
  dressPhone(theme);
}

/** Takes the new colours at one blow: elements that fade by themselves would stay light in a page that is dark already. */
function applyWithoutFades(theme: Theme): void {
  const root = document.documentElement;
  root.classList.add("theme-cut");
  applyThemeToDocument(theme);
  // the browser decides now what fades, while nothing may
  void getComputedStyle(root).color;
  root.classList.remove("theme-cut");
}

/** The same with a soft change, unless the system asks for stillness. */
export function switchThemeAnimated(theme: Theme): void {
  if (prefersReducedMotion()) {
    applyThemeToDocument(theme);
    return;
  }
  wanted = theme;
  switches += 1;
  const turn = switches;
  const root = document.documentElement;
  /** A newer switch that still runs needs the class. */
  const endWith = (name: string) => () => {
    if (turn === switches) root.classList.remove(name);
  };
  if (typeof document.startViewTransition === "function") {
    const end = endWith("theme-vt");
    root.classList.add("theme-vt");
    try {
      const transition = document.startViewTransition(() => applyWithoutFades(wanted ?? theme));
      // a newer switch skips this one, which counts as a failure
      transition.ready.catch(() => {});
      transition.finished.then(end, end);
      return;
    } catch {
      end();
    }
  }
  root.classList.add("theme-switch");
  applyThemeToDocument(theme);
  setTimeout(endWith("theme-switch"), COLOR_FADE_MS);
}
