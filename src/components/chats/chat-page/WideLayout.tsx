/*
 * Lays out a wide screen as a column: the update banner on top, then a row of navigation, list and
 * pane in the remaining height. List and pane come from the caller as ready nodes, and no chat
 * state is read here.
 */
import type { ReactNode } from "react";
import { AppLogo } from "@/components/kit";
import { AppNav } from "@/components/shell/nav";
import { UpdateBanner } from "@/components/shell/updates";
import { useT } from "@/platform/i18n";

interface WideLayoutProps {
  list: ReactNode;
  pane: ReactNode;
  /**
   * Decides only whether the hint is drawn. `pane` is rendered either way, so a window that stands
   * ready unseen stays mounted.
   */
  hasOpenChat: boolean;
}

/** Rail, list and pane side by side. */
export function WideLayout({ list, pane, hasOpenChat }: WideLayoutProps) {
  return (
    <div className="flex h-full flex-col">
      <UpdateBanner />
      <div className="flex min-h-0 flex-1">
        <AppNav />
        {list}
        <main className="relative min-w-0 flex-1 bg-chat-canvas">
          {!hasOpenChat && <NoChat />}
          {pane}
        </main>
      </div>
    </div>
  );
}

function NoChat() {
  const t = useT();
  return (
    <div className="flex h-full flex-col items-center justify-center gap-3 p-8 text-center">
      <AppLogo className="mb-2 size-24" />
      <h2 className="text-large font-bold">{t("Выберите чат")}</h2>
      <p className="max-w-80 text-balance">
        {t("Слева — список чатов. Откройте любой, чтобы начать переписку или позвонить.")}
      </p>
    </div>
  );
}
