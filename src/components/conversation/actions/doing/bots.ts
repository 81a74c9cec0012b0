import type { BotButton } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { translate } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { readRow, reasonOf } from "./reading";

/** One press at a time. */
export async function pressBotButton(state: WindowState, key: string, { data }: BotButton): Promise<void> {
  const { marks, conversation } = state;
  const row = readRow(state, key);
  if (!row || data === undefined || marks.get().pressingButton) return;
  marks.set((held) => ({ ...held, pressingButton: `${key}:${data}` }));
  try {
    const { message, toast: text, toast_kind, open } = await api.pressButton(row.id, data);
    const changedKey = message?.id && conversation.keyOf(String(message.id));
    if (changedKey) conversation.change(changedKey, (held) => ({ ...held, ...message }));
    if (text) toast[toast_kind === "error" ? "error" : "success"](text);
    // whatever leads out of the client is ignored
    if (open) navigate(open);
  } catch (error) {
    toast.error(reasonOf(error) || translate("Кнопка не сработала"));
  } finally {
    marks.set((held) => ({ ...held, pressingButton: null }));
  }
}
