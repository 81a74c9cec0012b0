import type { Chat, ReadReceipt } from "@/server/api/records";

/** The chat after somebody has read it: only another person's reading ticks the last message. */
export function withReadMark(chat: Chat, { chat_id, reader_id }: ReadReceipt): Chat {
  const last = chat.last_message;
  if (chat.id !== String(chat_id) || !last || last.read || last.sender_id === String(reader_id)) return chat;
  return { ...chat, last_message: { ...last, read: true } };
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
