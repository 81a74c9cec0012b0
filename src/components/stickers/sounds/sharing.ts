/*
 * Shares a pack's link and tells the outcome by toast; a pack without an id is refused first, and
 * outcomes other than "copied" and "error" stay silent.
 */
import { translate } from "@/platform/i18n";
import { shareSoundPackLink } from "@/platform/links";
import { toast } from "@/platform/toast";

export async function sharePack(name: string, id: string | null | undefined): Promise<void> {
  if (!id) {
    toast.error(translate("У этого пака нет ссылки"));
    return;
  }
  const outcome = await shareSoundPackLink(name, id);
  if (outcome === "copied") toast.success(translate("Ссылка скопирована"));
  if (outcome === "error") toast.error(translate("Не удалось поделиться"));
}
