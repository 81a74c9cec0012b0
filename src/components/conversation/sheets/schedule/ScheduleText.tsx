/*
 * Turns the composer's text into a scheduled message, with its formatting, reply and silent flag.
 * The text is read when a time is picked, and is removed from the field or the draft only after
 * the list has taken the message. A failure therefore leaves what was written in place.
 */
import type { OverlayProps } from "@/components/conversation/state";
import { useOwnClose } from "@/components/kit";
import { formatSendTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { readDraft, saveDraft } from "@/stores/drafts";
import { scheduledIn } from "@/stores/scheduled";
import { ScheduleSheet } from "./ScheduleSheet";

/** Takes what is written out of the composer, to be sent at another time. */
export default function ScheduleText({ state, overlay, onClose }: OverlayProps<"schedule">) {
  const t = useT();
  const list = scheduledIn(state.chatId);
  const close = useOwnClose(onClose);
  const scheduleDraft = async (at: Date) => {
    // Read before the first await, so the reply and the text compared later belong to the moment
    // of the pick.
    const { replyTo, composerText } = state.composer.get();
    const { text: content, entities } = state.field.current?.read() ?? { text: "", entities: [] };
    // Without a field or text there is nothing to schedule, so the sheet just closes.
    if (!content) return close();
    try {
      // The reply is known by its local key and the server needs its own id. If none comes back,
      // the message is scheduled without a reply.
      const reply_to_id = replyTo && (await state.conversation.serverId(replyTo.key));
      const isDone = await list.add({
        send_at: at.toISOString(),
        content,
        entities,
        ...(reply_to_id && { reply_to_id, reply_quote: replyTo.quote }),
        ...(overlay.silent && { silent: true }),
      });
      // A falsy result keeps both the text and the open sheet.
      if (!isDone) return;
      // the sheet may be closed by now, and more written
      if (state.field.current?.read().text === content) state.field.current.clear();
      // the chat is closed: its draft would be sent a second time
      else if (!state.field.current && readDraft(state.chatId) === composerText) saveDraft(state.chatId, "");
      toast.success(t("Отправится {when}", { when: formatSendTime(at) }));
      close();
    } catch (error) {
      toastFailure(error, "Не удалось отложить сообщение");
    }
  };
  return (
    <ScheduleSheet
      title={t("Отложенная отправка")}
      busy={useStore(list.isBusy)}
      onPick={(at) => void scheduleDraft(at)}
      onClose={onClose}
    />
  );
}
