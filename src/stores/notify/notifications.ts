import { listen } from "@/platform/cleanup";
import { desktopBridge, isPhoneApp } from "@/platform/host";

interface LocalNotification {
  title: string;
  body: string;
  /** The chat id: a notification with the same tag replaces the earlier one. */
  tag?: string;
  /** An absolute address. */
  avatar?: string;
  silent?: boolean;
  onClick: () => void;
}

/** What a click on the desktop shell's toast of a chat does: the toasts themselves carry only the id. */
const openings = new Map<string, () => void>();
let isBound = false;

function bindOpenings(): void {
  if (isBound) return;
  isBound = true;
  desktopBridge()?.onOpenChat?.((chatId) => {
    const open = openings.get(chatId);
    openings.delete(chatId);
    open?.();
  });
}

function showSystemNotification({ title, body, tag, silent, onClick }: LocalNotification): void {
  try {
    const shown = new Notification(title, { body, tag, silent, icon: "/notification-icon.png" });
    shown.onclick = () => {
      try {
        window.focus();
      } catch {
        // the chat opens all the same
      }
      onClick();
      shown.close();
    };
  } catch {
    // some browsers only let a service worker show them
  }
}

/** Kept here: `Notification.permission` blocks the page at each read, and many messages may come at once. */
let permission: PermissionState | null = null;

async function followPermission(): Promise<void> {
  // some browsers don't know this name
  const status = await navigator.permissions?.query({ name: "notifications" }).catch(() => null);
  if (!status) return;
  const read = () => {
    permission = status.state;
  };
  status.addEventListener("change", read);
  read();
}

/** Shows a notification in browsers and desktop shells; phones get push messages instead. */
export function showLocalNotification(notification: LocalNotification): void {
  const { title, body, tag, avatar, onClick } = notification;
  const bridge = desktopBridge();
  if (bridge?.notify && bridge.platform !== "darwin") {
    bindOpenings();
    if (tag) openings.set(tag, onClick);
    bridge.notify({ title, body, chatId: tag, avatar }).catch(() => {}); // the sound and the list tell of it, too
    return;
  }
  if (isPhoneApp() || typeof Notification === "undefined") return;
  if ((permission ?? Notification.permission) === "granted") showSystemNotification(notification);
}

let hasAsked = false;

/**
 * Asks once per run whether the browser may show notifications. Some refuse silently unless a click is the reason,
 * so without one the question waits for the first.
 */
export function requestWebNotificationPermission(): void {
  if (hasAsked || isPhoneApp() || typeof Notification === "undefined") return;
  hasAsked = true;
  void followPermission();
  if (Notification.permission !== "default") return;
  const ask = () => void Notification.requestPermission().catch(() => {});
  if (navigator.userActivation?.isActive) ask();
  else listen(window, "click", ask, { once: true, capture: true });
}
