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

const isOwn = (reactions: readonly ReactionEntry[] | undefined, key: string): boolean =>
  reactions?.some((entry) => entry.mine && reactionKey(entry) === key) ?? false;

/** One tap on its way to the server. */
interface Turn {
  choice: ReactionChoice;
  /** What the tap was for. */
  isOn: boolean;
  /** The same reaction hasn't been tapped again since. */
  isWanted: boolean;
  /** Nothing else has changed the message's reactions since it was sent. */
  isLatest: boolean;
}

/** Requests under way, by message. */
const turns = new Map<string, Set<Turn>>();

const setOwn = (
  reactions: readonly ReactionEntry[] | undefined,
  choice: ReactionChoice,
  isOn: boolean,
): ReactionEntry[] =>
  isOwn(reactions, choice.key) === isOn ? [...(reactions ?? [])] : toggleReactionLocal(reactions, choice);

/** The server's list with what this user has tapped meanwhile: it would vanish until its own answer comes. */
export const withOwnTaps = (messageId: string, reactions: readonly ReactionEntry[]): ReactionEntry[] =>
  [...(turns.get(messageId) ?? [])]
    .filter(({ isWanted }) => isWanted)
    .reduce<ReactionEntry[]>((list, { choice, isOn }) => setOwn(list, choice, isOn), [...reactions]);

/**
 * Puts a reaction or takes it back: on the screen at once, then on the server. The whole reply counts only when
 * nothing else happened to the list meanwhile, since the live events bring everything in the right order.
 */
export async function sendReaction(
  messageId: string,
  choice: ReactionChoice,
  change: ChangeReactions,
): Promise<void> {
  const others = turns.get(messageId) ?? new Set();
  const turn: Turn = { choice, isOn: true, isWanted: true, isLatest: others.size === 0 };
  for (const other of others) {
    other.isLatest = false;
    if (other.choice.key === choice.key) other.isWanted = false;
  }
  turns.set(messageId, others.add(turn));
  let isTold = false;
  const stopListening = on("velk:reaction", ({ message_id }) => {
    isTold ||= message_id === messageId;
  });
  change((reactions) => {
    turn.isOn = !isOwn(reactions, choice.key);
    return toggleReactionLocal(reactions, choice);
  });
  /** Only this one: the others have answers of their own. */
  const settle = (isOn: boolean) => {
    if (turn.isWanted) change((reactions) => setOwn(reactions, choice, isOn));
  };
  try {
    const { reactions } = await api.reactToMessage(messageId, choice.key);
    if (!reactions) return;
    if (turn.isLatest && !isTold) change(() => reactions);
    else settle(isOwn(reactions, choice.key));
  } catch (error) {
    settle(!turn.isOn);
    toast.error((error instanceof Error && error.message) || translate("Не удалось поставить реакцию"));
  } finally {
    stopListening();
    others.delete(turn);
    if (others.size === 0) turns.delete(messageId);
  }
}
