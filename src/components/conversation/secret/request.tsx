/*
 * Shows a chat request that nobody has answered yet: a card with two buttons for the user who has
 * to decide, and a sentence for either side on why writing must wait. Both components take their
 * state from one hook, which works out the side from the chat's pending_for in the store. An
 * answer goes to the server first; accepting then clears pending_for in the store, which makes the
 * card and the sentence disappear without further calls.
 */
import { UserPlus } from "lucide-react";
import type { WindowState } from "@/components/conversation/state";
import { askConfirm, Button, useBusy } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { patchChat, peerOf, refreshChats } from "@/stores/chats";
import { conversationOf, useChat, useOwnId } from "@/stores/conversation";
import { Veil } from "./Veil";

/** Who waits for whom; null without an unanswered request. */
function useRequest(chatId: string): { isToMe: boolean; name: string | undefined } | null {
  const ownId = useOwnId();
  const chat = useChat(chatId);
  // A chat that isn't in the store yet counts the same as one without a request, so both
  // components stay empty until it is there.
  if (!chat?.pending_for) return null;
  // The id is compared as a string, because 42 === "42" would be false and the card would never
  // show.
  return { isToMe: String(chat.pending_for) === ownId, name: peerOf(chat, ownId)?.username };
}

/** Asks before it declines, which deletes the chat for both. */
async function answerChatRequest(chatId: string, isAccepted: boolean, onBack?: () => void): Promise<void> {
  const question = translate("Отклонить запрос? Чат удалится у вас и у собеседника.");
  if (!isAccepted && !(await askConfirm(question, { ok: translate("Отклонить") }))) return;
  try {
    if (isAccepted) {
      const record = await api.acceptChatRequest(chatId);
      // The spread alone would keep id optional in the type; naming it again after the check hands
      // over a record whose id is certain.
      if (record.id) conversationOf(chatId).describe({ ...record, id: record.id });
      // Takes the card away at once instead of leaving it up until the refreshed list arrives.
      patchChat(chatId, { pending_for: null });
    } else {
      await api.declineChatRequest(chatId);
      toast.success(translate("Запрос отклонён"));
      onBack?.();
    }
    // Reached after either answer but not awaited, so the answer counts as finished before the
    // list has been loaded again.
    void refreshChats();
  } catch (error) {
    toastFailure(error, "Не получилось");
  }
}

/** Somebody wants to write to the user: over the feed, until it is answered. */
export function RequestCard({ state: { chatId }, onBack }: { state: WindowState; onBack?: () => void }) {
  const t = useT();
  const request = useRequest(chatId);
  const [isBusy, run] = useBusy();
  if (!request?.isToMe) return null;

  const answer = (isAccepted: boolean) => run(() => answerChatRequest(chatId, isAccepted, onBack));
  return (
    <Veil className="max-w-96">
      <div className="grid justify-items-center gap-3 overflow-y-auto p-6 text-center">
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
      </div>
    </Veil>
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
