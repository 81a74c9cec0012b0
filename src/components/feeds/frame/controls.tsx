import { ChevronDown, Plus } from "lucide-react";
import { useState } from "react";
import { Badge, Button, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { wallState } from "@/stores/chats";
import { type Feed, undoRemoval, waitingRemoval } from "@/stores/feeds";
import type { FeedState } from "./state";

const MOST_SHOWN = 99;

/** The way down to the newest post, with how many came there meanwhile. */
export function JumpButton({ state: { place } }: { state: FeedState }) {
  const t = useT();
  const { isAtEnd, missed } = useStore(place.view);
  if (isAtEnd) return null;
  return (
    <span className="relative">
      <IconButton
        label={missed > 0 ? t("Пропущено постов: {n}. Вниз", { n: missed }) : t("Вниз")}
        variant="pill"
        onClick={place.jumpToEnd}
        className="size-12"
      >
        <ChevronDown size={22} />
      </IconButton>
      {missed > 0 && (
        <Badge aria-hidden="true" className="pointer-events-none absolute -top-2 right-0">
          {missed > MOST_SHOWN ? `${MOST_SHOWN}+` : missed}
        </Badge>
      )}
    </span>
  );
}

/** In the same place, where there is nothing more to go down to. */
export function NewPostButton({ state: { place, desk } }: { state: FeedState }) {
  const t = useT();
  const { isAtEnd } = useStore(place.view);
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
export function UndoBar({ feed }: { feed: Feed }) {
  const t = useT();
  const removal = useStore(waitingRemoval);
  if (removal?.feed !== feed) return null;
  return (
    <div
      role="status"
      className="plate-raised pointer-events-auto flex min-h-12 min-w-0 items-center gap-3 py-1.5 pr-2 pl-5 text-row"
    >
      <span className="min-w-0 flex-1">
        {t(removal.hasComments ? "Пост удалён вместе с комментариями" : "Пост удалён")}
      </span>
      <Button size="small" variant="ghost" onClick={undoRemoval} className="text-primary">
        {t("Отменить")}
      </Button>
    </div>
  );
}

export function SubscribeBar({ feed }: { feed: Feed }) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const subscribe = async () => {
    setBusy(true);
    // whoever is refused gets an answer, too, but not the channel's
    const reply = await api.subscribeChannel(feed.chatId).catch(() => null);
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
