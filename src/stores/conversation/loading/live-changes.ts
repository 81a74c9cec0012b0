import { on } from "@/platform/events";
import type { Message, ReactionUpdate } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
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

/**
 * The message as the next sync will bring it: without the author's notification sound, which only live events carry.
 * With it the row would be drawn a second time.
 */
export const asSynced = (message: Message): Message => ({
  ...message,
  sender: message.sender && { ...message.sender, notify_sound: undefined },
});

/** Reactions in the form that records have: `mine` in place of the list of users. */
function countReactions({ message_id, reactions }: ReactionUpdate): NonNullable<Message["reactions"]> {
  const own = ownProfile.get()?.id ?? "";
  const counted = reactions.map(({ users, ...reaction }) => ({
    ...reaction,
    mine: users?.map(String).includes(own) ?? false,
  }));
  return withOwnTaps(String(message_id), counted);
}

export function applyReactions(conversation: Conversation, update: ReactionUpdate): void {
  const key = conversation.keyOf(String(update.message_id));
  if (key) conversation.change(key, (row) => ({ ...row, reactions: countReactions(update) }));
}

/** Collects reactions told from now on, to lay them over an answer's messages: that may be older. */
export function noteReactions(chatId: string) {
  const told = new Map<string, ReactionUpdate>();
  const end = on("velk:reaction", (update) => {
    if (String(update.chat_id) === chatId) told.set(String(update.message_id), update);
  });
  const layOver = (message: Message): Message => {
    const update = told.get(message?.id);
    return update ? { ...message, reactions: countReactions(update) } : message;
  };
  return { layOver, end };
}
