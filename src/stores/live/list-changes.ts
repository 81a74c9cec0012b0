import type { Chat, ReadReceipt } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";

/** The chat after somebody has read it: only another person's reading ticks the last message, if it was there by then. */
export function withReadMark(chat: Chat, { chat_id, reader_id, read_at }: ReadReceipt): Chat {
  const last = chat.last_message;
  if (chat.id !== chat_id || !last || last.read || last.sender_id === reader_id) return chat;
  if (read_at && toTimestamp(last.created_at) > toTimestamp(read_at)) return chat;
  return { ...chat, last_message: { ...last, read: true } };
}

/** The chat after the user has read it, here or elsewhere, unless something has come since. */
export function withOwnReading(chat: Chat, { chat_id, read_at }: ReadReceipt): Chat {
  if (chat.id !== chat_id || !(chat.unread_count || chat.unread_mention)) return chat;
  if (!read_at || toTimestamp(chat.last_message_at) > toTimestamp(read_at)) return chat;
  return { ...chat, unread_count: 0, unread_mention: false };
}

/** The chat after one of its people came or went. */
export function withPresence(chat: Chat, profileId: string, isOnline: boolean): Chat {
  const changes = chat.participants?.some(
    ({ id, is_online }) => id === profileId && (is_online ?? false) !== isOnline,
  );
  if (!changes) return chat;
  return {
    ...chat,
    participants: chat.participants?.map((person) =>
      person.id === profileId ? { ...person, is_online: isOnline } : person,
    ),
  };
}
