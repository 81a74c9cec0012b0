/*
 * Builds the requests that send, read, change, forward and schedule messages. New messages sent at
 * once all start at `postMessage`, which flattens a `MessageToSend` into the body the server
 * reads; the rows differ in how they treat an empty text and in their reply and failure text.
 * Forwards and scheduled texts build their own bodies. They share the rule of the client id,
 * though: it marks the tries of one message as the same, so a caller that retries has to pass the
 * id it used before.
 */
import type { GeoPoint } from "@/platform/geo";
import { newUuid } from "@/platform/ids";
import { DELETE, filled, GET, operations, PATCH, POST, type Refusal } from "../operation";
import type {
  EffectKind,
  Message,
  MessageHits,
  MessageReader,
  ReactionEntry,
  ReplyRef,
  ScheduledMessage,
  SyncReply,
  TextEntity,
  UploadResult,
} from "../records";

/** An uploaded file as a message carries it. */
type FileToSend = UploadResult;

/** What one sends: a text, a file, a voice message and the like, and what goes with each of them. */
export interface MessageToSend {
  chat: string;
  /**
   * The same for all tries of one message, so that it is stored once however often it arrives. Without one each call
   * makes its own: browsers, too, repeat a request that broke off.
   */
  client_id?: string;
  /**
   * Undefined is left out of the request, while null and an empty text are both sent as they are.
   */
  content?: string | null;
  /**
   * These go out only with a non-empty text. For an empty text or an empty list `postMessage` puts
   * null in their place.
   */
  entities?: TextEntity[] | null;
  sound_id?: string | null;
  reply_to_id?: string | null;
  reply_quote?: string | null;
  effect?: EffectKind | null;
  /** Nobody is notified. */
  silent?: boolean;

  /**
   * The upload has to be finished before: the message carries only the file's address and its
   * data.
   */
  file?: FileToSend;
  /** Shown as a plain file, whatever it is. */
  download_only?: boolean;
  voice?: { url: string; seconds: number };
  video?: { url: string; seconds: number; mirror?: boolean; flip?: boolean };
  sticker_id?: string;
  place?: GeoPoint;
  action_id?: string;
  /** At whom the action is aimed. */
  target_id?: string | null;

  /** Only posts have one: its question is the content. */
  poll?: { options: readonly string[]; anonymous: boolean };
  /** Only of posts on the Wall: fit for everybody. */
  wall_safe?: boolean;
}

/** A text for later. */
export type ScheduledText = Pick<
  MessageToSend,
  "chat" | "client_id" | "entities" | "reply_to_id" | "reply_quote" | "silent"
> & { send_at: string; content: string };

/**
 * These words serve both as the `type` of a media query and as the keys of `counts`.
 */
export type MediaKind = "photo" | "video" | "music" | "voice" | "file";

interface ChatMediaPage {
  /** Newest first. */
  results: Message[];
  /** How much of each kind the whole chat holds. */
  counts?: Partial<Record<MediaKind, number>>;
  has_more: boolean;
}

/** Keeps the reply on the error: a refusal because of a ban from the Wall brings the ban. */
export const withReply = ({ reply }: Refusal) => ({ body: reply });

/**
 * The first three fields are taken as they are, and the rest pass through `filled`. `file_preview`
 * goes before `preview`; because of `||` an empty string falls through to the second as well.
 */
const fileFields = (file: FileToSend) => ({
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
  }),
});

/** Begins the row of every send: the message as the server reads it. */
export function postMessage(message: MessageToSend) {
  // The default applies only when `client_id` is undefined; null or an empty string would be kept.
  // The id is made while the body is built, so it belongs to this one request, and a second call
  // without an id gets another.
  const { chat, client_id = newUuid(), content, entities, file, voice, video, place } = message;
  // These carry the server's own names already, which is why they can go into the body below
  // without being renamed.
  const { sound_id, reply_to_id, reply_quote, effect, silent, sticker_id, action_id, target_id } = message;
  // Both stay out of `filled`: `wall_safe: false` is an answer of its own and is sent as false.
  const { poll, wall_safe } = message;
  // Groups such as `file` and `voice` are spread only when their object is there, as spreading
  // undefined adds nothing. `place` is tested as an object too, so a latitude of 0 isn't lost.
  // `content` and `wall_safe` are compared with undefined because empty text, null and false must
  // be sent. A video of 7 seconds with `mirror: true` gives `video_duration: 7` and `video_mirror:
  // "1"`. Entities mark places in a text, so without a text they become null.
  return POST`/messages/`.json({
    chat,
    client_id,
    ...(content !== undefined && { content }),
    ...(file && fileFields(file)),
    ...(voice && { voice_url: voice.url, voice_duration: voice.seconds }),
    ...(video && {
      video_url: video.url,
      video_duration: video.seconds,
      ...filled({ video_mirror: video.mirror && "1", video_flip: video.flip && "1" }),
    }),
    ...(place && { geo_lat: place.lat, geo_lng: place.lng }),
    ...(poll && { poll }),
    ...(wall_safe !== undefined && { wall_safe }),
    ...filled({
      entities: content && entities?.length ? entities : null,
      download_only: message.download_only && "1",
      ...{ sound_id, reply_to_id, reply_quote, effect, silent, sticker_id, action_id, target_id },
    }),
  });
}

/** The title, and the extension by which players and systems know the file. */
export const trackFileName = (title: string, fileUrl: string): string =>
  title + (fileUrl.split("?")[0]!.match(/\.[a-z0-9]{2,5}$/i)?.[0] ?? ".mp3");

export const messages = operations({
  // A missing or null text becomes an empty string, so the body has `content` in any case.
  sendMessage: (message: MessageToSend) =>
    postMessage({ ...message, content: message.content ?? "" })
      .mayGive<Message>()
      .errorOr("")
      .tells(withReply),
  // Here `||` turns an empty caption into null, where `sendMessage` would send an empty string.
  sendMessageWithFile: (message: MessageToSend & { file: FileToSend }) =>
    postMessage({ ...message, content: message.content || null })
      .gives<Message>()
      .tells(withReply),
  // The text isn't touched: if the caller sets none, the body has no `content` at all.
  sendMessageWithVoice: (message: MessageToSend) =>
    postMessage(message).gives<Message>().or("Не удалось отправить голосовое"),
  sendMessageWithVideo: (message: MessageToSend) =>
    postMessage(message).gives<Message>().or("Не удалось отправить видео-сообщение"),
  sendMessageWithSticker: (message: MessageToSend) =>
    postMessage({ ...message, content: message.content || null })
      .gives<Message>()
      .or("Failed to send sticker"),
  sendLocation: (message: MessageToSend) =>
    postMessage(message).gives<Message>().errorOr("Не удалось отправить"),
  // The empty text replaces whatever the caller gave, and with it the entities become null too.
  sendAction: (message: MessageToSend) =>
    postMessage({ ...message, content: "" })
      .mayGive<Message>()
      .errorOr("Не удалось отправить"),
  // `trackFileName` cuts off the query before it looks for an extension: title "Song" with
  // `a.ogg?x=1` gives "Song.ogg". An address that doesn't end in a dot and 2 to 5 letters or
  // digits gets ".mp3".
  sendTrackToChat: (chat: string, { file_url, title }: { file_url: string; title: string }) =>
    postMessage({ chat, content: "", file: { file_url, file_name: trackFileName(title, file_url) } }).or(
      "Не удалось отправить",
    ),

  // `chat` is needed and stays outside `filled`. The bounds aren't checked against each other, so
  // the caller chooses which of them go together.
  syncMessages: (
    chat: string,
    options: { since?: string; before?: string; after?: string; around?: string; limit?: number } = {},
  ) => {
    const { since, before, after, around, limit } = options;
    return GET`/messages/sync/`
      .ask({ chat, ...filled({ since, before, after, around, limit }) })
      .gives<SyncReply>()
      .or("");
  },
  // Takes neither bounds nor a limit; `syncMessages` is the one for reading part of a chat.
  getMessages: (chat: string) => GET`/messages/`.ask({ chat }).gives<Message[]>(),
  getChatMedia: (chat: string, type: MediaKind, before?: string | null) =>
    GET`/messages/media/`
      .ask({ chat, type, ...filled({ before }) })
      .gives<ChatMediaPage>()
      .or("Не удалось загрузить"),
  // A 404 is reported as search being unavailable for now, so it isn't mistaken for a search
  // without hits.
  searchMessages: (query: string, options: { chat?: string; before?: string; limit?: number } = {}) => {
    const { chat, before, limit } = options;
    return GET`/messages/search/`
      .ask({ q: query, ...filled({ chat, before, limit }) })
      .mayGive<MessageHits>()
      .on(404, "Поиск сейчас недоступен")
      .errorOr("Не удалось найти");
  },

  // Missing or null entities become an empty list, so an edit always states the formatting of the
  // new text, even when there is none.
  editMessage: (id: string, content: string, entities?: TextEntity[] | null) =>
    POST`/messages/${id}/edit/`
      .json({ content, entities: entities ?? [] })
      .gives<Message>()
      .errorOr("Не удалось изменить"),
  removeMessage: (id: string, scope: "me" | "all") =>
    POST`/messages/${id}/remove/`.json({ scope }).or("Не удалось удалить"),
  // The default id is new for each call. To repeat a forward whose answer was lost, pass the first
  // call's id again.
  forwardMessage: (id: string, chatId: string, clientId = newUuid()) =>
    POST`/messages/${id}/forward/`
      .json({ chat_id: chatId, client_id: clientId })
      .gives<Message>()
      .errorOr("Не удалось переслать"),
  // One client id stands for the whole batch, not for each message in it.
  forwardMany: (messageIds: string[], chatId: string, clientId = newUuid()) =>
    POST`/messages/forward_many/`
      .json({ message_ids: messageIds, chat_id: chatId, client_id: clientId })
      .gives()
      .errorOr("Не удалось переслать"),
  // The same path pins and unpins, depending on `pin`. The reply names the pinned message, or null
  // when there is none.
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
  markEffectsSeen: (ids: string[]) =>
    POST`/messages/effects_seen/`.json({ ids }).or("Failed to mark effects"),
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

  listScheduled: (chat: string) => GET`/scheduled/`.ask({ chat }).lists<ScheduledMessage>("scheduled"),
  // `fields` comes after the fresh id, so the caller's own `client_id` wins. To get a fresh one,
  // leave the key out: a present `client_id: undefined` would overwrite it too.
  scheduleMessage: (fields: ScheduledText) =>
    POST`/scheduled/`
      .json({ client_id: newUuid(), ...fields })
      .mayGive<ScheduledMessage>()
      .errorOr("Не удалось отложить сообщение"),
  rescheduleMessage: (id: string, sendAt: string) =>
    PATCH`/scheduled/${id}/`
      .json({ send_at: sendAt })
      .mayGive<ScheduledMessage>()
      .errorOr("Не удалось перенести"),
  deleteScheduled: (id: string) => DELETE`/scheduled/${id}/`.errorOr("Не удалось удалить"),
  // The id is that of the scheduled entry, but the reply is an ordinary message with its own
  // record type, so don't treat it as a changed entry.
  sendScheduledNow: (id: string) =>
    POST`/scheduled/${id}/send/`.json({}).mayGive<Message>().errorOr("Не удалось отправить"),
});
