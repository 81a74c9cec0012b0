import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ShareOutcome } from "./sharing";

/** Tells the user whether the link was copied; the system's share sheet needs no message. */
export function tellShared(outcome: ShareOutcome): void {
  if (outcome === "copied") toast.success(translate("Ссылка скопирована"));
  if (outcome === "error") toast.error(translate("Не удалось поделиться"));
}
