import type { ChatParticipant } from "@/server/api/records";

const MOST_PEOPLE = 8;
/** "@" at the beginning or behind a blank, and what is typed of the name, right before the caret. */
const BEGUN = /(?:^|\s)@([^\s@]{0,32})$/;

export interface MentionHint {
  people: readonly ChatParticipant[];
  /** Which of them Enter takes. */
  chosen: number;
  /** What a choice replaces, from the "@" to the caret. */
  start: number;
  end: number;
}

/** Whom the letters before the caret may mean: first those whose name begins so, then those who have it inside. */
export function findMentionHint(
  text: string,
  caret: number,
  members: readonly ChatParticipant[],
): MentionHint | null {
  const typed = BEGUN.exec(text.slice(0, caret))?.[1]?.toLowerCase();
  if (typed === undefined) return null;
  const named = members.filter(({ username }) => username);
  const at = (member: ChatParticipant) => member.username.toLowerCase().indexOf(typed);
  const people = [
    ...named.filter((member) => at(member) === 0),
    ...named.filter((member) => at(member) > 0),
  ].slice(0, MOST_PEOPLE);
  return people.length > 0 ? { people, chosen: 0, start: caret - typed.length - 1, end: caret } : null;
}

/** The text with the name in place of what was typed of it, and the caret behind it. */
export function insertMention(
  text: string,
  { start, end }: Pick<MentionHint, "start" | "end">,
  username: string,
): { text: string; caret: number } {
  const name = `@${username} `;
  const rest = text.slice(end).replace(/^ /, "");
  return { text: text.slice(0, start) + name + rest, caret: start + name.length };
}
