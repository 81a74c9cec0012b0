import { type KeyboardEvent, type MouseEvent, type ReactNode, useState } from "react";
import { useT } from "@/platform/i18n";

/** Hides what it holds until somebody taps it; from then on it is there. */
export function Spoiler({ children }: { children: ReactNode }) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  if (isOpen) return <span className="spoiler-open">{children}</span>;
  const open = (event: MouseEvent | KeyboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    setOpen(true);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button can't run over several lines of text
    <span
      role="button"
      tabIndex={0}
      aria-label={t("Спойлер")}
      className="spoiler"
      onClick={open}
      onKeyDown={(event) => (event.key === "Enter" || event.key === " ") && open(event)}
    >
      {/* inert: a link under the cover would be followed, and a screen reader would tell the secret */}
      <span inert>{children}</span>
    </span>
  );
}
