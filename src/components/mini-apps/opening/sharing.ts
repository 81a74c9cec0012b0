import { translate } from "@/platform/i18n";
import { shareBotAppLink } from "@/platform/links";
import { toast } from "@/platform/toast";

/** Shares the link that opens a bot's app, and says what came of it. */
export async function shareMiniApp(title: string, username: string): Promise<void> {
  const outcome = await shareBotAppLink(title || username, username);
  if (outcome === "copied") toast.success(translate("Ссылка скопирована"));
  if (outcome === "error") toast.error(translate("Не удалось поделиться"));
}
