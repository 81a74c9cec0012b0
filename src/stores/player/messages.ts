/*
 * Turns chat messages with sound into player items, and marks by an id prefix those that belong to
 * a comment.
 */
import { withoutExtension } from "@/platform/files";
import { translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import type { PlayerTrack } from "./state";

const trackOf = ({ id, sender }: Message, raw: string | null | undefined, title: string): PlayerTrack => ({
  id,
  raw: raw ?? "",
  title,
  artist: sender?.username,
  source: "message",
});

/** A message's sound file as the player's item. */
export const musicTrackOf = (message: Message): PlayerTrack =>
  trackOf(message, message.file_url, withoutExtension(message.file_name ?? "") || translate("Аудио"));

/** Of the sound file that a comment under a post has. */
export const commentTrackId = (commentId: string): string => `comment-${commentId}`;
/**
 * An empty id leaves the bare prefix, so both sides share one spelling: "comment-7" matches, "7"
 * doesn't.
 */
export const isOfComment = ({ id }: Pick<PlayerTrack, "id">): boolean => id.startsWith(commentTrackId(""));

/**
 * The kind makes a queue of these play in order and once. The duration stands in while the output
 * doesn't know its own.
 */
export const voiceTrackOf = (message: Message, chatId: string | undefined): PlayerTrack => ({
  ...trackOf(message, message.voice_url, translate("Голосовое сообщение")),
  kind: "voice",
  duration: message.voice_duration ?? undefined,
  chatId,
});
