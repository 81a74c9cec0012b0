import { Mail, ShieldCheck } from "lucide-react";
import { useState } from "react";
import { Button, Card, SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { patchOwnProfile, useOwnProfile } from "@/stores/profile";
import { EmailBindForm } from "./EmailBindForm";

/** The recovery address: what it is for, the bound one, and binding one. */
export default function ProfileEmail() {
  const t = useT();
  const profile = useOwnProfile();
  const [isBusy, setBusy] = useState(false);
  const isVerified = profile?.email_verified === true;

  const unbind = async () => {
    setBusy(true);
    try {
      patchOwnProfile(await api.unlinkEmail());
      toast.success(t("Почта отвязана"));
    } catch (error) {
      toastFailure(error, "Не удалось отвязать");
    }
    setBusy(false);
  };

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
