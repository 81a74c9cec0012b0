import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ShareOutcome } from "./sharing";

/** Says what came of sharing a link; a sheet of the system's speaks for itself. */
export function tellShared(outcome: ShareOutcome): void {
  if (outcome === "copied") toast.success(translate("Ссылка скопирована"));
  if (outcome === "error") toast.error(translate("Не удалось поделиться"));
}
