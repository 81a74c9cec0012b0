/*
 * Lays out the header as a bar that takes its own room above the feed: back button, picture with
 * name and status, then the actions. The facts decide which parts appear, and the doors are the
 * handlers that they call; nothing is opened from here directly. The status and the buttons depend
 * on whether the chat has a peer, a group or neither.
 */
import { Ellipsis, Lock, Phone, UserPlus } from "lucide-react";
import type { ReactNode } from "react";
import { BackButton, classes, IconButton } from "@/components/kit";
import { useMinute } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { prepareCalls } from "@/stores/calls";
import { ChatPicture } from "./ChatPicture";
import { presenceOf, useActivityLine } from "./facts";
import type { HeaderProps } from "./Header";

const PICTURE_PX = 42;

/**
 * Activity comes first, then what kind of chat it is, then the peer's presence. Each early return
 * narrows what is left, so the order matters: after the check for a missing peer the last branch
 * can read its fields.
 */
function Status({ chatId, facts }: Pick<HeaderProps, "chatId" | "facts">) {
  const t = useT();
  const { peer, group, isSaved } = facts;
  const activity = useActivityLine(chatId, facts);
  useMinute(); // "5 minutes ago"
  const line = "block truncate text-small text-muted-foreground";
  // A bot's activity isn't shown, nor is any in a chat that has neither peer nor group; those go
  // on to the lines below.
  if (activity && !peer?.is_bot && (peer || group))
    return (
      <span className={line}>
        <span className="text-primary">{activity}</span>
        {peer && ` · @${peer.username}`}
      </span>
    );
  if (group) return <span className={line}>{t("Группа")}</span>;
  if (isSaved) return <span className={line}>{t("Сообщения для себя")}</span>;
  if (!peer) return null;
  // A bot has no presence here, only its username.
  return (
    <span className={line}>
      {!peer.is_bot && (
        <>
          <span className={peer.is_online ? "text-success" : undefined}>{presenceOf(peer)}</span>
          {" · "}
        </>
      )}
      @{peer.username}
    </span>
  );
}

/** The name with its picture: a button where it leads somewhere. */
function Title({ onOpen, tip, children }: { onOpen?: () => void; tip?: string; children: ReactNode }) {
  // Shared by both forms, so the name is laid out alike whether or not it can be pressed.
  const look = "flex min-w-0 flex-1 items-center gap-3 text-left";
  if (!onOpen) return <div className={look}>{children}</div>;
  return (
    <button
      type="button"
      title={tip}
      onClick={onOpen}
      className={classes(look, "press -my-1 -ml-2 rounded-card py-1 pl-2 hover:bg-surface-3")}
    >
      {children}
    </button>
  );
}

/** A bar above the feed. */
export function ClassicHeader({ chatId, title, facts, doors, onBack, isRequested }: HeaderProps) {
  const t = useT();
  const { peer, group, isDirect, isSecret } = facts;
  // False for saved messages and for a chat that isn't known yet: then the title is no button
  // either, and neither call nor menu is offered.
  const hasMenu = peer !== null || group !== null;
  // While a request is unanswered, adding people and calling are hidden, but the menu stays.
  // Calling also needs its door, which may be missing. Its preparation starts as soon as the
  // pointer enters the button, ahead of the click.
  return (
    <header className="relative z-10 shrink-0 border-b border-border bg-background pt-(--sat)">
      <div className="flex min-h-14 items-center gap-1 px-3 py-1.5 wide:min-h-21 wide:px-[clamp(0.75rem,2vw,1.5rem)]">
        {onBack && <BackButton onBack={onBack} />}
        <Title
          onOpen={peer ? doors.profile : group ? doors.group : undefined}
          tip={peer ? t("Профиль собеседника") : t("Настройки группы")}
        >
          <ChatPicture facts={facts} size={PICTURE_PX} />
          <span className="min-w-0 flex-1">
            <span className="flex items-center gap-1.5">
              {isSecret && <Lock size={15} role="img" aria-label={t("Секретный чат")} className="shrink-0" />}
              <h1 className="truncate text-row font-semibold wide:text-title">{title}</h1>
            </span>
            <Status chatId={chatId} facts={facts} />
          </span>
        </Title>
        {isDirect && !isRequested && (
          <IconButton label={t("Добавить участников")} onClick={doors.addPeople}>
            <UserPlus size={22} />
          </IconButton>
        )}
        {doors.call && hasMenu && !isRequested && (
          <IconButton label={t("Позвонить")} onPointerEnter={prepareCalls} onClick={doors.call}>
            <Phone size={21} />
          </IconButton>
        )}
        {hasMenu && (
          <IconButton label={t("Меню чата")} aria-haspopup="menu" onClick={doors.menu}>
            <Ellipsis size={22} />
          </IconButton>
        )}
      </div>
    </header>
  );
}
