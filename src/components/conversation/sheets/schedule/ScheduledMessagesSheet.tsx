/*
 * Lists the messages that wait to be sent in a chat, with buttons to send one now, move it or
 * delete it. Rows come from useScheduled, and sending and deleting go through the chat's scheduled
 * list, so this sheet edits no copy of its own. Moving opens the reschedule overlay with the whole
 * message, from which MoveScheduled reads the id and the present time.
 */
import { BellOff, CalendarClock, Clock, Send, Trash2 } from "lucide-react";
import { RichText } from "@/components/content/text";
import type { OverlayProps } from "@/components/conversation/state";
import { askConfirm, Button, IconButton, Sheet } from "@/components/kit";
import { formatSendTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import type { ScheduledMessage } from "@/server/api/records";
import { scheduledIn, useScheduled } from "@/stores/scheduled";

/** What waits in this chat, the next one first. */
export default function ScheduledMessagesSheet({ state, onClose }: OverlayProps<"scheduled">) {
  const t = useT();
  const messages = useScheduled(state.chatId);
  const list = scheduledIn(state.chatId);
  // One flag for the whole list: while it is set, the buttons of every row are disabled, not just
  // those of the message being handled.
  const isBusy = useStore(list.isBusy);

  // Runs an action and turns a rejection into a toast with the given text. It doesn't pass the
  // error on, so click handlers can start it without awaiting it. The action's result is ignored:
  // success shows no message here.
  const act = async (deed: () => Promise<unknown>, failed: string) => {
    try {
      await deed();
    } catch (error) {
      toastFailure(error, failed);
    }
  };
  // Takes the whole message but needs only its id. Unlike sending now, deleting asks first, and
  // the request is made only after a yes.
  const remove = async ({ id }: ScheduledMessage) => {
    const isSure = await askConfirm(t("Не отправлять это сообщение?"), { ok: t("Удалить") });
    if (isSure) await act(() => list.remove(id), "Не удалось удалить");
  };
  // A message that failed to go out stays in the list with its error, and keeps the same three
  // buttons, so it can be sent again, moved or deleted.
  return (
    <Sheet
      title={t("Отложенные сообщения")}
      icon={CalendarClock}
      onClose={onClose}
      className="wide:max-w-110"
      style={{ maxHeight: "75dvh" }}
    >
      {messages.length === 0 && (
        <p role="status" className="py-8 text-center text-muted-foreground">
          {t("Отложенных сообщений нет")}
        </p>
      )}
      <ul className="divided">
        {messages.map((message) => (
          <li key={message.id} className="grid gap-1.5 py-3 first:pt-0 last:pb-0">
            <p className="flex items-center gap-1.5 text-small font-semibold text-primary">
              {formatSendTime(message.send_at)}
              {message.silent && (
                <span className="flex items-center gap-1 font-normal text-muted-foreground">
                  <BellOff size={14} aria-hidden /> {t("без звука")}
                </span>
              )}
            </p>
            <div className="line-clamp-3 text-row whitespace-pre-wrap [overflow-wrap:anywhere]">
              <RichText text={message.content} entities={message.entities} seed={message.id} />
            </div>
            {message.error && (
              <p className="text-small text-destructive">
                {t("Не отправилось: {error}", { error: t(message.error) })}
              </p>
            )}
            <div className="-ml-3 flex flex-wrap items-center">
              <Button
                size="small"
                variant="ghost"
                disabled={isBusy}
                onClick={() => void act(() => list.sendNow(message.id), "Не удалось отправить")}
              >
                <Send size={16} aria-hidden />
                {t("Отправить сейчас")}
              </Button>
              <Button
                size="small"
                variant="ghost"
                disabled={isBusy}
                onClick={() => state.open({ kind: "reschedule", message })}
              >
                <Clock size={16} aria-hidden />
                {t("Перенести")}
              </Button>
              <IconButton
                label={t("Удалить")}
                disabled={isBusy}
                onClick={() => void remove(message)}
                className="ml-auto text-destructive"
              >
                <Trash2 size={18} />
              </IconButton>
            </div>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
