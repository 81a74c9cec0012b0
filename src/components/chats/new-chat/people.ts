import type { Chat, ChatParticipant, PersonHit } from "@/server/api/records";

/** As much of somebody as a list of people shows: a member of a chat or a person found. */
export type Person = Pick<PersonHit, "id" | "username" | "avatar_url" | "is_bot">;

const isDirect = ({ is_group, kind }: Chat): boolean => !is_group && (!kind || kind === "direct");

/** "@anna" means the person called anna. */
export const withoutAt = (text: string): string => text.trim().replace(/^@/, "");

/** The people found that the user has no direct chat with yet. */
export function strangersAmong(
  found: readonly PersonHit[],
  userId: string,
  chats: readonly Chat[],
): readonly PersonHit[] {
  if (found.length === 0) return found;
  const known = new Set([userId]);
  for (const chat of chats) {
    if (isDirect(chat)) for (const { id } of chat.participants ?? []) known.add(id);
  }
  return found.filter(({ id }) => !known.has(id));
}

const lastUse = (chat: Chat): string => chat.last_message_at || chat.created_at || "";

/** Whom the user writes with, latest first: the people one most likely wants in a group. */
export function groupCandidates(
  chats: readonly Chat[],
  participantsOf: (chat: Chat) => readonly ChatParticipant[],
  userId: string,
): readonly Person[] {
  const people = new Map<string, Person>();
  const latestFirst = chats
    .filter(isDirect)
    .sort((a, b) => Number(lastUse(a) < lastUse(b)) - Number(lastUse(a) > lastUse(b)));
  for (const person of latestFirst.flatMap(participantsOf)) {
    if (person.id !== userId && !person.is_bot && !people.has(person.id)) people.set(person.id, person);
  }
  return [...people.values()];
}

/** The candidates that the text fits, then everybody else it found. */
export function choosablePeople(
  candidates: readonly Person[],
  found: readonly Person[],
  text: string,
  userId: string,
): readonly Person[] {
  const wanted = withoutAt(text).toLowerCase();
  const taken = new Set([userId, ...candidates.map(({ id }) => id)]);
  return [
    ...candidates.filter(({ username }) => username?.toLowerCase().includes(wanted)),
    ...found.filter(({ id }) => !taken.has(id)),
  ];
}
