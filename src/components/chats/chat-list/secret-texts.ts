import { useEffect } from "react";
import { translate } from "@/platform/i18n";
import { plainTextPreview } from "@/platform/markup";
import type { Chat } from "@/server/api/records";
import { loadSecretChats, type SecretChats, type SecretMediaMeta } from "@/server/secret";
import type { ListState } from "./list-state";

/** Part of the key is the message's cipher: a new message must not show the last one's text. */
export const secretTextKey = ({ id, last_message }: Chat): string =>
  `${id}${last_message?.cipher?.slice(0, 16) ?? ""}`;

/** What a message without words is called. */
function nameOf(media: SecretMediaMeta | undefined): string {
  if (media?.k === "round") return translate("Видео-сообщение");
  return translate(media?.k === "voice" ? "Голосовое сообщение" : "Файл");
}

async function readText(secret: SecretChats, chat: Chat, userId: string): Promise<string | undefined> {
  try {
    const chatKey = await secret.chatKey(chat.id, chat.secret, userId);
    const payload = chatKey && (await secret.decryptPayload(chatKey.key, chat.last_message!.cipher!));
    return payload ? plainTextPreview(payload.t, payload.e).trim() || nameOf(payload.m) : undefined;
  } catch {
    return undefined;
  }
}

/** Reads the newest messages of secret chats, as far as this device has their keys; in memory only. */
export function useSecretTexts(list: ListState, chats: readonly Chat[]): void {
  useEffect(() => {
    const sealed = chats.filter(({ kind, last_message }) => kind === "secret" && last_message?.cipher);
    // the list changes with every message: decrypts only when there is a new secret one
    if (sealed.every((chat) => list.secretTexts.get().has(secretTextKey(chat)))) return;
    let isLatest = true;
    const read = async () => {
      const secret = await loadSecretChats();
      const texts = new Map<string, string>();
      for (const chat of sealed) {
        const text = await readText(secret, chat, list.userId);
        if (text !== undefined) texts.set(secretTextKey(chat), text);
      }
      if (isLatest) list.secretTexts.set(texts);
    };
    read().catch(() => {}); // the module didn't load: the rows show their lock
    return () => {
      isLatest = false;
    };
  }, [list, chats]);
}
