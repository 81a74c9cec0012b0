import { Component, type ErrorInfo, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { Button, MaskIcon } from "@/components/kit";
import { messageOf } from "@/platform/errors";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { openBugReportDialog } from "@/server/crash";

/**
 * In place of an interface that can't be drawn: reload or tell the developers. Stays until the page reloads. Lies
 * outside the client's root: by what is drawn in there the desktop shell judges whether a new client works.
 */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const place = componentStack?.split("\n").find((line) => line.trim());
    const reason = messageOf(error);
    appLog.error(`render: ${reason}${place ? ` @${place.trim()}` : ""}`);
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    return createPortal(
      <main className="fixed inset-0 grid place-content-center justify-items-center gap-3 bg-background p-6 text-center text-foreground">
        <span className="mb-2 grid size-24 place-items-center rounded-pill bg-accent-soft">
          <MaskIcon name="rowBug" size={38} />
        </span>
        <h1 className="text-large font-bold">{translate("Что-то сломалось")}</h1>
        <p className="max-w-[22rem] text-row text-balance text-muted-foreground">
          {translate(
            "Ошибка уже в журнале. Перезагрузите экран, а если повторяется — отправьте лог, разберёмся.",
          )}
        </p>
        <div className="mt-3 flex flex-wrap justify-center gap-2">
          <Button onClick={() => location.reload()}>{translate("Перезагрузить")}</Button>
          <Button variant="secondary" onClick={() => openBugReportDialog()}>
            {translate("Отправить лог")}
          </Button>
        </div>
      </main>,
      document.body,
    );
  }
}
