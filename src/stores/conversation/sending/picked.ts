/** What is chosen and goes out at once. It leaves no failed row: choosing it again takes no longer. */
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { api, trackFileName } from "@/server/api";
import type { ChatParticipant } from "@/server/api/records";
import { findChat, peerOf } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "../conversations";
import type { Content } from "../types";
import type { Courier } from "./courier";

/**
 * Takes the member of the union that has the field, with all its other fields: for "track" also
 * `text` and `entities`.
 */
type Picked<Field extends string> = Extract<Content, Record<Field, unknown>>;

/**
 * No courier that spreads this has an `upload`: an id, coordinates or an address already known are
 * enough to post.
 */
const AT_ONCE = { isInTurn: true, isGivenBack: true };

export const stickerCourier: Courier<Picked<"sticker">> = {
  ...AT_ONCE,
  // A missing or empty emoji is left out of the row, so no empty field stands there.
  draw: ({ sticker: { id, file_url, emoji } }) => [{ sticker: { id, file_url, ...(emoji && { emoji }) } }],
  async post({ chatId, copy, message: { effect, silent }, options }) {
    const reply = await api.sendMessageWithSticker.with(options)({
      chat: chatId,
      client_id: copy._key,
      sticker_id: copy.sticker?.id,
      effect,
      silent,
    });
    // not shown
    if (effect) appLog.info(`sticker send effect=${effect} → сервер ${reply.effect ?? "без эффекта"}`);
    return reply;
  },
  // The reason is dropped here; the other couriers below show it, and use their own words when it
  // is empty.
  complain: () => translate("Не удалось отправить стикер"),
};

export const placeCourier: Courier<Picked<"place">> = {
  ...AT_ONCE,
  draw: ({ place: { lat, lng } }) => [{ geo_lat: lat, geo_lng: lng }],
  // The cast holds because `courierFor` picks this courier only for content with a `place`. The
  // point is taken from that content, while the key comes from the row.
  post: ({ chatId, copy, message, replyToId, options }) =>
    api.sendLocation.with(options)({
      chat: chatId,
      client_id: copy._key,
      place: (message.content as Picked<"place">).place,
      reply_to_id: replyToId,
    }),
  complain: (reason) => reason || translate("Не удалось отправить геопозицию"),
};

/** The person whom the action is aimed at; between two people it needn't be named. */
function findTarget(chatId: string, { action, targetId }: Picked<"action">): ChatParticipant | null {
  // A solo action names nobody, even if a `targetId` came with it.
  if (action.solo) return null;
  // The chat list is asked first, then the record that the conversation holds; with neither,
  // `chat` is undefined and no participant can be found by id.
  const chat = findChat(chatId) ?? conversationOf(chatId).record.get() ?? undefined;
  const named = chat?.participants?.find(({ id }) => id === targetId);
  // The other person stands in only when no `targetId` was given. An id that isn't among the
  // participants gives null, so that the row doesn't name the wrong person.
  return named ?? (targetId ? null : peerOf(chat, ownProfile.get()?.id ?? ""));
}

export const actionCourier: Courier<Picked<"action">> = {
  ...AT_ONCE,
  draw(content, chatId) {
    const { action } = content;
    const target = findTarget(chatId, content);
    // The text is put together here for the row alone: "👋", "anna" and "waves" without a target
    // give "👋 anna waves", as `filter` drops the missing parts before joining. `post` sends ids
    // and not this text.
    return [
      {
        content: [action.emoji, ownProfile.get()?.username, action.verb, target?.username]
          .filter(Boolean)
          .join(" "),
        action: { name: action.verb, ...action },
        action_target: target && { id: target.id, username: target.username },
      },
    ];
  },
  post({ chatId, copy, message, options }) {
    const { action, targetId } = message.content as Picked<"action">;
    // The target goes out as it was chosen: where `draw` found the other person by itself,
    // `target_id` stays undefined.
    return api.sendAction.with(options)({
      chat: chatId,
      client_id: copy._key,
      action_id: action.id,
      target_id: targetId,
    });
  },
  complain: (reason) => reason || translate("Не удалось отправить"),
};

export const trackCourier: Courier<Picked<"track">> = {
  ...AT_ONCE,
  // The title stands alone in the file name when there is no artist. Empty text becomes null, and
  // entities, which a track may lack, become an empty list.
  draw: ({ track: { artist, title, file_url }, text, entities = [] }) => [
    {
      content: text || null,
      entities: [...entities],
      file_url,
      file_name: trackFileName(artist ? `${artist} — ${title}` : title, file_url),
    },
  ],
  post({ chatId, copy, message, replyToId, options }) {
    const { track } = message.content as Picked<"track">;
    // Words and file name come from the row, so a change made to it before posting is sent too;
    // the track's address and id come from the content.
    return api.sendMessageWithFile.with(options)({
      chat: chatId,
      client_id: copy._key,
      content: copy.content,
      entities: copy.entities,
      reply_to_id: replyToId,
      file: {
        file_url: track.file_url,
        file_name: copy.file_name ?? track.title,
        file_size: 0,
        playlist_track_id: track.id,
      },
    });
  },
  complain: (reason) => reason || translate("Не удалось отправить трек"),
};
