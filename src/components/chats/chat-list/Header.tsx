/*
 * Draws the top of the chat list in one of two layouts: a glass bar with title and edit button, or
 * a plain bar with the user's profile, translator and settings. Search field and filter buttons
 * follow in both. Query, filter and edit mode belong to the parent: the header shows the values it
 * is given and reports changes through callbacks. Actions that leave the list are looked up in the
 * list state at the time of the click.
 */
import { Languages, Settings } from "lucide-react";
import { type KeyboardEvent, memo, type RefObject, useLayoutEffect } from "react";
import { NewChatButton } from "@/components/chats/new-chat";
import { Avatar, classes, IconButton, SearchField, useGlassHeaderHeight } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { openTranslator } from "@/components/shell/translator";
import { UpdateBanner } from "@/components/shell/updates";
import { publishHeader } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { ProfileRecord } from "@/server/api/records";
import { useList } from "./list-state";
import { capCount } from "./marks";
import { type ChatFilter, isUnread } from "./order";

/**
 * Buttons appear in this order. The labels are passed through the translation function when drawn,
 * since no language is at hand out here.
 */
const FILTERS: ReadonlyArray<{ filter: ChatFilter; label: string }> = [
  { filter: "all", label: "Все" },
  { filter: "unread", label: "Непрочитанные" },
  { filter: "channels", label: "Каналы" },
];

function OwnProfile({ profile, onOpen }: { profile: ProfileRecord | null; onOpen: () => void }) {
  const t = useT();
  // Hiding the online state wins over the aura text. While the profile loads there is neither, and
  // the second line is left out.
  const state = profile?.hide_online ? t("Скрыт") : profile?.aura_text;
  return (
    <button
      type="button"
      title={t("Профиль")}
      onClick={onOpen}
      className="press flex min-w-0 flex-1 items-center gap-3 rounded-card px-2 py-1 text-left hover:bg-surface-3"
    >
      <AuraAvatar active={profile !== null && !profile.hide_online} owner={profile} size={40}>
        <Avatar id={profile?.id} avatarUrl={profile?.avatar_url} />
      </AuraAvatar>
      <span className="min-w-0">
        <span className="block truncate font-semibold">{profile?.username ?? t("Загрузка…")}</span>
        {state && <span className="block truncate text-small text-muted-foreground">{state}</span>}
      </span>
    </button>
  );
}

/** A part of its own: it changes with the messages that come, and nothing else up here does. */
function UnreadChats() {
  // Counts all of the user's chats, whatever filter or search is active. The store yields just the
  // number: a new message in a chat that was unread before leaves it as it was.
  const count = useStore(useList().chats, (chats) => chats.filter(isUnread).length);
  return count > 0 && <span className="figures text-tiny opacity-80">{capCount(count)}</span>;
}

export interface HeaderProps {
  element: RefObject<HTMLElement | null>;
  profile: ProfileRecord | null;
  username: string | undefined;
  /** The narrow screen's soft look: glass over the list, with an edit mode. */
  isGlass: boolean;
  isNarrow: boolean;
  isEditing: boolean;
  onEdit: (isEditing: boolean) => void;
  query: string;
  onQuery: (query: string) => void;
  filter: ChatFilter;
  onFilter: (filter: ChatFilter) => void;
}

/**
 * For memo to have an effect the parent must hand in callbacks that keep their identity, as it
 * does for search, filter and edit mode.
 */
export const Header = memo(function Header(props: HeaderProps) {
  const { element, profile, isGlass, isEditing, filter } = props;
  const t = useT();
  const list = useList();
  // Reads list.page when clicked, so it reaches the newest callback even if the header wasn't
  // drawn again since.
  const openProfile = () => list.page.onOpenProfile();
  // The ref is set before layout effects run, hence the assertion. What publishHeader returns
  // serves as the effect's cleanup.
  useLayoutEffect(() => publishHeader(element.current!, true), [element]);
  useGlassHeaderHeight(element, isGlass);
  // With text in the field, Escape clears it and is marked as handled. With an empty field the key
  // is left untouched, so it can still serve something further out.
  const clearOnEscape = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || !props.query) return;
    event.preventDefault();
    props.onQuery("");
  };
  // Built once and placed in whichever layout is drawn. The small wrapper functions look up
  // list.page at each call and don't hold on to callbacks from this render.
  const newChat = (
    <NewChatButton
      userId={list.userId}
      username={props.username}
      chats={list.chats}
      participantsOf={list.members.of}
      onSelectChat={(...chat) => list.page.onSelectChat(...chat)}
      onChatCreated={() => list.page.onChatCreated()}
    />
  );
  // The glass layout leaves out the profile, translator, settings and the unread count. It is
  // positioned over the list and takes no room of its own, whereas the plain one pushes the list
  // down.
  return (
    <header
      ref={element}
      className={classes(
        "z-10 shrink-0 px-4 pt-(--sat) pb-2",
        isGlass ? "bar absolute inset-x-0 top-0" : "relative bg-background",
      )}
    >
      {isGlass ? (
        <div className="grid min-h-[54px] grid-cols-[1fr_auto_1fr] items-center pt-3.5">
          <button
            type="button"
            aria-pressed={isEditing}
            onClick={() => props.onEdit(!isEditing)}
            className="press touch-area -ml-1 justify-self-start rounded-pill px-1 font-semibold text-primary"
          >
            {isEditing ? t("Готово") : t("Изм.")}
          </button>
          <h1 className="text-title font-semibold">{t("Чаты")}</h1>
          <span className="justify-self-end">{newChat}</span>
        </div>
      ) : (
        <div className="-mx-2 flex min-h-19 items-center pt-2">
          <OwnProfile profile={profile} onOpen={openProfile} />
          <IconButton label={t("Переводчик")} onClick={() => openTranslator()}>
            <Languages size={20} />
          </IconButton>
          <IconButton label={t("Настройки")} onClick={openProfile}>
            <Settings size={20} />
          </IconButton>
          {newChat}
        </div>
      )}
      <SearchField
        value={props.query}
        onValueChange={props.onQuery}
        onKeyDown={clearOnEscape}
        placeholder={t("Поиск чатов, людей и сообщений")}
        aria-label={t("Поиск чатов, людей и сообщений")}
      />
      <div className="-mx-4 flex gap-2 overflow-x-auto px-4 pt-2 pb-1 [scrollbar-width:none]">
        {FILTERS.map(({ filter: own, label }) => (
          <button
            key={own}
            type="button"
            aria-pressed={filter === own}
            onClick={() => props.onFilter(own)}
            className={classes(
              "press touch-area flex min-h-8 shrink-0 items-center gap-1.5 rounded-control px-3.5 text-small font-medium",
              filter === own
                ? "bg-primary text-primary-foreground"
                : "bg-surface-4 text-foreground hover:bg-surface-4/75",
            )}
          >
            {t(label)}
            {own === "unread" && !isGlass && <UnreadChats />}
          </button>
        ))}
      </div>
      {props.isNarrow && <UpdateBanner rounded />}
    </header>
  );
});
