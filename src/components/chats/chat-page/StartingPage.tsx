/*
 * Fills the screen during loading: navigation stays usable beside placeholder rows, and a timer
 * adds a notice if the page is still mounted after ten seconds. Nothing here ends the wait; it
 * lasts until the parent stops rendering the page.
 */
import { useEffect, useState } from "react";
import { LoadingRows } from "@/components/chats/chat-list";
import { AppNav } from "@/components/shell/nav";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";

const PATIENCE_MS = 10_000;

/** Shown until the user's first profile on this device is loaded. */
export function StartingPage() {
  const t = useT();
  const [isLate, setLate] = useState(false);
  // The effect hands back the timer's undo, so leaving earlier drops it; without dependencies, a
  // rerender doesn't start the wait anew.
  useEffect(() => after(PATIENCE_MS, () => setLate(true)), []);
  return (
    <div className="relative flex h-full">
      <AppNav />
      <main className="flex min-w-0 flex-1 flex-col gap-4 pt-[calc(var(--sat)+16px)] wide:w-90 wide:flex-none wide:border-r wide:border-divider">
        {isLate && (
          <p role="alert" className="px-6 text-center font-medium text-balance">
            {t("Нет соединения с сервером")}
          </p>
        )}
        <LoadingRows />
      </main>
      <div className="hidden flex-1 bg-chat-canvas wide:block" />
    </div>
  );
}
