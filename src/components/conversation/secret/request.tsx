import { UserPlus } from "lucide-react";
import { useState } from "react";
import type { WindowState } from "@/components/conversation/window";
import { askConfirm, Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { peerOf, refreshChats } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";

/** Who waits for whom; null without an unanswered request. */
function useRequest(chatId: string): { isToMe: boolean; name: string | undefined } | null {
  const ownId = useOwnId();
  const chat = useChat(chatId);
  if (!chat?.pending_for) return null;
  return { isToMe: String(chat.pending_for) === ownId, name: peerOf(chat, ownId)?.username };
}

/** Somebody wants to write to the user: over the feed, until it is answered. */
export function RequestCard({
  state: { chatId, conversation },
  onBack,
}: {
  state: WindowState;
  onBack?: () => void;
}) {
  const t = useT();
  const request = useRequest(chatId);
  const [isBusy, setBusy] = useState(false);
  if (!request?.isToMe) return null;

  const answer = async (isAccepted: boolean) => {
    const question = t("Отклонить запрос? Чат удалится у вас и у собеседника.");
    if (!isAccepted && !(await askConfirm(question, { ok: t("Отклонить") }))) return;
    setBusy(true);
    try {
      if (isAccepted) {
        const record = await api.acceptChatRequest(chatId);
        if (record.id) conversation.describe({ ...record, id: record.id });
      } else {
        await api.declineChatRequest(chatId);
        toast(t("Запрос отклонён"));
        onBack?.();
      }
      void refreshChats();
    } catch (error) {
      toast.error((error instanceof Error && error.message) || t("Не получилось"));
    } finally {
      setBusy(false);
    }
  };
  return (
    <div className="absolute inset-0 z-5 grid place-items-center overflow-y-auto bg-chat-canvas/80 p-6">
      <section className="plate-raised grid max-w-96 justify-items-center gap-3 p-6 text-center">
        <UserPlus size={36} className="text-primary" />
        <h2 className="text-title font-semibold">
          {t("{name} хочет начать с вами переписку", { name: request.name ?? t("Собеседник") })}
        </h2>
        <p>
          {t(
            "Пока вы не примете запрос, писать и звонить в этом чате нельзя. Если отклонить, чат удалится у вас обоих.",
          )}
        </p>
        <div className="mt-2 flex flex-wrap justify-center gap-3">
          <Button variant="secondary" disabled={isBusy} onClick={() => void answer(false)}>
            {t("Отклонить")}
          </Button>
          <Button disabled={isBusy} onClick={() => void answer(true)}>
            {t("Принять")}
          </Button>
        </div>
      </section>
    </div>
  );
}

/** Why one can't write yet. */
export function RequestLine({ state }: { state: WindowState }) {
  const t = useT();
  const request = useRequest(state.chatId);
  if (!request) return null;
  if (request.isToMe) return t("Примите или отклоните запрос выше.");
  return request.name
    ? t("Ждём, когда {name} примет запрос на переписку.", { name: request.name })
    : t("Ждём, когда собеседник примет запрос на переписку.");
}
