/*
 * Draws the fixed rows for the idea box, the wall, saved messages and music, each with its own
 * conditions for being shown. `SectionRows` decides by the user's settings, the handlers it was
 * given, the visible tabs and the query; `SectionRow` turns the result into a `RowFrame`. Rows
 * with a `section` can be swiped to hide them and have a menu, while the others only open.
 * Selection is read from the `openChat` store, not passed down.
 */
import { ChevronRight, EyeOff, Lightbulb } from "lucide-react";
import { memo, type ReactNode } from "react";
import { Avatar } from "@/components/kit";
import { useVisibleNavTabs } from "@/components/shell/nav";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { useStore } from "@/platform/store";
import type { NavTabId } from "@/server/api/records";
import { chatKindOf, type OpenChat, openChat } from "@/stores/chats";
import { useSections } from "@/stores/settings";
import { useSoftStyle } from "@/stores/theme";
import type { ChatListProps } from "./ChatList";
import { type RowSide, SECTION_LONG_PRESS_MS } from "./gestures";
import { type SectionKind, useList } from "./list-state";
import { CountBadge, capCount, IconTile, TabTile } from "./marks";
import { normalizeQuery } from "./order";
import { wallNote } from "./preview";
import { RowFrame } from "./RowFrame";
import { hideLabel, hideSection } from "./sections";

/** Pulled to the left only: there is nothing to pin. */
const LEFT: readonly RowSide[] = ["left"];
const NO_SIDES: readonly RowSide[] = [];
/** By width alone, unlike the rest of the layout: a low, broad window has a pointer more often than a finger. */
const SLIDES_BELOW_PX = 768;

interface SectionRowProps {
  id: string;
  picture: ReactNode;
  label: string;
  note: string;
  /**
   * 0, an empty string or no count gives the arrow in place of the badge. The text "0" would still
   * give a badge, since only the number 0 is falsy.
   */
  count?: number | string;
  /** Whether this is what is open. */
  isOpen?: (open: OpenChat) => boolean;
  /** The user can hide it. */
  section?: SectionKind;
  onOpen: () => void;
}

/**
 * A row without `section` gets no sides and no `onMenu`, so nothing offers to hide it. The
 * `section!` inside `actionAt` rests on this: the action is asked for only when a row is pulled to
 * a side. Give such a row a side, and the assertions no longer hold.
 */
function SectionRow({ id, picture, label, note, count, isOpen, section, onOpen }: SectionRowProps) {
  const t = useT();
  const list = useList();
  // False when no chat is open, and also for a row without `isOpen`, such as music: the optional
  // call gives undefined, which isn't `true`.
  const isSelected = useStore(openChat, (open) => open !== null && isOpen?.(open) === true);
  return (
    <RowFrame
      id={id}
      className="h-[max(--spacing(15),3rem)]"
      sides={section ? LEFT : NO_SIDES}
      canSlide={() => window.innerWidth < SLIDES_BELOW_PX}
      actionAt={() => ({
        label: hideLabel(section!),
        text: t("Скрыть"),
        icon: <EyeOff size={20} />,
        isDanger: false,
        onClick: () => void hideSection(list, section!),
      })}
      longPressMs={SECTION_LONG_PRESS_MS}
      onMenu={
        section &&
        (({ x, y, withKeyboard }) => list.menu.set({ kind: "section", section, x, y, withKeyboard }))
      }
      onOpen={onOpen}
      isSelected={isSelected}
    >
      {picture}
      <span className="min-w-0 flex-1">
        <span className="block truncate font-semibold">{label}</span>
        <span className="block truncate text-muted-foreground">{note}</span>
      </span>
      {count ? (
        <CountBadge count={count} />
      ) : (
        <ChevronRight size={18} className="shrink-0 text-subtle-foreground" />
      )}
    </RowFrame>
  );
}

interface SectionRowsProps
  extends Pick<
    ChatListProps,
    "ideabox" | "onOpenIdeabox" | "onOpenWall" | "onOpenSaved" | "savedChatId" | "wallNew"
  > {
  /**
   * Filters these rows by their labels, just as it does the chats by name.
   */
  query: string;
  /**
   * Switches the rows for saved messages and music from handlers to missing tabs, and lets the
   * wall appear without a handler.
   */
  isNarrow: boolean;
}

/** The fixed rows above the chats. On narrow screens the tabs below lead to most of them. */
export const SectionRows = memo(function SectionRows({
  query,
  isNarrow,
  ideabox,
  onOpenIdeabox,
  onOpenWall,
  onOpenSaved,
  savedChatId,
  wallNew = 0,
}: SectionRowsProps) {
  const t = useT();
  const sections = useSections();
  const tabs = useVisibleNavTabs(useSoftStyle());
  // Compares with the translated label, so the user finds a row by the word on the screen. A
  // normalized query of "сте" finds "Стена"; an empty one finds every label, since each string
  // includes the empty string.
  const isSought = (label: string) => t(label).toLowerCase().includes(normalizeQuery(query));
  // False on a wide screen whatever the tabs are. So the music row is for narrow screens alone,
  // and the wall there needs `onOpenWall`. On a narrow screen a tab that isn't visible brings its
  // row back, which keeps the section within reach.
  const isMissingTab = (id: NavTabId) => isNarrow && !tabs.some((tab) => tab.id === id);

  // Saved messages are the odd case: a narrow screen ignores `onOpenSaved` and goes to the page,
  // while a wide one shows the row only with that handler. The wall uses its handler at both
  // widths and goes to its page when there is none.
  return (
    <>
      {onOpenIdeabox && sections.ideabox && isSought("Долгий ящик") && (
        <SectionRow
          id="ideabox"
          picture={
            ideabox?.avatar_url ? (
              <Avatar id={ideabox.id} avatarUrl={ideabox.avatar_url} />
            ) : (
              <IconTile className="bg-accent-soft">
                <Lightbulb size={20} />
              </IconTile>
            )
          }
          label={t("Долгий ящик")}
          note={t("Идеи и предложения разработчику")}
          count={capCount(ideabox?.unread ?? 0)}
          isOpen={({ id }) => id === ideabox?.id}
          section="ideabox"
          onOpen={onOpenIdeabox}
        />
      )}
      {sections.wall && (onOpenWall || isMissingTab("wall")) && isSought("Стена") && (
        <SectionRow
          id="wall"
          picture={<TabTile id="wall" />}
          label={t("Стена")}
          note={wallNote(wallNew)}
          count={wallNew}
          isOpen={({ id, kind }) => (kind ?? chatKindOf(id)) === "wall"}
          section="wall"
          onOpen={onOpenWall ?? (() => navigate("/wall"))}
        />
      )}
      {(isNarrow ? isMissingTab("saved") : onOpenSaved) && isSought("Избранное") && (
        <SectionRow
          id="saved"
          picture={<TabTile id="saved" />}
          label={t("Избранное")}
          note={t("Сообщения для себя")}
          isOpen={({ id }) => id === savedChatId}
          onOpen={(!isNarrow && onOpenSaved) || (() => navigate("/saved"))}
        />
      )}
      {isMissingTab("music") && isSought("Музыка") && (
        <SectionRow
          id="music"
          picture={<TabTile id="music" />}
          label={t("Музыка")}
          note={t("Плейлисты и эфиры")}
          onOpen={() => navigate("/music")}
        />
      )}
    </>
  );
});
