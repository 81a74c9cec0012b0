import type { Chat, ChatKind, WallState } from "@/server/api/records";
import type { OpenChat } from "@/stores/chats";

/** Chats that have sections of their own: the list and the forward targets go without them. */
const OWN_SECTIONS: ReadonlySet<ChatKind | undefined> = new Set<ChatKind>(["saved", "ideabox"]);
export const withoutSections = (list: readonly Chat[]): readonly Chat[] =>
  list.filter(({ kind }) => !OWN_SECTIONS.has(kind));

/** The kind of an open chat. The opener may not know it, as with a notification: then its record tells. */
export const kindOf = (
  open: OpenChat,
  chat: Chat | undefined,
  wall: WallState | null,
): ChatKind | undefined => open.kind ?? chat?.kind ?? (wall?.id === open.id ? "wall" : undefined);
