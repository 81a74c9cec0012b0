import type { Message, ReactionUpdate, ReadReceipt } from "@/server/api/records";
import { ownProfile } from "@/stores/chats";
import { withOwnTaps } from "@/stores/reactions";
import { authorOf, isReadByOthers } from "../previews";
import type { Conversation, Row } from "../types";

const ownId = (): string => ownProfile.get()?.id ?? "";

/** Whether a frame brought enough of a message to show it before the next sync. */
export const isWhole = (message: Message): boolean =>
  Boolean(message.id && message.created_at && message.sender?.id) &&
  [
    message.content,
    message.file_url,
    message.voice_url,
    message.video_url,
    message.sticker,
    message.action,
    message.geo_lat,
    message.cipher,
  ].some((part) => part != null && part !== "");

export function applyRead(conversation: Conversation, { reader_id, read_at }: ReadReceipt): void {
  const own = ownId();
  if (String(reader_id) === own) return;
  const at = Date.parse(read_at) || Date.now();
  const rows = Object.values(conversation.list.get()?.byKey ?? {});
  const isRead = (row: Row) =>
    authorOf(row) === own && !row.delivery && !isReadByOthers(row) && Date.parse(row.created_at) <= at;
  const reader = { id: String(reader_id), read_at };
  conversation.change(
    rows.filter(isRead).map(({ _key }) => _key),
    (row) => ({ ...row, read_by: [...(row.read_by ?? []), reader] }),
  );
}

export function applyReactions(conversation: Conversation, { message_id, reactions }: ReactionUpdate): void {
  const key = conversation.keyOf(String(message_id));
  if (!key) return;
  const own = ownId();
  const counted = reactions.map(({ users, ...reaction }) => ({
    ...reaction,
    mine: users?.map(String).includes(own) ?? false,
  }));
  conversation.change(key, (row) => ({ ...row, reactions: withOwnTaps(String(message_id), counted) }));
}
