import { deviceId } from "@/platform/device";
import { ApiError, hasAccessToken, removeTokens } from "@/server/http";
import { ListReader } from "../list-reader";
import { DELETE, GET, operations, PATCH, POST, refusalOf, send } from "../operation";
import type {
  Chat,
  ChatParticipant,
  MuteSpan,
  MuteState,
  NotificationSound,
  Pet,
  ProfileChanges,
  ProfileRecord,
  SharedTheme,
  Theme,
  UnreadCounts,
  WallState,
} from "../records";
import { sharePeople } from "../shared-people";

const table = operations({
  revokeDevice: (deviceId: string) =>
    POST`/account/devices/${deviceId}/revoke/`.mayGive().errorOr("Не удалось завершить сеанс"),
  deleteAccount: (password: string) =>
    POST`/account/delete/`.json({ password }).errorOr("Не удалось удалить аккаунт"),
  registerPushToken: (token: string, platform: "ios" | "android" | "ios_voip", secret?: string) =>
    POST`/push/register/`
      .json({ token, platform, secret: secret || undefined, device_id: deviceId() })
      .gives()
      .or("Не удалось зарегистрировать устройство"),
  sendBugReport: (form: FormData) => POST`/bugreports/`.form(form).errorOr("Не удалось отправить репорт"),

  getCurrentUser: () => GET`/profiles/current/`.gives<ProfileRecord>().or("Failed to get current user"),
  getProfileById: (id: string) => GET`/profiles/${id}/`.gives<ProfileRecord>(),
  updateProfile: (id: string, changes: ProfileChanges) =>
    PATCH`/profiles/${id}/`
      .json(changes)
      .gives<ProfileRecord>()
      .or("Не удалось сохранить профиль", "username", "bio", "aura_color", "error"),
  listBlocks: () => GET`/blocks/`.lists<ProfileRecord>("blocked").or("Не удалось загрузить список"),
  blockUser: (profileId: string) =>
    POST`/blocks/`.json({ profile_id: profileId }).or("Не удалось заблокировать"),
  unblockUser: (profileId: string) =>
    DELETE`/blocks/`.json({ profile_id: profileId }).or("Не удалось разблокировать"),

  getSavedChat: () => GET`/chats/saved/`.gives<Chat>().or("Не удалось открыть Избранное"),
  getIdeabox: () => GET`/ideabox/`.gives<Chat>().or("Не удалось открыть долгий ящик"),
  getWall: () => GET`/wall/`.gives<WallState>().or(""),
  getUnreadCount: () => GET`/messages/unread_count/`.gives<UnreadCounts>().or("Failed to get unread count"),
  markChatAsRead: (chatId: string) =>
    POST`/messages/mark_chat_as_read/`.json({ chat_id: chatId }).gives().or("Failed to mark chat as read"),
  markMessageAsRead: (id: string) =>
    POST`/messages/${id}/mark_as_read/`.gives().or("Failed to mark message as read"),
  getChatParticipants: (id: string) =>
    GET`/chats/${id}/participants/`.gives<ChatParticipant[]>().or("Failed to get chat participants"),
  deleteChat: (id: string) => DELETE`/chats/${id}/`.accepts(404).or("Failed to delete chat"),
  muteChat: (id: string, span: MuteSpan) =>
    POST`/chats/${id}/mute/`.json({ for: span }).gives<MuteState>().or("Не удалось изменить уведомления"),
  pinChat: (id: string, pinned: boolean) =>
    pinned
      ? POST`/chats/${id}/pin/`.or("Не удалось закрепить")
      : DELETE`/chats/${id}/pin/`.or("Не удалось открепить"),

  getPetOf: (profileId: string) =>
    GET`/pets/of/${profileId}/`.makes<Pet | null>((reply) => reply?.pet ?? null).or(""),
  getPetsHere: () => GET`/pets/here/`.lists<Pet>("pets").or(""),

  listThemes: () => GET`/themes/`.lists<Theme>("themes").or("Не удалось загрузить темы"),
  getTheme: (id: string) => GET`/themes/${id}/`.gives<SharedTheme>().or("Тема не найдена"),
  installTheme: (id: string) => POST`/themes/${id}/install/`.gives<Theme>().or("Не удалось установить тему"),
});

/** The last list and its tag: the server answers an unchanged list with the tag alone. */
let chatsEtagCache: { tag: string | null; list: Chat[] } | null = null;
const reader = new ListReader<Chat>();

/**
 * What the client asks for while nothing but the chat list is open. Modules of the first download use this table in
 * place of `api`, which would bring all operations into it.
 */
export const firstApi = {
  ...table,

  /** The chat list, or a failure: never an error record in its place. */
  getChats(): Promise<Chat[]> {
    const before = chatsEtagCache;
    const operation = GET`/chats/`.reads(async (response) => {
      if (response.status === 304 && before) return before.list;
      const reply = await reader.read(response).catch(() => null);
      if (!Array.isArray(reply))
        throw await refusalOf(operation, new Response(JSON.stringify(reply), response));
      const list = reply as Chat[];
      sharePeople(list);
      chatsEtagCache = { tag: response.headers.get("ETag"), list };
      return list;
    });
    if (before?.tag) operation.headers = { "If-None-Match": before.tag };
    return send(before ? operation.accepts(304) : operation);
  },

  /** Ends this device's session, as far as the server can be reached. Caches are the caller's work. */
  async logout(): Promise<{ message: string }> {
    try {
      await table.revokeDevice(deviceId());
    } catch {
      // the account is left in any case
    }
    removeTokens();
    return { message: "Logged out" };
  },

  /** Somebody's profile; without an id the user's own. */
  getProfile: (id?: string) => (id === undefined ? table.getCurrentUser() : table.getProfileById(id)),

  /** Tells the server which theme is on, so that other devices take it over; signed out, nothing. */
  async setActiveTheme(themeId: string): Promise<void> {
    if (!hasAccessToken()) return;
    const { id } = await table.getCurrentUser();
    await send(PATCH`/profiles/${id}/`.json({ active_theme: themeId }).accepts());
  },

  /** The catalogue of notification sounds; none when the server refuses, the built-in ones still ring. */
  getNotificationSounds: () =>
    send(GET`/sounds/`.gives<NotificationSound[]>()).catch((error): NotificationSound[] => {
      if (error instanceof ApiError) return [];
      throw error;
    }),
};
