/*
 * Shows a button that scrolls the feed to its newest message through the handle in `feed.current`.
 * It reads the view, the loader and the message list from their stores, so a change in one of them
 * redraws it. Before a feed is attached, a press does nothing.
 */
import type { WindowState } from "@/components/conversation/state";
import { WayDown } from "@/components/kit";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { loaderOf } from "@/stores/conversation";

/** The way down to the newest message, with what came there meanwhile. */
export function JumpButton({ state }: { state: WindowState }) {
  const t = useT();
  const { conversation, view, feed, chatId } = state;
  const isFar = useStore(view, ({ jumpDownVisible }) => jumpDownVisible);
  const missedBefore = useStore(view, ({ missedCount }) => missedCount);
  const behind = useStore(loaderOf(chatId).state, (loading) => loading.behind);
  const hasNewer = useStore(conversation.list, (list) => list?.hasNewer === true);
  // The two counts are added up: 2 missed and 3 behind give 5 in the label.
  const missed = missedBefore + behind;
  // A nonzero count keeps the button even near the end.
  if (!isFar && !hasNewer && missed === 0) return null;
  const label =
    missed > 0
      ? t("Новых сообщений: {n}. Вниз", { n: missed })
      : t(hasNewer ? "К последним сообщениям" : "Вниз");
  return (
    <div
      ref={standing.button}
      className="absolute right-4 bottom-[calc(var(--compose-h,5rem)+36px)] z-10 wide:bottom-14"
    >
      <WayDown
        label={label}
        missed={missed}
        onClick={() => feed.current?.scrollToBottom(true)}
        className="size-11"
      />
    </div>
  );
}
