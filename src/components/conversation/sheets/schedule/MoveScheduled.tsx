/*
 * Opens the time picker at the message's present send time and moves the message to the time
 * picked. The chat's scheduled list does the move and supplies the busy flag that blocks the
 * picker meanwhile.
 */
import type { OverlayProps } from "@/components/conversation/state";
import { useOwnClose } from "@/components/kit";
import { formatSendTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { scheduledIn } from "@/stores/scheduled";
import { ScheduleSheet } from "./ScheduleSheet";

/** Gives a scheduled message another time. */
export default function MoveScheduled({ state, overlay, onClose }: OverlayProps<"reschedule">) {
  const t = useT();
  const { id, send_at } = overlay.message;
  const list = scheduledIn(state.chatId);
  const close = useOwnClose(onClose);
  const rescheduleMessageAt = async (at: Date) => {
    try {
      // A falsy result ends quietly, with neither a toast nor closing, and a thrown error shows a
      // toast. In both cases the sheet stays open for another try.
      if (!(await list.move(id, at))) return;
      toast.success(t("Отправится {when}", { when: formatSendTime(at) }));
      close();
    } catch (error) {
      toastFailure(error, "Не удалось перенести");
    }
  };
  return (
    <ScheduleSheet
      title={t("Перенести отправку")}
      initial={new Date(send_at)}
      busy={useStore(list.isBusy)}
      onPick={(at) => void rescheduleMessageAt(at)}
      onClose={onClose}
    />
  );
}
