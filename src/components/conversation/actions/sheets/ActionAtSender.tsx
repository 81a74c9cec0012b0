/*
 * Lets the reader pick an action and sends it at the author of one message. The row is looked up
 * by its key, and without it nothing is drawn. A pick closes the sheet first, then sends through
 * the composer.
 */
import { sendActionMessage } from "@/components/conversation/composer";
import type { OverlayProps } from "@/components/conversation/state";
import { ActionSheet } from "@/components/stickers/actions";
import { useT } from "@/platform/i18n";
import { authorOf } from "@/stores/conversation";
import { readRow } from "../doing/reading";

/** Does something to who wrote a message. */
export default function ActionAtSender({ state, overlay: { key }, onClose }: OverlayProps<"action">) {
  const t = useT();
  const row = readRow(state, key);
  if (!row) return null;
  return (
    <ActionSheet
      title={t("Действие для {name}", { name: row.sender?.username ?? "" })}
      onClose={onClose}
      onPick={(action) => {
        onClose();
        sendActionMessage(state, action, authorOf(row));
      }}
    />
  );
}
