/*
 * Asks for the password and deletes the account with it, after a warning about what will be lost.
 * The form sends one request at a time: the busy flag goes up before the request and comes down
 * only when it fails.
 */
import { Trash2 } from "lucide-react";
import { type FormEvent, useState } from "react";
import { Button, Card, Input, Label, SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { deleteAccount } from "@/server/session";
import { useOwnProfile } from "@/stores/profile";

/** Deletes the account, after its password. */
export default function ProfileDeleteAccount() {
  const t = useT();
  // Undefined until there is a record; the hidden field then holds an empty string, which keeps it
  // a controlled input.
  const username = useOwnProfile()?.username;
  const [password, setPassword] = useState("");
  const [isBusy, setBusy] = useState(false);
  const submit = async (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // Stops an empty password and a submit during a running request, whatever set it off; the
    // disabled button shows the same condition.
    if (!password || isBusy) return;
    setBusy(true);
    try {
      // Nothing follows here on success, and the flag stays up, so the button can't be pressed
      // again while the page is still shown.
      await deleteAccount(password);
    } catch (error) {
      toastFailure(error, "Не удалось удалить аккаунт");
      // The typed password is kept, so that a mistake in it can be corrected and sent again.
      setBusy(false);
    }
  };
  return (
    <SettingsPage title={t("Удалить аккаунт")} className="gap-4">
      <Card className="flex gap-3 p-4">
        <Trash2 size={20} className="shrink-0 text-destructive" />
        <div className="grid gap-1">
          <p className="font-semibold text-destructive">{t("Это навсегда")}</p>
          <p className="text-small text-muted-foreground">
            {t(
              "Сразу и без возможности восстановить удалятся: профиль, все ваши сообщения, личные чаты, «Избранное», ваши каналы, боты, паки стикеров и звуков. Группы останутся у участников, но без ваших сообщений. Логин освободится.",
            )}
          </p>
        </div>
      </Card>
      <form onSubmit={submit} className="grid gap-4">
        {/* password managers look for a name before the password, and would offer another account's without it */}
        <input type="text" autoComplete="username" value={username ?? ""} readOnly hidden />
        <Card className="grid gap-2 p-4">
          <Label htmlFor="account-password">{t("Пароль от аккаунта")}</Label>
          <Input
            id="account-password"
            type="password"
            autoComplete="current-password"
            value={password}
            onChange={(event) => setPassword(event.target.value)}
          />
        </Card>
        <Button type="submit" variant="destructive" disabled={!password || isBusy}>
          {t(isBusy ? "Удаляю…" : "Удалить аккаунт навсегда")}
        </Button>
      </form>
    </SettingsPage>
  );
}
