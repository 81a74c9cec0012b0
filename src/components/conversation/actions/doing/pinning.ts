/*
 * Tells whether a message is the pinned one of its chat, and pins or unpins it with a toast for
 * the outcome.
 */
import type { WindowState } from "@/components/conversation/state";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { pinMessage } from "@/stores/conversation";
import { readRow } from "./reading";

export const isPinned = ({ conversation }: WindowState, key: string): boolean => {
  const pinned = conversation.record.get()?.pinned_message;
  // The record holds a message id while the window works with keys, so the id is translated before
  // comparing.
  return pinned != null && conversation.keyOf(pinned.id) === key;
};

export async function togglePin(state: WindowState, key: string): Promise<void> {
  const row = readRow(state, key);
  if (!row) return;
  // Settled before the request, so the toast names what was asked for even if the record changes
  // meanwhile.
  const pin = !isPinned(state, key);
  try {
    await pinMessage(state.chatId, row.id, pin);
    toast.success(translate(pin ? "Закреплено" : "Откреплено"));
  } catch (error) {
    toastFailure(error, "Не удалось");
  }
}
