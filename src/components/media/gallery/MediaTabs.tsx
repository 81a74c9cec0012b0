/*
 * Draws a sideways scrolling row of chips, one for each entry of MEDIA_TABS, and leaves the choice
 * to the caller; a count that is 0 or unknown isn't written.
 */
import { Chip, classes } from "@/components/kit";
import { translateInContext, useT } from "@/platform/i18n";
import { type ChatMediaTab, MEDIA_TABS } from "./tabs";

interface MediaTabsProps {
  chosen: ChatMediaTab;
  /** How much there is of each kind. */
  counts: Partial<Record<ChatMediaTab, number>>;
  /**
   * Also called for a tap on the tab already chosen, which the gallery uses to try again.
   */
  onChoose: (tab: ChatMediaTab) => void;
  className?: string;
}

export function MediaTabs({ chosen, counts, onChoose, className }: MediaTabsProps) {
  useT(); // draws the labels anew in another language
  return (
    <nav className={classes("flex shrink-0 gap-2 overflow-x-auto", className)}>
      {MEDIA_TABS.map(({ tab, label }) => (
        <Chip key={tab} chosen={tab === chosen} onClick={() => onChoose(tab)}>
          {translateInContext("media", label)}
          {counts[tab] ? <span className="figures opacity-80">{counts[tab]}</span> : null}
        </Chip>
      ))}
    </nav>
  );
}
