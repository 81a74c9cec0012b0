/*
 * Draws the panel's tabs in one of two forms, chosen by isSoft: floating pills or a row along the
 * top. Both are controlled from outside: they mark the tab given as open and report a press
 * through onOpen, keeping no state themselves.
 */
import { Drama, Music2, Smile } from "lucide-react";
import type { ReactNode } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { PickerTab, PickerTabId } from "./tabs";

interface TabBarProps {
  tabs: readonly PickerTab[];
  open: PickerTabId;
  onOpen: (tab: PickerTabId) => void;
  isSoft: boolean;
}

/**
 * Only Row draws these; a tab without an entry shows its word alone.
 */
const ICONS: Partial<Record<PickerTabId, ReactNode>> = {
  emoji: <Smile size={14} />,
  sounds: <Music2 size={14} />,
  actions: <Drama size={14} />,
};

export const TabBar = (props: TabBarProps) => (props.isSoft ? <Pills {...props} /> : <Row {...props} />);

/**
 * 74 pixels at 16 to the rem, so 4.625rem for each tab: four tabs ask for 18.5rem, and max-w-full
 * limits that on narrow screens.
 */
const TAB_REM = 74 / 16;
/** Room beside each word, in letters. */
const AIR = 2;

/** Floats over the lower edge; a longer word has a wider share. */
function Pills({ tabs, open, onOpen }: TabBarProps) {
  const t = useT();
  // Labels of 5 and 8 letters weigh 7 and 10 of 17, so they get about 41% and 59% of the width.
  const weights = tabs.map(({ label }) => label.length + AIR);
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  // If open isn't among the tabs this is -1, and the highlight below gets no width.
  const at = tabs.findIndex(({ id }) => id === open);
  // The weights to the left of the open tab give the highlight its left edge, in the same shares
  // as the buttons, so the two line up.
  const before = weights.slice(0, at).reduce((sum, weight) => sum + weight, 0);
  const share = (weight: number) => `${(weight / total) * 100}%`;
  return (
    <div
      role="tablist"
      className="lift-1 absolute bottom-2 left-1/2 z-1 max-w-full -translate-x-1/2 rounded-pill bg-card p-1"
      style={{ width: `${TAB_REM * tabs.length}rem` }}
    >
      <div className="relative flex">
        <span
          aria-hidden
          style={{ left: share(before), width: share(weights[at] ?? 0) }}
          className="absolute inset-y-0 rounded-pill bg-accent transition-[left,width] duration-normal ease-normal"
        />
        {tabs.map(({ id, label }, index) => (
          <button
            key={id}
            type="button"
            role="tab"
            aria-selected={id === open}
            onClick={() => onOpen(id)}
            style={{ width: share(weights[index]!) }}
            className={classes(
              "touch-area h-8 truncate text-center text-[length:min(var(--text-small),4.4vw)] font-medium transition-colors",
              id === open ? "text-accent-foreground" : "text-muted-foreground hover:text-foreground",
            )}
          >
            {t(label)}
          </button>
        ))}
      </div>
    </div>
  );
}

/**
 * Here the tabs share the width equally, and min-w-0 lets a long word be cut short instead of
 * widening its tab.
 */
function Row({ tabs, open, onOpen }: TabBarProps) {
  const t = useT();
  return (
    <div role="tablist" className="flex shrink-0 gap-1 border-b border-divider pb-1">
      {tabs.map(({ id, label }) => (
        <button
          key={id}
          type="button"
          role="tab"
          aria-selected={id === open}
          onClick={() => onOpen(id)}
          className={classes(
            "touch-area flex h-8 min-w-0 flex-1 items-center justify-center gap-1 rounded-control text-small font-medium transition-colors",
            id === open ? "bg-accent text-accent-foreground" : "text-muted-foreground hover:bg-ink/6",
          )}
        >
          {ICONS[id]}
          <span className="truncate">{t(label)}</span>
        </button>
      ))}
    </div>
  );
}
