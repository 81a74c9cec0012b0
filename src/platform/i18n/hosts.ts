import { desktopBridge, phonePlugin } from "@/platform/host";
import type { Language } from "@/platform/languages";

let lastSentToPhone: Language | null = null;

/** Menus, notifications and system dialogs of the host follow the interface; a host that can't is left alone. */
export function announceToHosts(language: Language): void {
  try {
    desktopBridge()?.setLang?.(language);
  } catch {
    // the shell keeps its language
  }
  const phone = phonePlugin("NativeLang");
  if (!phone || lastSentToPhone === language) return;
  lastSentToPhone = language;
  phone.setLang({ lang: language }).catch(() => {
    if (lastSentToPhone === language) lastSentToPhone = null;
  });
}
