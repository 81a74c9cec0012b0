/*
 * Sends plain text, and gives the file courier the fields that both kinds of message share.
 */
import { api } from "@/server/api";
import type { Content } from "../types";
import type { Courier, Parcel } from "./courier";

export type TextContent = Extract<Content, { files: unknown }>;

/** What a message says, whatever else it brings. */
export const wordsOf = ({ chatId, copy, message: { replyTo, silent, post }, replyToId }: Parcel) => ({
  chat: chatId,
  client_id: copy._key,
  content: copy.content,
  entities: copy.entities,
  sound_id: copy.sound?.id,
  reply_to_id: replyToId,
  reply_quote: replyToId && replyTo?.quote,
  silent,
  ...post,
});

export const textCourier: Courier<TextContent> = {
  isInTurn: true,
  isGivenBack: true,
  // Empty text is stored as null.
  draw: ({ text, entities, sound }) => [
    { content: text || null, entities: [...entities], sound: sound ?? null },
  ],
  // The effect is added here and not in `wordsOf`, so messages with files, which use the same
  // fields, go out without it.
  post: (parcel) =>
    api.sendMessage.with(parcel.options)({ ...wordsOf(parcel), effect: parcel.message.effect }),
};
