/** New messages at the lower right of the screen, above whatever the user works in. macOS shows its own. */
import type { ToastPayload } from "@/platform/host";
import type { Area, HostWindow } from "../host";
import type { Shell } from "../shell";
import { toastPage } from "./page";

/**
 * Both the window's size and its place come from this. In a work area of 1920 by 1040 at 0, 0 the
 * first toast lands at x 1568, y 948, and the next one 92 higher, at y 856.
 */
const SIZE = { width: 340, height: 84 };
const GAP = 8;
const RIGHT_GAP = 12;
const MOST_SHOWN = 3;

interface Toast {
  window: HostWindow;
  /** "" when it belongs to none. */
  chatId: string;
  expiry: NodeJS.Timeout;
}

/** The oldest, with place 0, stands lowest. */
const cornerOf = ({ x, y, width, height }: Area, place: number) => ({
  x: x + width - SIZE.width - RIGHT_GAP,
  y: y + height - (SIZE.height + GAP) * (place + 1),
});

/**
 * The payload comes from a page, so a field may be of any type; what is not text counts as empty.
 */
const textOf = (value: unknown): string => (typeof value === "string" ? value : "");

export function setUpToasts(shell: Shell): void {
  const { host } = shell;
  /** The oldest first. */
  const shown: Toast[] = [];

  const layOut = () => {
    const [area] = host.workAreas();
    if (!area) return;
    for (const [place, { window }] of shown.entries()) {
      const { x, y } = cornerOf(area, place);
      window.moveTo(x, y);
    }
  };

  // Every way out ends here: the timer, a click, a newer toast or the window's own closing. The
  // entry leaves `shown` before `destroy`, because that brings "closed" and so a second call,
  // which then finds nothing and returns.
  const remove = (window: HostWindow) => {
    const place = shown.findIndex((toast) => toast.window === window);
    const [toast] = place < 0 ? [] : shown.splice(place, 1);
    if (!toast) return;
    clearTimeout(toast.expiry);
    if (!window.isGone()) window.destroy();
    layOut();
  };

  const showToast = (payload: ToastPayload) => {
    const chatId = textOf(payload.chatId);
    // A chat has one toast at a time, the newest. Toasts without a chat skip this, or they would
    // replace one another.
    const older = chatId && shown.find((toast) => toast.chatId === chatId);
    if (older) remove(older.window);
    while (shown.length >= MOST_SHOWN) remove(shown[0]!.window);

    const window = host.openWindow({
      kind: "toast",
      title: "OVK",
      ...SIZE,
      floats: { canMove: false, canFocus: false },
    });
    shown.push({ window, chatId, expiry: setTimeout(() => remove(window), host.times.toastMs) });
    window.on("closed", () => remove(window));
    window.on("painted", () => {
      // Placed before it is shown, so it doesn't appear elsewhere and jump.
      layOut();
      window.showWithoutFocus();
    });
    const texts = {
      title: textOf(payload.title),
      body: textOf(payload.body),
      avatar: textOf(payload.avatar),
    };
    window.loadPage(toastPage(texts, shell.getShellLang()));
  };

  shell.answer("notify", "main", (_window, payload) => {
    if (host.platform === "darwin") return false;
    showToast((payload ?? {}) as ToastPayload);
    return true;
  });
  shell.hear("toast-close", "toast", remove);
  shell.hear("toast-open", "toast", (window) => {
    const toast = shown.find((one) => one.window === window);
    if (!toast) return;
    shell.focusMainWindow();
    if (toast.chatId) shell.tellClient("open-chat", toast.chatId);
    remove(window);
  });
}
