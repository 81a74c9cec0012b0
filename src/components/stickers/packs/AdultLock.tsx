/*
 * Marks packs for adults with a badge and stands in for their content with a notice.
 * canEnableAdult() decides which notice appears: either it explains the setting and offers a
 * button to the privacy page, or it only says that such packs aren't shown here.
 */
import { Lock } from "lucide-react";
import { buttonLook, Card } from "@/components/kit";
import { canEnableAdult } from "@/platform/device";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";

/** Behind the name of a pack for adults. */
export const AdultBadge = () => (
  <span className="inline-block rounded-pill bg-destructive/15 px-2 py-0.5 align-middle text-tiny font-semibold text-destructive">
    18+
  </span>
);

/** Shown in place of an adult pack's content to users who haven't allowed it. */
export function AdultPackNotice() {
  const t = useT();
  // The text and the button depend on the same check and must change together: the first text
  // tells the user to switch on a setting, and the button leads there; the other text names no
  // setting, so no button follows it.
  return (
    <Card className="grid justify-items-start gap-2 p-4">
      <p className="flex items-center gap-2 text-row font-semibold">
        <Lock size={18} className="text-destructive" />
        {t("Пак для взрослых")}
      </p>
      <p className="text-small text-muted-foreground">
        {canEnableAdult()
          ? t(
              "Автор или модератор пометил его 18+. Чтобы открыть и добавить такой пак, включите «Показывать 18+» в настройках.",
            )
          : t("Автор или модератор отметил его как пак для взрослых — здесь такие паки не показываются.")}
      </p>
      {canEnableAdult() && (
        <button
          type="button"
          className={buttonLook("secondary")}
          onClick={() => navigate("/profile/privacy")}
        >
          {t("Открыть настройки")}
        </button>
      )}
    </Card>
  );
}
