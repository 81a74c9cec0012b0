import type { Post } from "@/server/api/records";
import { reactionKey } from "@/stores/settings";
import type { Feed } from "./types";

/** Under this name the place is kept where somebody stopped reading a feed. */
export const feedPositionKey = ({ isWall, chatId }: Pick<Feed, "isWall" | "chatId">): string =>
  isWall ? "wall" : `channel:${chatId}`;

/** Held posts that the newest page should name and doesn't: they exist no more, or not for this reader. */
export function findVanished(known: readonly Post[], page: readonly Post[], hasOlder: boolean): string[] {
  const [oldest] = page;
  const there = new Set(page.map(({ id }) => id));
  // an empty page of a feed without older posts means an empty feed
  if (!oldest && hasOlder) return [];
  const from = hasOlder && oldest ? oldest.created_at : "";
  return known.flatMap(({ id, created_at }) => (created_at >= from && !there.has(id) ? [id] : []));
}

const votedIn = ({ poll }: Post): string => String(poll?.voted);
const ownReactionsIn = ({ reactions = [] }: Post): string =>
  String(reactions.flatMap((reaction) => (reaction.mine ? [reactionKey(reaction)] : [])));

/** An answer's post with the own vote and reactions of now, where they have changed since it was asked for. */
export function keepOwnChoices(answer: Post, asked: Post | undefined, now: Post | undefined): Post {
  if (!asked || !now) return answer;
  // an answer that knows the choice is as new, and counts those of others, too
  const isOld = (choiceIn: (post: Post) => string) =>
    [asked, answer].every((post) => choiceIn(post) !== choiceIn(now));
  return {
    ...answer,
    ...(isOld(votedIn) && { poll: now.poll }),
    ...(isOld(ownReactionsIn) && { reactions: now.reactions }),
  };
}

/** On the Wall people under age, or who didn't ask for more, see what is marked as fit for everybody. */
export const passesContentFilter = (
  post: Post,
  { isWall, allowsAdult, ownId }: { isWall: boolean; allowsAdult: boolean; ownId: string },
): boolean => !isWall || allowsAdult || post.wall_safe === true || post.sender?.id === ownId;
