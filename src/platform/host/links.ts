import { config } from "@/platform/config";
import { desktopBridge } from "./desktop";
import { phonePlugin } from "./phone";

/** The address before the path of every share link. */
export function publicWebBase(): string {
  return config.webHost;
}

/** Opens a link outside the app; a bare host gets the secure web scheme. */
export function openExternalLink(url: string): void {
  const target = /^[a-z][a-z0-9+.-]*:/i.test(url) ? url : `https://${url}`;
  const shell = desktopBridge();
  const browser = phonePlugin("Browser");
  if (shell?.openExternal) shell.openExternal(target);
  // the plugin knows web pages only; a phone's page hands every other scheme to the system
  else if (browser && /^https?:/i.test(target)) void browser.open({ url: target }).catch(() => {});
  else window.open(target, "_blank", "noopener,noreferrer");
}
