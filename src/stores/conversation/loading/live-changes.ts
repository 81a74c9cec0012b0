import type { Message, ReactionUpdate } from "@/server/api/records";
import { ownProfile } from "@/stores/chats";
import { withOwnTaps } from "@/stores/reactions";
import type { Conversation } from "../types";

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

export function applyReactions(conversation: Conversation, { message_id, reactions }: ReactionUpdate): void {
  const key = conversation.keyOf(String(message_id));
  if (!key) return;
  const own = ownProfile.get()?.id ?? "";
  const counted = reactions.map(({ users, ...reaction }) => ({
    ...reaction,
    mine: users?.map(String).includes(own) ?? false,
  }));
  conversation.change(key, (row) => ({ ...row, reactions: withOwnTaps(String(message_id), counted) }));
}
