/*
 * A row of icon buttons, in the same order as the list below: packs, recent emoji, standard
 * groups. Each tab knows only a section name and hands it to `onJump`; the picker then looks for
 * the element whose `data-section` equals it. The names must therefore match on both sides.
 */
import { Smile } from "lucide-react";
import type { ReactNode } from "react";
import type { NotoPickerGroup } from "@/components/content/emoji";
import { MaskIcon } from "@/components/kit";
import { CustomEmoji } from "@/components/stickers/animated";
import { useT } from "@/platform/i18n";
import type { EmojiPack } from "@/stores/stickers";
import { turnSideways } from "../sideways";
import { EMOJI_GROUPS } from "./groups";
import { NotoEmojiImage } from "./NotoEmojiImage";

/**
 * Used both for the tab and for the `data-section` of the recent emoji, so the two can't drift
 * apart.
 */
export const RECENT_SECTION = "recent";

interface SectionTabsProps {
  packs: readonly EmojiPack[];
  hasRecent: boolean;
  groups: readonly NotoPickerGroup[];
  onJump: (section: string) => void;
}

/** Leads to each section of the list below. */
export function SectionTabs({ packs, hasRecent, groups, onJump }: SectionTabsProps) {
  const t = useT();
  // The section name is also the React key, so it has to be unique among packs, recent emoji and
  // groups together.
  const tab = (section: string, title: string, icon: ReactNode) => (
    <button
      key={section}
      type="button"
      title={title}
      aria-label={title}
      onClick={() => onJump(section)}
      className="press touch-area grid size-8 shrink-0 place-items-center rounded-[10px] text-muted-foreground hover:bg-ink/8"
    >
      {icon}
    </button>
  );
  // A pack is shown by its first emoji, and an empty one, where `first` is undefined, by a plain
  // smile.
  return (
    <nav
      ref={turnSideways}
      className="flex shrink-0 gap-0.5 overflow-x-auto overscroll-contain py-1 [scrollbar-width:none]"
    >
      {packs.map(({ id, name, items: [first] }) =>
        tab(
          id,
          name,
          first ? (
            <CustomEmoji
              url={first.file_url}
              repaint={first.repaint}
              loop={false}
              className="block size-5 object-contain"
            />
          ) : (
            <Smile size={20} />
          ),
        ),
      )}
      {hasRecent && tab(RECENT_SECTION, t("Недавние"), <MaskIcon name="stkRecent" size={20} />)}
      {groups.map(({ group }) =>
        tab(
          group,
          t(EMOJI_GROUPS[group].label),
          <NotoEmojiImage code={EMOJI_GROUPS[group].icon} className="size-5 opacity-70" />,
        ),
      )}
    </nav>
  );
}
