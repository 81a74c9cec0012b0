/*
 * Reads what this device knows of a secret chat and, if an invitation waits for the user, asks
 * about it through SecretChatIntro on a Veil. Both answers share one busy flag, which disables the
 * buttons. The card has no closing step: it goes once the store no longer meets the condition.
 */
import type { WindowState } from "@/components/conversation/state";
import { useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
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
  const [isBusy, run] = useBusy();
  // Access that hasn't loaded fails the first test, so nothing flashes up. The initiator sees no
  // card; SecretLine tells them to wait.
  if (access?.session.state !== "pending" || access.key || access.session.initiator_id === ownId) return null;

  const answer = (send: (id: string) => Promise<void>) => run(() => send(chatId), "Не удалось принять");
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
