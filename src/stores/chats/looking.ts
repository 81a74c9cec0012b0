import { after, Cleanup } from "@/platform/cleanup";
import { isAppFocused, onAppFocusChange } from "@/server/socket";
import { toTimestamp } from "./merging";
import { latestReportOf, latestSummaries } from "./reports";
import { findChat } from "./state";

/** A chat that is in front for less than this after a return hasn't been looked at. */
const LOOKED_AFTER_MS = 600;

/** The newest message that somebody has seen in a chat. */
interface LastSeen {
  id: string | undefined;
  /** Its time in ms. */
  at: number;
}

const newestIn = (chatId: string): LastSeen => ({
  id: latestSummaries().get(chatId)?.id,
  at: Math.max(toTimestamp(findChat(chatId)?.last_message_at), toTimestamp(latestReportOf(chatId))),
});

/**
 * Follows whether the user looks at the open chat. It stays open while they are elsewhere, and they may come back for
 * another one: what came meanwhile hasn't been seen.
 */
export function watchLooks(chatId: string) {
  let beforeLeaving: LastSeen | null = null;
  let stopWaiting = () => {};
  const cleanup = new Cleanup();
  cleanup.add(() => stopWaiting());
  cleanup.add(
    onAppFocusChange(() => {
      stopWaiting();
      if (!isAppFocused()) beforeLeaving ??= newestIn(chatId);
      else
        stopWaiting = after(LOOKED_AFTER_MS, () => {
          beforeLeaving = null;
        });
    }),
  );
  return {
    chatId,
    /** What was seen last, and whether more may have come that nobody has looked at. */
    look: () => ({ lastSeen: beforeLeaving ?? newestIn(chatId), mayHaveMore: beforeLeaving !== null }),
    stop: () => cleanup.run(),
  };
}
