import { translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { ChatStarter } from "./starter";

/** Opens the direct chat with a person, a new one or the one that is there. */
export async function startDirectChat(personId: string, starter: ChatStarter): Promise<void> {
  try {
    const chat = await api.createDirectChat(personId);
    starter.onChatCreated();
    starter.onSelectChat(chat.id);
  } catch (error) {
    if (error instanceof ApiError && error.message === "exists" && error.chatId) {
      starter.onSelectChat(error.chatId);
      return;
    }
    appLog.error(`Error creating chat: ${describeLogValue(error)}`);
    toast.error(translate("Ошибка создания чата"));
  }
}
