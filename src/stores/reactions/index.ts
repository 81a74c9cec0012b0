import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ReactionEntry, ReactionPick } from "@/server/api/records";
import { reactionKey } from "@/stores/settings";

/** The tapped reaction. Its key is enough for one that the message has already. */
export type ReactionChoice = Pick<ReactionPick, "key"> & Partial<ReactionPick>;

/** Changes the reactions that one message has now, in whatever store it is kept. */
type ChangeReactions = (change: (reactions: readonly ReactionEntry[] | undefined) => ReactionEntry[]) => void;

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

/** What the user wants of one reaction, until the server has agreed. */
interface Wish {
  choice: ReactionChoice;
  isOn: boolean;
  /** Whether the reaction is there by the server's last word. */
  isKept: boolean;
  /** How often it was tapped meanwhile. */
  taps: number;
  /** Requests under way. */
  requests: number;
}

interface Talk {
  /** By the reaction's key. */
  wishes: Map<string, Wish>;
  taps: number;
}

/** Messages whose reactions are being sent, by message id. */
const talks = new Map<string, Talk>();

const setOwn = (
  reactions: readonly ReactionEntry[] | undefined,
  choice: ReactionChoice,
  isOn: boolean,
): ReactionEntry[] =>
  isOwn(reactions, choice.key) === isOn ? [...(reactions ?? [])] : toggleReactionLocal(reactions, choice);

/** The server's list with the user's own taps laid over it, which would vanish until they are answered. */
export function withOwnTaps(messageId: string, reactions: readonly ReactionEntry[]): ReactionEntry[] {
  const wishes = [...(talks.get(messageId)?.wishes.values() ?? [])];
  for (const wish of wishes) wish.isKept = isOwn(reactions, wish.choice.key);
  return wishes.reduce<ReactionEntry[]>(
    (list, { choice, isOn }) => setOwn(list, choice, isOn),
    [...reactions],
  );
}

/** Sends one tap; each one puts the reaction or takes it back. */
async function tellServer(messageId: string, wish: Wish): Promise<ReactionEntry[] | undefined> {
  const tap = wish.taps;
  const { reactions } = await api.reactToMessage(messageId, wish.choice.key);
  if (wish.taps === tap) wish.isKept = reactions ? isOwn(reactions, wish.choice.key) : wish.isOn;
  return reactions;
}

/**
 * Puts a reaction or takes it back: on the screen at once, then on the server. The whole reply counts only when
 * nothing else happened to the list meanwhile, since the live events bring everything in the right order.
 */
export async function sendReaction(
  messageId: string,
  choice: ReactionChoice,
  change: ChangeReactions,
): Promise<void> {
  const talk = talks.get(messageId) ?? { wishes: new Map<string, Wish>(), taps: 0 };
  talks.set(messageId, talk);
  const { wishes } = talk;
  const isAlone = wishes.size === 0;
  const wish = wishes.get(choice.key) ?? { choice, isOn: true, isKept: false, taps: 0, requests: 0 };
  change((reactions) => {
    wish.isOn = !isOwn(reactions, choice.key);
    if (wish.taps === 0) wish.isKept = !wish.isOn;
    return toggleReactionLocal(reactions, choice);
  });
  wishes.set(choice.key, wish);
  wish.taps += 1;
  wish.requests += 1;
  talk.taps += 1;
  const { taps } = talk;
  let isTold = false;
  const stopListening = on("velk:reaction", ({ message_id }) => {
    isTold ||= message_id === messageId;
  });
  let reply: ReactionEntry[] | undefined;
  let failure: unknown;
  try {
    reply = await tellServer(messageId, wish);
    // each request toggles the reaction: one that the network repeated has undone itself, and is sent once more
    if (wish.taps === 1 && wish.isKept !== wish.isOn) reply = await tellServer(messageId, wish);
  } catch (error) {
    failure = error;
  }
  stopListening();
  wish.requests -= 1;
  if (wish.requests > 0) return; // tapped again: that answer decides
  wishes.delete(choice.key);
  if (wishes.size === 0) talks.delete(messageId);

  if (reply && isAlone && talk.taps === taps && !isTold) change(() => reply);
  else change((reactions) => setOwn(reactions, choice, wish.isKept));
  // no error when a live event has brought the wanted state: only the answer was lost
  if (failure && wish.isKept !== wish.isOn) {
    toast.error((failure instanceof Error && failure.message) || translate("Не удалось поставить реакцию"));
  }
}
