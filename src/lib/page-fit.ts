import { after, listen } from "@/lib/cleanup";

const MIN_HEIGHT_PX = 200;
/** Sizes settle late after a rotation on some devices. */
const ROTATION_MEASURES_MS = [0, 120, 350, 700];
/** By then the on-screen keyboard has taken its room. */
const CENTRE_AFTER_MS = 250;

/** Publishes the height that the layout may use; the window's own counts room that a keyboard or a bar covers. */
export function updateAppHeight(): void {
  const visible = window.visualViewport?.height ?? window.innerHeight;
  const chrome = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1] ?? 0);
  // from 108 on these resize the layout itself, and the visible part may lag behind
  const height = chrome >= 108 ? Math.max(visible, window.innerHeight) : visible;
  const usable = Math.round(Math.max(height, MIN_HEIGHT_PX));
  document.documentElement.style.setProperty("--app-height", `${usable}px`);
}

/** Measures now and whenever the page may have got another size; for the page's whole life. */
export function keepAppHeight(): void {
  updateAppHeight();
  for (const type of ["resize", "scroll"]) {
    if (window.visualViewport) listen(window.visualViewport, type, updateAppHeight);
  }
  listen(window, "resize", updateAppHeight);
  listen(window, "orientationchange", () => {
    for (const ms of ROTATION_MEASURES_MS) after(ms, updateAppHeight);
  });
}

const WITHOUT_TEXT = /^(button|checkbox|color|file|hidden|image|radio|range|reset|submit)$/;

/** Brings a text field that gets the focus to the middle, clear of the on-screen keyboard. */
export function centreFocusedFields(): void {
  const bring = ({ target }: FocusEvent) => {
    const isField =
      target instanceof HTMLTextAreaElement ||
      (target instanceof HTMLInputElement && !WITHOUT_TEXT.test(target.type));
    if (!isField) return;
    after(CENTRE_AFTER_MS, () => target.scrollIntoView({ behavior: "smooth", block: "center" }));
  };
  listen(document, "focusin", bring, { capture: true });
}
