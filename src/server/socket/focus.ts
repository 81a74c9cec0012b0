import { Cleanup, listen } from "@/platform/cleanup";
import { desktopBridge, isPhoneApp } from "@/platform/host";

export const isPageVisible = (): boolean =>
  typeof document === "undefined" || document.visibilityState === "visible";

/** Whether the user looks at the client now. */
export function isAppFocused(): boolean {
  if (typeof document === "undefined") return true;
  return isPageVisible() && (isPhoneApp() || (document.hasFocus?.() ?? true));
}

/** Whether the client is on the screen. A desktop shell's page counts as visible also when its window is hidden. */
export const isPageSeen = (): boolean => (desktopBridge() ? isAppFocused() : isPageVisible());

/** Tells that `isAppFocused` may have changed; a tick later, when the page itself knows. */
export function onAppFocusChange(callback: () => void): () => void {
  if (typeof window === "undefined" || typeof document === "undefined") return () => {};
  const cleanup = new Cleanup();
  let isWanted = true;
  const tell = () => void setTimeout(() => isWanted && callback());
  cleanup.add(() => {
    isWanted = false;
  });
  cleanup.add(listen(document, "visibilitychange", tell));
  cleanup.add(listen(window, "focus", tell));
  cleanup.add(listen(window, "blur", tell));
  return () => cleanup.run();
}
