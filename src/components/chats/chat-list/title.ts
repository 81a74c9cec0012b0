import { translate } from "@/platform/i18n";
import type { Chat, ChatParticipant } from "@/server/api/records";

export const isGroupLike = (chat: Chat): boolean => chat.kind === "channel" || chat.is_group === true;

/** The members that stand for the chat: everybody but the user, or the user where nobody else is left. */
export function shownMembers(
  members: readonly ChatParticipant[],
  userId: string,
): readonly ChatParticipant[] {
  const others = members.filter(({ id }) => id !== userId);
  return others.length > 0 ? others : members;
}

export function chatTitle(chat: Chat, members: readonly ChatParticipant[], userId: string): string {
  if (chat.kind === "wall") return translate("Стена");
  // channels may carry is_group too
  if (chat.kind === "channel") return chat.name || translate("Канал");
  if (chat.is_group) return chat.name || translate("Группа");
  // messages of the service itself come from nobody
  if (chat.kind === "system" && chat.name) return chat.name;
  const shown = shownMembers(members, userId);
  if (shown.length === 0) return translate("Чат {id}...", { id: chat.id.slice(0, 8) });
  const names = shown.flatMap(({ username }) => username || []);
  return names.join(", ") || translate("Без названия");
}
