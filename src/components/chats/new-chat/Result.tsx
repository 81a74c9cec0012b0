/*
 * Draws one row of a result list, and the note shown when there are no rows. The whole row is a
 * single button around the picture, the texts and whatever the caller adds as children.
 */
import type { ReactNode } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";

interface ResultProps {
  picture: ReactNode;
  name: string;
  /** A second line. */
  note?: string;
  isBot?: boolean;
  /** For lists in which several are picked. */
  isChosen?: boolean;
  isBusy?: boolean;
  /**
   * Still called while isBusy is set: the row is dimmed but not disabled, so the caller has to
   * ignore repeats.
   */
  onPick: () => void;
  /**
   * Stands at the right end inside the button, so it mustn't hold controls of its own. GroupPanel
   * puts its check mark here.
   */
  children?: ReactNode;
}

/** Somebody or something found. */
export function Result(props: ResultProps) {
  const { picture, name, note, isBot, isChosen, isBusy, onPick, children } = props;
  const t = useT();
  // With isChosen undefined React leaves out aria-pressed, and the row is a plain button; false
  // makes it an unpressed toggle.
  return (
    <li>
      <button
        type="button"
        aria-pressed={isChosen}
        aria-busy={isBusy || undefined}
        onClick={onPick}
        className={classes(
          "-mx-2 flex min-h-14 w-[calc(100%+16px)] items-center gap-3 rounded-card px-2 py-1.5 text-left hover:bg-surface-3 focus-visible:outline-offset-[-2px] active:bg-surface-3",
          isBusy && "opacity-50",
        )}
      >
        {picture}
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-2">
            <span className="truncate font-semibold">{name}</span>
            {isBot && (
              <span className="shrink-0 rounded-pill bg-surface-4 px-2 text-tiny font-medium">
                {t("бот")}
              </span>
            )}
          </span>
          {note && <span className="block truncate text-small text-muted-foreground">{note}</span>}
        </span>
        {children}
      </button>
    </li>
  );
}

/** What stands in place of results. */
export const EmptyNote = ({ children }: { children: string }) => (
  <p role="status" className="py-8 text-center text-balance text-muted-foreground">
    {children}
  </p>
);
