import { useState } from "react";
import type { WindowState } from "@/components/conversation/state";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import { peerOf } from "@/stores/chats";
import {
  acceptSecretChatHere,
  declineSecretChatHere,
  secretAccessOf,
  useChat,
  useOwnId,
} from "@/stores/conversation";
import { SecretChatIntro } from "./SecretChatIntro";
import { Veil } from "./Veil";

/** Over the feed of a secret chat to which the user was invited, until it is answered. */
export function AcceptCard({ state: { chatId } }: { state: WindowState }) {
  const t = useT();
  const ownId = useOwnId();
  const peer = peerOf(useChat(chatId), ownId);
  const access = useStore(secretAccessOf(chatId).state);
  const [isBusy, setBusy] = useState(false);
  if (access?.session.state !== "pending" || access.key || access.session.initiator_id === ownId) return null;

  const answer = async (send: (id: string) => Promise<void>) => {
    setBusy(true);
    try {
      await send(chatId);
    } catch (error) {
      toastFailure(error, "Не удалось принять");
    } finally {
      setBusy(false);
    }
  };
  return (
    <Veil className="max-w-[460px]">
      <SecretChatIntro
        mode="accept"
        peerName={peer?.username || t("собеседника")}
        busy={isBusy}
        onConfirm={() => void answer(acceptSecretChatHere)}
        onDecline={() => void answer(declineSecretChatHere)}
      />
    </Veil>
  );
}
