import type { WindowState } from "@/components/conversation/state";
import "./bars.css";
import { Trash2 } from "lucide-react";
import { useEffect } from "react";
import { Button } from "@/components/kit";
import { prefetchDeleteAnimations } from "@/components/media/vanishing";
import { after } from "@/platform/cleanup";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { finishDelete, pendingDelete, undoDelete } from "@/stores/conversation";
import { countRows, rowsInOrder } from "../doing/reading";
import { prefetchMenu } from "../overlays";
import { followDeletions } from "./vanishing";

/** Fetched only later: these downloads would slow down the chat that opens. */
const PREFETCH_DELAY_MS = 2000;

/** Animates deleted messages out of the feed, and lets the user undo the last deletion. */
export function Deletions({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const { chatId } = state;
  useEffect(() => followDeletions(state), [state]);
  useEffect(() => {
    if (!isActive) return;
    const stopWaiting = after(PREFETCH_DELAY_MS, () => {
      prefetchMenu();
      prefetchDeleteAnimations();
    });
    return () => {
      stopWaiting();
      // leaving the chat ends the time to undo
      if (pendingDelete.get()?.chatId === chatId) finishDelete();
    };
  }, [isActive, chatId]);

  const pending = useStore(pendingDelete, (held) => (held?.chatId === chatId ? held : null));
  if (!pending) return null;
  const count = countRows(rowsInOrder(state, pending.keys));
  return (
    <div
      ref={standing.bar}
      role="status"
      className="lift-2 absolute inset-x-3 bottom-[calc(var(--compose-h,0px)+0.75rem)] z-10 mx-auto flex w-fit max-w-[calc(100%_-_--spacing(6))] items-center gap-3 overflow-hidden rounded-pill bg-card py-1 pr-1.5 pl-4 text-row text-card-foreground starting:translate-y-2 starting:opacity-0"
    >
      <Trash2 size={18} className="shrink-0 text-muted-foreground" />
      <span className="truncate">
        {count <= 1 ? t("Сообщение удалено") : t("Удалено сообщений: {n}", { n: count })}
      </span>
      <Button size="small" variant="secondary" onClick={undoDelete}>
        {t("Отменить")}
      </Button>
      {/* the time left to undo, at the lower edge; the key restarts it for a new deletion */}
      <span
        key={pending.keys[0]}
        aria-hidden
        className="undo-time absolute inset-x-0 bottom-0 h-0.5 origin-left bg-primary"
      />
    </div>
  );
}
