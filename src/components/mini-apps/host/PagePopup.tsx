/*
 * Shows a page's message over its frame and reports one boolean. The app's title stands above the
 * text, so that people see who is asking. Message and title are rendered as plain text: markup in
 * them shows as characters, while line breaks are kept.
 */
import { useId } from "react";
import { Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MiniAppPopup } from "./protocol";

interface PagePopupProps {
  popup: MiniAppPopup;
  title: string;
  /**
   * True from OK, false from the cancel button, which only a "confirm" has. OpenApp's back action
   * gives false as well, for either kind.
   */
  onAnswer: (result: boolean) => void;
}

/** A message or question of the page, drawn by the client over it. */
export function PagePopup({ popup, title, onAnswer }: PagePopupProps) {
  const t = useT();
  const id = useId();
  return (
    <div className="absolute inset-0 z-20 grid place-items-center bg-black/40 p-6">
      <div
        role="alertdialog"
        aria-labelledby={`${id}-title`}
        aria-describedby={id}
        className="plate-raised flex max-h-full w-full max-w-80 flex-col gap-4 rounded-card bg-card p-5"
      >
        <p id={`${id}-title`} className="truncate text-small text-muted-foreground">
          {title}
        </p>
        <p id={id} className="min-h-0 overflow-y-auto text-body break-words whitespace-pre-line">
          {popup.message}
        </p>
        <div className="flex justify-end gap-2">
          {popup.kind === "confirm" && (
            <Button variant="secondary" onClick={() => onAnswer(false)}>
              {t("Отмена")}
            </Button>
          )}
          {/* takes the focus: typed letters would else still go to the page */}
          <Button autoFocus onClick={() => onAnswer(true)}>
            OK
          </Button>
        </div>
      </div>
    </div>
  );
}
