import { newUuid } from "@/platform/ids";
import { filled, GET, operations, POST } from "../operation";
import type { Chat, Message } from "../records";

export interface KeyTransfer {
  id: string;
  /** Six digits that the other device types in. */
  code: string;
  expires_at: string;
  pub: string;
}

/** Secret chats and the hand-over of their keys: keys and ciphers are made elsewhere, here they only travel. */
export const secret = operations({
  createSecretChat: (peerId: string, pub: string, deviceId: string) =>
    POST`/secret-chats/`
      .json({ peer_id: peerId, pub, device_id: deviceId })
      .mayGive<Chat>()
      .errorOr("Не удалось создать секретный чат"),
  acceptSecretChat: (id: string, pub: string, deviceId: string) =>
    POST`/secret-chats/${id}/accept/`.json({ pub, device_id: deviceId }).errorOr("Не удалось принять"),
  declineSecretChat: (id: string) => POST`/secret-chats/${id}/decline/`.accepts(),
  /** `extra` brings the sealed file, and the `client_id` of a message that may be tried again. */
  sendSecretMessage: (
    chat: string,
    cipher: string,
    replyToId?: string | null,
    extra?: Record<string, unknown>,
  ) =>
    POST`/messages/`
      .json({ chat, client_id: newUuid(), cipher, ...filled({ reply_to_id: replyToId }), ...extra })
      .mayGive<Message>()
      .errorOr("Не удалось отправить"),
  editSecretMessage: (id: string, cipher: string) =>
    POST`/messages/${id}/edit/`.json({ cipher }).gives<Message>().or("Не удалось изменить"),

  createKeyTransfer: (pub: string) =>
    POST`/secret-transfer/`.json({ pub }).mayGive<KeyTransfer>().errorOr("Не удалось открыть сеанс"),
  lookupKeyTransfer: (codeOrId: string) =>
    GET`/secret-transfer/${codeOrId}/`.mayGive<KeyTransfer>().errorOr("Сеанс не найден"),
  sendKeyTransferBlob: (id: string, blob: string, oldPub: string, chats: string[]) =>
    POST`/secret-transfer/${id}/blob/`
      .json({ blob, old_pub: oldPub, chats })
      .mayGive()
      .errorOr("Не удалось отправить ключи"),
  pollKeyTransfer: (id: string) =>
    GET`/secret-transfer/${id}/blob/`
      .mayGive<{ ready: boolean; blob: string; old_pub: string; pub: string }>()
      .errorOr("Сеанс истёк"),
});
