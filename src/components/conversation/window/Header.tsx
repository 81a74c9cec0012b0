/*
 * Draws the top of a chat window from the chat's id and title alone: it looks up the chat, its
 * peer and the current activity through store hooks, then settles on one status line and one
 * picture. Both are built once and placed in either of two layouts, chosen by the screen's width.
 * Only the narrow layout lies over the feed, so only there is the element handed to the height
 * hook.
 */
import { Bookmark, Users } from "lucide-react";
import { useState } from "react";
import { Avatar, BackButton, useGlassHeaderHeight } from "@/components/kit";
import { plural, useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { activityText, useChatActivity } from "@/stores/activity";
import { isGroup, peerOf } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";

export interface HeaderProps {
  chatId: string;
  title: string;
  onBack?: () => void;
}

/** Glass with a pill on narrow screens, a bar beside the list. */
export function Header({ chatId, title, onBack }: HeaderProps) {
  const t = useT();
  const isNarrow = useNarrowScreen();
  // Held in state rather than in a ref object, so that mounting the element renders again and the
  // hook below receives it. The wide layout sets no ref.
  const [header, setHeader] = useState<HTMLElement | null>(null);
  useGlassHeaderHeight(header, isNarrow);
  const chat = useChat(chatId);
  const peer = peerOf(chat, useOwnId());
  // Null also while the chat isn't known yet, so below that case gets the Bookmark sign and not
  // Users.
  const group = chat && isGroup(chat) ? chat : null;
  const activity = activityText(useChatActivity(chatId), group !== null);
  const members = group?.participants?.length;
  // The first that applies wins: a running activity hides "online", which in turn hides the number
  // of members.
  const status =
    activity ||
    (peer?.is_online && t("в сети")) ||
    (members && plural(members, "{n} участник", "{n} участника", "{n} участников"));

  const pictured = peer ?? chat;
  const Sign = group ? Users : Bookmark;
  // A peer gets an Avatar even without a picture address; any other chat needs one, or it falls
  // back to the sign.
  const picture =
    peer || pictured?.avatar_url ? (
      <Avatar id={pictured?.id} avatarUrl={pictured?.avatar_url} className="size-11" />
    ) : (
      <span className="grid size-11 shrink-0 place-items-center rounded-avatar bg-surface-4">
        <Sign size={20} />
      </span>
    );
  const words = (
    <>
      <h1 className="truncate text-row font-semibold wide:text-title">{title}</h1>
      {status && <p className="truncate text-small text-primary">{status}</p>}
    </>
  );
  if (!isNarrow) {
    return (
      <header className="flex h-21 shrink-0 items-center gap-3 border-b border-border bg-background px-6">
        {onBack && <BackButton onBack={onBack} />}
        {picture}
        <div className="min-w-0 flex-1">{words}</div>
      </header>
    );
  }
  return (
    <header ref={setHeader} className="bar absolute inset-x-0 top-0 z-10 pt-(--sat)">
      <div className="flex items-center justify-between gap-3 px-4 py-2">
        {onBack ? <BackButton onBack={onBack} /> : <span className="w-11" />}
        <div className="lift-1 flex min-h-11 min-w-0 flex-col justify-center rounded-pill bg-card px-5 text-center">
          {words}
        </div>
        {picture}
      </div>
    </header>
  );
}
