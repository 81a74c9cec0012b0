import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ReactionEntry, ReactionPick } from "@/server/api/records";
import { reactionKey } from "@/stores/settings";

/** What was tapped: the key is enough for a reaction that stands there already. */
export type ReactionChoice = Pick<ReactionPick, "key"> & Partial<ReactionPick>;

/** Changes the reactions of one message as they are by now, wherever it is kept. */
export type ChangeReactions = (
  change: (reactions: readonly ReactionEntry[] | undefined) => ReactionEntry[],
) => void;

/** The key of the reaction that a custom emoji is. */
export const customEmojiReactionKey = (stickerId: string): string => `ce:${stickerId}`;

/** The list with the user's own reaction put or taken back. */
export function toggleReactionLocal(
  reactions: readonly ReactionEntry[] | undefined,
  { key, emoji, custom }: ReactionChoice,
): ReactionEntry[] {
  const list = reactions ?? [];
  const known = list.find((entry) => reactionKey(entry) === key);
  if (!known) {
    const fresh = custom ? { emoji: emoji || "🙂", key, custom } : { emoji: key };
    return [...list, { ...fresh, count: 1, mine: true }];
  }
  const changed = { ...known, count: known.count + (known.mine ? -1 : 1), mine: !known.mine };
  return list.map((entry) => (entry === known ? changed : entry)).filter(({ count }) => count > 0);
}

interface Turn {
  /** Nothing else has changed the message's reactions since it was sent. */
  isLatest: boolean;
}
/** Requests under way, by message. */
const turns = new Map<string, Set<Turn>>();

/**
 * Puts a reaction or takes it back: on the screen at once, then on the server. The reply counts only when nothing
 * else happened to the list meanwhile, since the live events bring everything in the right order.
 */
export async function reactToMessage(
  messageId: string,
  choice: ReactionChoice,
  change: ChangeReactions,
): Promise<void> {
  const others = turns.get(messageId) ?? new Set();
  const turn: Turn = { isLatest: others.size === 0 };
  for (const other of others) other.isLatest = false;
  turns.set(messageId, others.add(turn));
  let isTold = false;
  const stopListening = on("velk:reaction", ({ message_id }) => {
    isTold ||= message_id === messageId;
  });

  change((reactions) => toggleReactionLocal(reactions, choice));
  try {
    const { reactions } = await api.reactToMessage(messageId, choice.key);
    if (reactions && turn.isLatest && !isTold) change(() => reactions);
  } catch (error) {
    // only this one goes back, and not when the server's own list has come: it never held it
    if (!isTold) change((reactions) => toggleReactionLocal(reactions, choice));
    toast.error((error instanceof Error && error.message) || translate("Не удалось поставить реакцию"));
  } finally {
    stopListening();
    others.delete(turn);
    if (others.size === 0) turns.delete(messageId);
  }
}
