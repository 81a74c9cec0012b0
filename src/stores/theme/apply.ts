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

/** Goes back to the app's usual icon: earlier versions gave some themes their own. */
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

/** Changes the colours without transitions: elements with one would stay light for a moment on a page already dark. */
function applyWithoutFades(theme: Theme): void {
  const root = document.documentElement;
  root.classList.add("theme-cut");
  applyThemeToDocument(theme);
  // makes the browser apply the colours now, while the class still forbids transitions
  void getComputedStyle(root).color;
  root.classList.remove("theme-cut");
}

/** Changes the theme with a soft transition, unless the system asks for reduced motion. */
export function switchThemeAnimated(theme: Theme): void {
  if (prefersReducedMotion()) {
    applyThemeToDocument(theme);
    return;
  }
  wanted = theme;
  switches += 1;
  const turn = switches;
  const root = document.documentElement;
  /** Removes the class, unless a newer switch still needs it. */
  const endWith = (name: string) => () => {
    if (turn === switches) root.classList.remove(name);
  };
  if (typeof document.startViewTransition === "function") {
    const end = endWith("theme-vt");
    root.classList.add("theme-vt");
    try {
      const transition = document.startViewTransition(() => applyWithoutFades(wanted ?? theme));
      // a newer switch skips this transition, and `ready` fails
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
