/*
 * Holds the controls around the posts: the way down, the button for a new post, the bar that
 * undoes a deletion and the one for subscribing. The first two read `isAtEnd` from the same
 * `position.view` with opposite conditions, so they are never shown together. The undo bar follows
 * `pendingDelete`, which is shared between chats, and the subscribe bar writes the server's answer
 * into the feed.
 */
import { Plus, Trash2 } from "lucide-react";
import { useState } from "react";
import { Button, IconButton, WayDown } from "@/components/kit";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Post } from "@/server/api/records";
import { wallState } from "@/stores/chats";
import { pendingDelete, undoDelete } from "@/stores/conversation";
import type { Feed } from "@/stores/feeds";
import type { FeedState } from "./state";

/** The way down to the newest post, with how many came there meanwhile. */
export function JumpButton({ state: { position } }: { state: FeedState }) {
  const t = useT();
  // With `missed` at 3 the label names the number; at 0 it speaks only of the way down.
  const { isAtEnd, missed } = useStore(position.view);
  if (isAtEnd) return null;
  return (
    <span ref={standing.button} className="relative">
      <WayDown
        label={missed > 0 ? t("Пропущено постов: {n}. Вниз", { n: missed }) : t("Вниз")}
        missed={missed}
        onClick={position.jumpToBottom}
        className="size-12"
      />
    </span>
  );
}

/** Takes the place of `JumpButton` while the view is at the end. */
export function NewPostButton({ state: { position, desk } }: { state: FeedState }) {
  const t = useT();
  const { isAtEnd } = useStore(position.view);
  // The button waits for the Wall's state to be there, even if the view already stands at the end.
  const isKnown = useStore(wallState, (wall) => wall !== null);
  if (!isAtEnd || !isKnown) return null;
  return (
    <IconButton
      label={t("Новый пост")}
      variant="primary"
      onClick={() => desk.isSheetOpen.set(true)}
      className="lift-2 size-14"
    >
      <Plus size={26} />
    </IconButton>
  );
}

/** While a deletion can be taken back. */
export function UndoBar({ feed: { chatId, posts } }: { feed: Feed }) {
  const t = useT();
  // A deletion in another chat counts as none, so its bar doesn't appear over this feed.
  const pending = useStore(pendingDelete, (held) => (held?.chatId === chatId ? held : null));
  if (!pending) return null;
  const byKey = posts.list.get()?.byKey;
  // One post with comments is enough to change the words for a whole album. A key that the list
  // doesn't hold, or a count of 0, counts as no comments.
  const hasComments = pending.keys.some((key) => (byKey?.get(key) as Post | undefined)?.comments_count);
  return (
    <div
      role="status"
      className="lift-2 flex w-fit max-w-full items-center gap-3 rounded-pill bg-card py-1 pr-1.5 pl-4 text-row text-card-foreground transition-[opacity,translate] starting:translate-y-2 starting:opacity-0"
    >
      <Trash2 size={18} aria-hidden className="shrink-0 text-muted-foreground" />
      <span>{t(hasComments ? "Пост удалён вместе с комментариями" : "Пост удалён")}</span>
      <Button size="small" variant="secondary" onClick={undoDelete}>
        {t("Отменить")}
      </Button>
    </div>
  );
}

export function SubscribeBar({ feed }: { feed: Feed }) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const subscribe = async () => {
    // Disables the button while the request runs, so that a second press doesn't send another one.
    setBusy(true);
    // a refusal may also come as a successful answer without a channel
    const reply = await api.subscribeChannel(feed.chatId).catch(() => null);
    // Reached after a failure as well, because `catch` has turned the error into null. An error
    // and an answer without an id therefore end in the same toast, and the button can be pressed
    // again.
    setBusy(false);
    if (reply?.id) feed.patchChannel(reply);
    else toast.error(t("Не удалось подписаться"));
  };
  return (
    <div className="bar absolute inset-x-0 bottom-0 z-10 px-4 pt-3 pb-[calc(var(--sab)+0.75rem)]">
      <Button onClick={subscribe} disabled={isBusy} className="mx-auto flex w-full max-w-100">
        {t("Подписаться")}
      </Button>
    </div>
  );
}
