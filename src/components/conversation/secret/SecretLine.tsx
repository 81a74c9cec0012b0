/*
 * Fills in for the composer with a sentence on why writing isn't possible, or with a way to fetch
 * the key. reasonFor turns the session's state and the local half into a text; its null means that
 * another device has the chat open. The key itself isn't checked here, so the caller has to show
 * this only while there is none.
 */
import { KeyRound } from "lucide-react";
import { useNavigate } from "react-router";
import type { WindowState } from "@/components/conversation/state";
import { Button } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { peerOf } from "@/stores/chats";
import { type SecretAccess, secretAccessOf, useChat, useOwnId } from "@/stores/conversation";

/** Why nothing can be written, by how far the chat is and what this device holds of it. */
function reasonFor({ session, localHalf }: SecretAccess, ownId: string, name: string | undefined) {
  if (session.state === "declined") return translate("Секретный чат отклонён.");
  // With a local half the key is still being made here; without one null leads to the offer to
  // transfer it.
  if (session.state === "active") return localHalf ? translate("Готовлю ключ…") : null;
  if (session.initiator_id !== ownId) return translate("Примите или отклоните секретный чат выше.");
  // From here on the user is the initiator of a chat that is neither declined nor active.
  if (!localHalf) return translate("Этот секретный чат создан на другом вашем устройстве.");
  return name
    ? translate("Ждём, когда {name} примет секретный чат на своём устройстве.", { name })
    : translate("Ждём, когда собеседник примет секретный чат на своём устройстве.");
}

/** Why one can't write in a secret chat whose key isn't on this device. */
export function SecretLine({ state: { chatId } }: { state: WindowState }) {
  const t = useT();
  const navigate = useNavigate();
  const ownId = useOwnId();
  const name = peerOf(useChat(chatId), ownId)?.username;
  const access = useStore(secretAccessOf(chatId).state);
  // Must come before reasonFor, which reads the session without a check.
  if (!access) return t("Загружаю секретный чат…");
  const reason = reasonFor(access, ownId, name);
  if (reason) return reason;
  return (
    <>
      <p>{t("Этот секретный чат открыт на другом устройстве — здесь его не прочитать и не написать.")}</p>
      <Button className="mt-3" onClick={() => void navigate("/profile/secret-transfer?receive=1")}>
        <KeyRound size={18} aria-hidden />
        {t("Получить ключ с того устройства")}
      </Button>
    </>
  );
}
