/*
 * Handles a press on a button under a bot's message. A web app button opens its mini app and sends
 * nothing; otherwise the data goes to the server, whose answer may change a message, show a toast
 * and open a screen. The pressingButton mark is held for the length of that request.
 */
import type { BotButton } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { openMiniApp } from "@/components/mini-apps/opening";
import { publicWebBase } from "@/platform/host";
import { navigate } from "@/platform/links";
import { parseAppLink } from "@/platform/markup";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { readRow } from "./reading";

/** Bots' buttons open only shareable links and the ideas: some other screens do something as soon as they open. */
const mayOpen = (path: string): boolean =>
  path === "/profile/ideas" || (path.startsWith("/") && parseAppLink(publicWebBase() + path) !== null);

/** One press at a time. */
export async function pressBotButton(
  state: WindowState,
  key: string,
  { data, web_app }: BotButton,
): Promise<void> {
  const { marks, conversation } = state;
  const row = readRow(state, key);
  if (web_app?.url) {
    const bot = row?.sender;
    const { url } = web_app;
    if (bot) await openMiniApp({ botId: bot.id, botName: bot.username ?? "", url, chatId: state.chatId });
    return;
  }
  // The mark belongs to the window, so a press under another message is dropped too. Nothing is
  // awaited between this check and setting the mark, so two presses can't both pass.
  if (!row || data === undefined || marks.get().pressingButton) return;
  marks.set((held) => ({ ...held, pressingButton: `${key}:${data}` }));
  try {
    const { message, toast: text, toast_kind, open } = await api.pressButton(row.id, data);
    // The changed message is found by the id in the answer and needn't be the pressed one.
    const changedKey = message?.id && conversation.keyOf(String(message.id));
    if (changedKey) conversation.change(changedKey, (held) => ({ ...held, ...message }));
    if (text) toast[toast_kind === "error" ? "error" : "success"](text);
    if (open && mayOpen(open)) navigate(open);
  } catch (error) {
    toastFailure(error, "Кнопка не сработала");
  } finally {
    marks.set((held) => ({ ...held, pressingButton: null }));
  }
}
