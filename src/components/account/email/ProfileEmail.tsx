/*
 * Settings page for the recovery address. What it shows follows the own profile in the store:
 * unbinding here and binding in the form both patch that profile, and the page renders again from
 * it without passing results around. That is why the form gets no onBound.
 */
import { Mail, ShieldCheck } from "lucide-react";
import { Button, Card, SettingsPage, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { patchOwnProfile, useOwnProfile } from "@/stores/profile";
import { EmailBindForm } from "./EmailBindForm";

/** The recovery address: what it is for, the bound one, and binding one. */
export default function ProfileEmail() {
  const t = useT();
  const profile = useOwnProfile();
  const [isBusy, run] = useBusy();
  // A profile that isn't there yet, or one without the field, counts as unverified: the card with
  // the address stays away and the form asks for a first address. Being true also proves to
  // TypeScript that profile exists, which the card below relies on.
  const isVerified = profile?.email_verified === true;

  const unbind = () =>
    run(async () => {
      // The patch waits for the server's answer, so a failed request leaves the bound address on
      // screen.
      patchOwnProfile(await api.unlinkEmail());
      toast.success(t("Почта отвязана"));
    }, "Не удалось отвязать");

  return (
    <SettingsPage title={t("Почта")} className="gap-3">
      <Card className="flex gap-3 p-4">
        <Mail size={20} className="shrink-0" />
        <div className="grid gap-1">
          <p className="font-semibold">{t("Только для восстановления пароля")}</p>
          <p className="text-small text-muted-foreground">
            {t(
              "Адрес никому не показывается и для рассылок не используется. Забыли пароль — на экране входа нажмите «Забыли пароль?», код придёт на эту почту.",
            )}
          </p>
        </div>
      </Card>
      {isVerified && (
        <Card className="grid gap-4 p-4">
          <div className="flex gap-3">
            <ShieldCheck size={20} className="shrink-0 text-primary" />
            <div className="grid min-w-0 gap-1">
              <p className="font-semibold wrap-anywhere">{profile.email}</p>
              <p className="text-small text-muted-foreground">{t("Привязана и подтверждена.")}</p>
            </div>
          </div>
          <Button variant="secondary" disabled={isBusy} onClick={unbind}>
            {t("Отвязать")}
          </Button>
        </Card>
      )}
      <Card className="p-4">
        <EmailBindForm verified={isVerified} />
      </Card>
    </SettingsPage>
  );
}
