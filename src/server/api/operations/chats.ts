/*
 * Describes the requests that create chats, manage groups and their members, and change a chat's
 * translation and wallpaper. Direct chats and groups share one creation request, built by
 * `createChat`; `createDirectChat` only gives it another failure text. When creation is refused
 * because the chat exists, the error carries that chat's id, so the caller can open it instead.
 */
import { DELETE, GET, operations, PATCH, POST, type Refusal } from "../operation";
import type { Chat, ChatParticipant, ChatTranslation } from "../records";

/** Who a change of the wallpaper is for: the whole chat, or the user alone. */
type WallpaperScope = "chat" | "me";

/**
 * Leaving a field out differs from null: JSON drops undefined but keeps null. `{ name: "Trip" }`
 * sends the name alone, while `{ avatarUrl: null }` sends `avatar_url: null`. Keep the two apart
 * when passing settings through.
 */
export interface GroupSettings {
  petLimit?: number | null;
  name?: string;
  avatarUrl?: string | null;
  notifySoundId?: string | null;
}

/** The chat is there already: the caller opens it. */
const orExists = ({ status, reply }: Refusal) =>
  status === 400 && String(reply.detail).includes("exists")
    ? { message: "exists", chatId: reply.chat_id as string }
    : {};

/**
 * `group` decides the kind of chat. Without it the body is `participants` alone, since spreading
 * undefined adds nothing. With `{ name: "Trip", avatarUrl: "" }` it gains `is_group: true` and the
 * name, while the empty avatar becomes undefined and drops out of the JSON, as null would. A 400
 * whose `detail` contains `exists` adds `chatId` to the error through `orExists`; any other
 * refusal adds nothing.
 */
const createChat = (participants: string[], group?: { name: string; avatarUrl?: string | null }) =>
  POST`/chats/`
    .json({
      participants,
      ...(group && { is_group: true, name: group.name, avatar_url: group.avatarUrl || undefined }),
    })
    .gives<Chat>()
    .readFirst()
    .or("Failed to create chat", "detail")
    .tells(orExists);

export const chats = operations({
  getChat: (id: string) => GET`/chats/${id}/`.gives<Chat>(),
  createChat,
  // One participant and no group make it a direct chat. The row is finished already, so this only
  // names the failure text anew, with `error` as a further key.
  createDirectChat: (userId: string) => createChat([userId]).or("Не удалось открыть чат", "detail", "error"),
  leaveChat: (id: string) => POST`/chats/${id}/leave/`.or("Failed to leave chat"),
  acceptChatRequest: (id: string) =>
    POST`/chats/${id}/accept_request/`.mayGive<Chat>().errorOr("Не получилось"),
  declineChatRequest: (id: string) => POST`/chats/${id}/decline_request/`.errorOr("Не получилось"),
  addChatParticipants: (id: string, userIds: string[]) =>
    POST`/chats/${id}/add_participants/`
      .json({ participants: userIds })
      .gives()
      .or("Не удалось добавить участников"),
  removeGroupMember: (id: string, userId: string) =>
    POST`/chats/${id}/remove_participant/`.json({ user_id: userId }).errorOr("Не получилось"),
  setGroupAdmin: (id: string, userId: string, rights: string[]) =>
    POST`/chats/${id}/set_admin/`
      .json({ user_id: userId, rights })
      .mayGive<Pick<ChatParticipant, "group_rights">>()
      .errorOr("Не получилось"),
  removeGroupAdmin: (id: string, userId: string) =>
    POST`/chats/${id}/remove_admin/`.json({ user_id: userId }).errorOr("Не получилось"),
  configureGroup: (id: string, { petLimit, name, avatarUrl, notifySoundId }: GroupSettings) =>
    POST`/chats/${id}/configure/`
      .json({ pet_limit: petLimit, name, avatar_url: avatarUrl, notify_sound_id: notifySoundId })
      .gives<Chat>()
      .errorOr("Не удалось сохранить группу"),
  getChatTranslate: (id: string) =>
    GET`/chats/${id}/translate/`.gives<ChatTranslation>().or("Не удалось получить настройки перевода"),
  setChatTranslate: (id: string, settings: { translate_out?: boolean; translate_in?: boolean }) =>
    PATCH`/chats/${id}/translate/`
      .json(settings)
      .gives<ChatTranslation>()
      .or("Не удалось сохранить настройки перевода"),
  // The picture goes as a form, since a Blob can't be put into JSON.
  setChatWallpaper: (id: string, file: Blob, scope: WallpaperScope) =>
    POST`/chats/${id}/wallpaper/`.form({ file, scope }).mayGive().errorOr("Не удалось поставить обои"),
  // `hide` becomes 1 or undefined, not 0 or false.
  clearChatWallpaper: (id: string, scope: WallpaperScope, hide = false) =>
    DELETE`/chats/${id}/wallpaper/`.ask({ scope, hide: hide ? 1 : undefined }).errorOr("Не вышло"),
});
