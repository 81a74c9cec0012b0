import { api } from "@/server/api";
import type { Content } from "../types";
import type { Courier } from "./courier";

export type TextContent = Extract<Content, { files: unknown }>;

export const textCourier: Courier<TextContent> = {
  isInTurn: true,
  isGivenBack: true,
  draw: ({ text, entities, sound }) => [
    { content: text || null, entities: [...entities], sound: sound ?? null },
  ],
  post: ({ chatId, copy, message: { replyTo, effect, silent, post }, replyToId, options }) =>
    api.sendMessage.with(options)({
      chat: chatId,
      client_id: copy._key,
      content: copy.content,
      entities: copy.entities,
      sound_id: copy.sound?.id,
      reply_to_id: replyToId,
      reply_quote: replyToId && replyTo?.quote,
      effect,
      silent,
      ...post,
    }),
};
