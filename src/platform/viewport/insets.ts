import { listen } from "@/platform/cleanup";
import { isAndroid, phonePlugin } from "@/platform/host";

/** The system bars settle late after most changes. */
const SECOND_READING_MS = 250;

const listeners = new Set<() => void>();

/** In page pixels; -1 stands for "the host doesn't know". */
const heights = { belowKeyboard: 0, ime: -1, webView: -1 };

/** Height of the system area under the page, which a reported keyboard height includes. */
export const belowKeyboardHeight = (): number => heights.belowKeyboard;
/** The keyboard's height as the system sees it, or -1. */
export const imeHeight = (): number => heights.ime;
/** Height of the view that shows the page, or -1. */
export const webViewHeight = (): number => heights.webView;

async function readInsets(): Promise<void> {
  const insets = await phonePlugin("Insets")
    ?.get()
    .catch(() => undefined);
  if (!insets) return;
  const ratio = window.devicePixelRatio || 1;
  const { style } = document.documentElement;
  style.setProperty("--sat", `${(insets.top / ratio).toFixed(2)}px`);
  style.setProperty("--sab", `${(insets.bottom / ratio).toFixed(2)}px`);
  style.setProperty("--sal", `${(insets.left / ratio).toFixed(2)}px`);
  style.setProperty("--sar", `${(insets.right / ratio).toFixed(2)}px`);
  const { ime = -1, webHeight = 0 } = insets;
  heights.belowKeyboard = (insets.below || 0) / ratio;
  heights.ime = ime >= 0 ? ime / ratio : -1;
  heights.webView = webHeight > 0 ? webHeight / ratio : -1;
  for (const listener of [...listeners]) listener();
}

/** Asks the host for the system bars now and once more when they have settled; other hosts have none to ask. */
export function refreshInsets(): void {
  if (!isAndroid()) return;
  void readInsets();
  setTimeout(() => void readInsets(), SECOND_READING_MS);
}

/** Calls the listener after every reading; gives the undo. */
export function onInsetsChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Keeps the insets current for as long as the page lives; only Android's page can't read them by itself. */
export function syncAndroidInsets(): void {
  if (!isAndroid()) return;
  if (window.visualViewport) listen(window.visualViewport, "resize", refreshInsets);
  listen(window, "orientationchange", refreshInsets);
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") refreshInsets();
  });
  refreshInsets();
}
