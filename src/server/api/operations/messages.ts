import { DELETE, filled, GET, operations, PATCH, POST, type Refusal } from "../operation";
import type {
  Message,
  MessageHits,
  MessageReader,
  ReactionEntry,
  ReplyRef,
  SyncReply,
  TextEntity,
  UnreadCounts,
  UploadResult,
} from "../records";

/** Further keys of a new message: reply quote, effect, silence and the like. */
type MessageExtra = Record<string, unknown>;

/** An uploaded file as a message carries it. */
export type FileToSend = UploadResult & { entities?: TextEntity[] | null };

export type MediaKind = "photo" | "video" | "music" | "voice" | "file";

/** Callers look into it: a ban from the Wall arrives there. */
export const withReply = ({ reply }: Refusal) => ({ body: reply });

const given = (entities: TextEntity[] | null | undefined) => (entities?.length ? entities : undefined);

/** The title, and the extension by which players and systems know the file. */
const trackFileName = (title: string, fileUrl: string): string =>
  title + (fileUrl.split("?")[0]!.match(/\.[a-z0-9]{2,5}$/i)?.[0] ?? ".mp3");

export const messages = operations({
  sendMessage: (
    chat: string,
    content: string,
    soundId?: string | null,
    replyToId?: string | null,
    entities?: TextEntity[] | null,
    extra?: MessageExtra,
  ) =>
    POST`/messages/`
      .json({
        chat,
        content,
        ...filled({ sound_id: soundId, reply_to_id: replyToId, entities: given(entities) }),
        ...extra,
      })
      .mayGive<Message>()
      .errorOr("HTTP {status}")
      .tells(withReply),
  sendMessageWithFile: (
    chat: string,
    file: FileToSend,
    content?: string | null,
    soundId?: string | null,
    replyToId?: string | null,
    downloadOnly?: boolean,
    extra?: MessageExtra,
  ) =>
    POST`/messages/`
      .json({
        ...extra,
        chat,
        content: content || null,
        file_url: file.file_url,
        file_name: file.file_name,
        file_size: file.file_size,
        ...filled({
          file_width: file.width,
          file_height: file.height,
          poster_url: file.poster_url,
          file_preview: file.file_preview || file.preview,
          playlist_track_id: file.playlist_track_id,
          album_id: file.album_id,
          entities: content && given(file.entities),
          sound_id: soundId,
          reply_to_id: replyToId,
          download_only: downloadOnly && "1",
        }),
      })
      .gives<Message>()
      .tells(withReply),
  sendMessageWithVoice: (chat: string, voiceUrl: string, duration: number, replyToId?: string | null) =>
    POST`/messages/`
      .json({
        chat,
        voice_url: voiceUrl,
        voice_duration: duration,
        ...filled({ reply_to_id: replyToId }),
      })
      .gives<Message>()
      .or("Не удалось отправить голосовое"),
  sendMessageWithVideo: (
    chat: string,
    videoUrl: string,
    duration: number,
    mirror?: boolean,
    replyToId?: string | null,
    flip?: boolean,
    extra?: MessageExtra,
  ) =>
    POST`/messages/`
      .json({
        chat,
        video_url: videoUrl,
        video_duration: duration,
        ...filled({ video_mirror: mirror && "1", video_flip: flip && "1", reply_to_id: replyToId }),
        ...extra,
      })
      .gives<Message>()
      .or("Не удалось отправить видео-сообщение"),
  sendMessageWithSticker: (
    chat: string,
    stickerId: string,
    content?: string | null,
    replyToId?: string | null,
    effect?: string | null,
  ) =>
    POST`/messages/`
      .json({
        chat,
        content: content || null,
        sticker_id: stickerId,
        ...filled({ reply_to_id: replyToId, effect }),
      })
      .gives<Message>()
      .or("Failed to send sticker"),
  sendLocation: (chat: string, lat: number, lng: number, replyToId?: string | null) =>
    POST`/messages/`
      .json({ chat, geo_lat: lat, geo_lng: lng, ...filled({ reply_to_id: replyToId }) })
      .gives<Message>()
      .errorOr("Не удалось отправить"),
  sendAction: (chat: string, actionId: string, targetId?: string | null) =>
    POST`/messages/`
      .json({ chat, content: "", action_id: actionId, ...filled({ target_id: targetId }) })
      .mayGive<Message>()
      .errorOr("Не удалось отправить"),
  sendTrackToChat: (chat: string, { file_url, title }: { file_url: string; title: string }) =>
    POST`/messages/`
      .json({ chat, content: "", file_url, file_name: trackFileName(title, file_url) })
      .or("Не удалось отправить"),

  syncMessages: (
    chat: string,
    options: { since?: string; before?: string; after?: string; around?: string; limit?: number } = {},
  ) => {
    const { since, before, after, around, limit } = options;
    return GET`/messages/sync/`
      .ask({ chat, ...filled({ since, before, after, around, limit }) })
      .gives<SyncReply>()
      .or("sync failed: {status}");
  },
  getMessages: (chat: string) => GET`/messages/`.ask({ chat }).gives<Message[]>(),
  getChatMedia: (chat: string, type: MediaKind, before?: string | null) =>
    GET`/messages/media/`
      .ask({ chat, type, ...filled({ before }) })
      .gives<{ results: Message[]; counts?: Partial<Record<MediaKind, number>>; has_more: boolean }>()
      .or("Не удалось загрузить"),
  searchMessages: (query: string, options: { chat?: string; before?: string; limit?: number } = {}) => {
    const { chat, before, limit } = options;
    return GET`/messages/search/`
      .ask({ q: query, ...filled({ chat, before, limit }) })
      .mayGive<MessageHits>()
      .on(404, "Поиск сейчас недоступен")
      .errorOr("Не удалось найти");
  },

  editMessage: (id: string, content: string, entities?: TextEntity[] | null) =>
    POST`/messages/${id}/edit/`
      .json({ content, entities: entities ?? [] })
      .gives<Message>()
      .errorOr("Не удалось изменить"),
  removeMessage: (id: string, scope: "me" | "all") =>
    POST`/messages/${id}/remove/`.json({ scope }).or("Не удалось удалить"),
  forwardMessage: (id: string, chatId: string) =>
    POST`/messages/${id}/forward/`.json({ chat_id: chatId }).gives<Message>().errorOr("Не удалось переслать"),
  forwardMany: (messageIds: string[], chatId: string) =>
    POST`/messages/forward_many/`
      .json({ message_ids: messageIds, chat_id: chatId })
      .gives()
      .errorOr("Не удалось переслать"),
  pinMessage: (id: string, pin: boolean) =>
    POST`/messages/${id}/pin/`
      .json({ pin })
      .gives<{ pinned_message: ReplyRef | null }>()
      .errorOr("Не удалось закрепить"),
  reactToMessage: (id: string, emoji: string) =>
    POST`/messages/${id}/react/`
      .json({ emoji })
      .mayGive<{ reactions: ReactionEntry[] }>()
      .errorOr("Не удалось поставить реакцию"),
  markMessageAsRead: (id: string) =>
    POST`/messages/${id}/mark_as_read/`.gives().or("Failed to mark message as read"),
  markChatAsRead: (chatId: string) =>
    POST`/messages/mark_chat_as_read/`.json({ chat_id: chatId }).gives().or("Failed to mark chat as read"),
  markEffectsSeen: (ids: string[]) =>
    POST`/messages/effects_seen/`.json({ ids }).or("Failed to mark effects"),
  getUnreadCount: () => GET`/messages/unread_count/`.gives<UnreadCounts>().or("Failed to get unread count"),
  translateMessage: (id: string, to: string) =>
    POST`/messages/${id}/translate/`.json({ to }).mayGive<Message>().errorOr("Не удалось перевести"),
  transcribeVoice: (id: string) =>
    POST`/messages/${id}/transcribe/`.gives<Message>().or("Не удалось расшифровать"),
  messageViewers: (id: string) =>
    GET`/messages/${id}/viewers/`
      .mayGive<{ read_by: Array<MessageReader & { username: string }>; reactions: ReactionEntry[] }>()
      .errorOr("Не удалось загрузить"),
  pressButton: (id: string, data: string) =>
    POST`/messages/${id}/press/`
      .json({ data, caps: ["ideas_screen"] })
      .mayGive<{ message: Message; toast: string; toast_kind: string; open: string }>()
      .errorOr("Кнопка не сработала"),

  listScheduled: (chat: string) => GET`/scheduled/`.ask({ chat }).lists("scheduled"),
  scheduleMessage: (fields: { chat: string; send_at: string; content: string } & MessageExtra) =>
    POST`/scheduled/`.json(fields).mayGive().errorOr("Не удалось отложить сообщение"),
  rescheduleMessage: (id: string, sendAt: string) =>
    PATCH`/scheduled/${id}/`.json({ send_at: sendAt }).mayGive().errorOr("Не удалось перенести"),
  deleteScheduled: (id: string) => DELETE`/scheduled/${id}/`.errorOr("Не удалось удалить"),
  sendScheduledNow: (id: string) =>
    POST`/scheduled/${id}/send/`.json({}).mayGive<Message>().errorOr("Не удалось отправить"),
});
