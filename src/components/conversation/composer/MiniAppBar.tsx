/*
 * Shows a button that opens a bot's mini app from the chat with that bot. The other side of the
 * chat is worked out from the chat and one's own id.
 */
import { AppWindow } from "lucide-react";
import type { WindowState } from "@/components/conversation/state";
import { openMiniApp } from "@/components/mini-apps/opening";
import { useT } from "@/platform/i18n";
import { peerOf } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";
import { keepFocus } from "./pressing";

/** In the chat with a bot that has an app. */
export function MiniAppBar({ state: { chatId } }: { state: WindowState }) {
  const t = useT();
  const bot = peerOf(useChat(chatId), useOwnId());
  // No peer, a person, and a bot whose webapp_url is missing or empty all end here, after the
  // hooks have run.
  if (!bot?.is_bot || !bot.webapp_url) return null;
  const { id: botId, username: botName, webapp_title } = bot;
  // An empty webapp_title falls back to the general label.
  return (
    <button
      type="button"
      {...keepFocus}
      onClick={() => void openMiniApp({ botId, botName, chatId })}
      className="press focus-inside flex min-h-10 w-full items-center justify-center gap-2 rounded-[14px] px-3 text-row font-semibold text-primary hover:bg-primary/8"
    >
      <AppWindow size={18} aria-hidden className="shrink-0" />
      <span className="truncate">{webapp_title || t("Открыть приложение")}</span>
    </button>
  );
}
