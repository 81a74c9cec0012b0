import type { Chat, ChatParticipant } from "@/server/api/records";
import type { CallPerson } from "@/stores/calls";
import { isGroup } from "@/stores/chats";

/** Kinds of chats whose people are not offered. */
const NOT_OF_TWO = new Set(["saved", "ideabox", "channel", "secret", "system"]);

/** Who can be added to the call: first the people of its chat, then those the user writes to. Nobody twice. */
export function callCandidates(
  chats: readonly Chat[],
  callChatId: string | undefined,
  present: ReadonlySet<string>,
): CallPerson[] {
  const found = new Map<string, CallPerson>();
  const add = ({ id, username, avatar_url, is_bot }: ChatParticipant) => {
    if (present.has(id) || found.has(id) || is_bot) return;
    found.set(id, { id, name: username, avatarUrl: avatar_url });
  };
  for (const person of chats.find(({ id }) => id === callChatId)?.participants ?? []) add(person);
  for (const chat of chats) {
    if (isGroup(chat) || NOT_OF_TWO.has(chat.kind ?? "direct")) continue;
    for (const person of chat.participants ?? []) add(person);
  }
  return [...found.values()];
}
