import { ListReader } from "../list-reader";
import { DELETE, GET, operations, PATCH, POST, type Refusal, refusalOf, send } from "../operation";
import type { Chat, ChatParticipant, ChatTranslation, MuteSpan, MuteState } from "../records";
import { sharePeople } from "../shared-people";

/** Who a change of the wallpaper is for: the whole chat, or the user alone. */
type WallpaperScope = "chat" | "me";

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

const table = operations({
  getChat: (id: string) => GET`/chats/${id}/`.gives<Chat>(),
  getChatParticipants: (id: string) =>
    GET`/chats/${id}/participants/`.gives<ChatParticipant[]>().or("Failed to get chat participants"),
  createChat,
  createDirectChat: (userId: string) => createChat([userId]).or("Не удалось открыть чат", "detail", "error"),
  getSavedChat: () => GET`/chats/saved/`.gives<Chat>().or("Не удалось открыть Избранное"),
  deleteChat: (id: string) => DELETE`/chats/${id}/`.or("Failed to delete chat"),
  leaveChat: (id: string) => POST`/chats/${id}/leave/`.or("Failed to leave chat"),
  muteChat: (id: string, span: MuteSpan) =>
    POST`/chats/${id}/mute/`.json({ for: span }).gives<MuteState>().or("Не удалось изменить уведомления"),
  pinChat: (id: string, pinned: boolean) =>
    pinned
      ? POST`/chats/${id}/pin/`.or("Не удалось закрепить")
      : DELETE`/chats/${id}/pin/`.or("Не удалось открепить"),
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
  setChatWallpaper: (id: string, file: Blob, scope: WallpaperScope) =>
    POST`/chats/${id}/wallpaper/`.form({ file, scope }).mayGive().errorOr("Не удалось поставить обои"),
  clearChatWallpaper: (id: string, scope: WallpaperScope, hide = false) =>
    DELETE`/chats/${id}/wallpaper/`.ask({ scope, hide: hide ? 1 : undefined }).errorOr("Не вышло"),
});

/** The last list and its tag: the server answers an unchanged list with the tag alone. */
let chatsEtagCache: { tag: string | null; list: Chat[] } | null = null;
const reader = new ListReader<Chat>();

export const chats = {
  ...table,

  /** The chat list, or a failure: never an error record in its place. */
  getChats(): Promise<Chat[]> {
    const before = chatsEtagCache;
    const operation = GET`/chats/`.reads(async (response) => {
      if (response.status === 304 && before) return before.list;
      const bytes = await response.arrayBuffer();
      const list = await reader.read(bytes).catch(() => null);
      if (!list) throw await refusalOf(operation, new Response(bytes, response));
      sharePeople(list);
      chatsEtagCache = { tag: response.headers.get("ETag"), list };
      return list;
    });
    if (before?.tag) operation.headers = { "If-None-Match": before.tag };
    return send(before ? operation.accepts(304) : operation);
  },
};
