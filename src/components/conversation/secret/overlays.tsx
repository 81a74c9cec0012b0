/*
 * Holds the two dialogs about secret chats, one to start a chat and one to compare its key, and a
 * map from overlay kind to component. Each gets the window's state and an onClose; being rendered
 * means being open, so closing is left to whoever renders them. Both find the other person through
 * the chat in that state.
 */
import { KeyRound } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import type { OverlayParts, OverlayProps, SecretOverlay } from "@/components/conversation/state";
import { Button, Dialog, DialogContent, DialogTitle } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import { peerOf } from "@/stores/chats";
import { secretAccessOf, startSecretChat, useChat, useOwnId } from "@/stores/conversation";
import { SecretChatIntro } from "./SecretChatIntro";

/** Invites the other person of a direct chat. */
function CreateSecretChat({ state, onClose }: OverlayProps<"create-secret-chat">) {
  const t = useT();
  const navigate = useNavigate();
  const peer = peerOf(useChat(state.chatId), useOwnId());
  const [isBusy, setBusy] = useState(false);
  // Without the other person there is no id to invite, so no dialog appears.
  if (!peer) return null;
  const create = async () => {
    // Set before the request, so that a second press can't start another chat and the dialog can't
    // be dismissed meanwhile.
    setBusy(true);
    try {
      const chatId = await startSecretChat(peer.id);
      // Success leaves busy set, since the dialog is done with; only a failure clears it.
      onClose();
      // The path is the same for every chat, so the router's state has to say which one to open.
      void navigate("/chat", { state: { chatId, kind: "secret", title: peer.username } });
    } catch (error) {
      // The dialog stays open after a failure, and clearing busy lets the user try again or
      // cancel.
      toastFailure(error, "Не удалось создать");
      setBusy(false);
    }
  };
  // Escape or a press outside ends up here too, and is ignored while the chat is being created.
  return (
    <Dialog open onOpenChange={() => isBusy || onClose()}>
      <DialogContent
        withClose={false}
        className="flex flex-col gap-0 overflow-hidden p-0 pb-(--sab) wide:max-w-[460px] wide:p-0"
      >
        <DialogTitle className="sr-only">{t("Секретный чат")}</DialogTitle>
        <SecretChatIntro
          mode="create"
          peerName={peer.username || t("собеседника")}
          busy={isBusy}
          onConfirm={() => void create()}
          onCancel={onClose}
        />
      </DialogContent>
    </Dialog>
  );
}

/** Both people can compare the key: if somebody read along, they would see two different ones. */
function EncryptionKey({ state, onClose }: OverlayProps<"encryption-key">) {
  const t = useT();
  const peer = peerOf(useChat(state.chatId), useOwnId());
  // Undefined while access hasn't loaded as well as when this device has no key; either way
  // nothing is drawn.
  const key = useStore(secretAccessOf(state.chatId).state, (access) => access?.key);
  if (!key) return null;
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent withClose={false} className="justify-items-center text-center wide:max-w-[360px]">
        <span className="grid size-14 place-items-center rounded-pill bg-primary/12 text-primary">
          <KeyRound size={26} aria-hidden />
        </span>
        <DialogTitle>{t("Ключ шифрования")}</DialogTitle>
        <p className="text-[1.75rem] leading-tight tracking-wide text-balance">{key.emoji}</p>
        <p className="font-mono text-small text-muted-foreground">{key.fp}</p>
        <p className="text-row">
          {t(
            "Если у {name} на экране то же самое — переписку никто не подменил. Сверьте голосом или при встрече.",
            { name: peer?.username || t("собеседника") },
          )}
        </p>
        <Button variant="secondary" onClick={onClose} className="w-full">
          {t("Закрыть")}
        </Button>
      </DialogContent>
    </Dialog>
  );
}

/**
 * Each name is the kind that its component gives to OverlayProps; the two have to change together.
 */
export const secretOverlays: OverlayParts<SecretOverlay> = {
  "create-secret-chat": CreateSecretChat,
  "encryption-key": EncryptionKey,
};
