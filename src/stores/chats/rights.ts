import type { Chat } from "@/server/api/records";
import { isGroup } from "./titles";

/** What the administrators of a group may do; the texts are translated where they are shown. */
export const GROUP_RIGHTS = [
  { key: "info", label: "Изменять группу", hint: "Название, фото, звук и питомцы" },
  { key: "add", label: "Добавлять участников", hint: "" },
  { key: "remove", label: "Удалять участников", hint: "Кроме владельца и других админов" },
  { key: "delete", label: "Удалять чужие сообщения", hint: "У всех участников" },
  { key: "admins", label: "Назначать админов", hint: "Только с теми правами, что есть у него самого" },
] as const;

export type GroupRight = (typeof GROUP_RIGHTS)[number]["key"];

const ALL: readonly GroupRight[] = GROUP_RIGHTS.map(({ key }) => key);
const isRight = (key: string): key is GroupRight => (ALL as readonly string[]).includes(key);

/** What this person may do in a group; nothing in other chats. */
export function groupRightsOf(chat: Chat | null | undefined, userId: string): readonly GroupRight[] {
  if (!chat || !isGroup(chat)) return [];
  const isOwner = userId !== "" && String(chat.creator ?? "") === userId;
  return isOwner ? ALL : (chat.my_rights ?? []).filter(isRight);
}
