import type { ReactNode } from "react";
import { useNavigate } from "react-router";
import { IconButton, MaskIcon } from "@/components/kit";

interface PackRowProps {
  /** Its page. */
  path: string;
  picture: ReactNode;
  name: string;
  /** What is known of it; empty ones don't count. */
  facts: ReadonlyArray<string | null | undefined>;
  shareLabel: string;
  onShare: () => void;
  /** More buttons. */
  children?: ReactNode;
}

/** One pack in a list of them. */
export function PackRow({ path, picture, name, facts, shareLabel, onShare, children }: PackRowProps) {
  const navigate = useNavigate();
  return (
    <div className="relative flex min-h-16 flex-wrap items-center gap-x-3 px-4 py-2 transition-colors hover:bg-ink/4">
      <span className="grid size-11 shrink-0 place-items-center">{picture}</span>
      {/* takes taps on the whole row; the other buttons lie above it */}
      <button
        type="button"
        onClick={() => navigate(path)}
        className="focus-inside grid min-w-0 flex-[1_1_6.5rem] text-left after:absolute after:inset-0"
      >
        <span className="truncate text-row font-medium">{name}</span>
        <span className="line-clamp-2 text-small text-muted-foreground">
          {facts.filter(Boolean).join(" · ")}
        </span>
      </button>
      <span className="ml-auto flex items-center gap-3">
        <span className="relative z-1 -mr-1 flex items-center">
          <IconButton label={shareLabel} onClick={onShare} className="text-muted-foreground">
            <MaskIcon name="share" size={[15, 17]} />
          </IconButton>
          {children}
        </span>
        <MaskIcon name="chevron" size={[5, 10]} className="text-muted-foreground" />
      </span>
    </div>
  );
}
