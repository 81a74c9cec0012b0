/*
 * Binds an address in two steps within one component: an address goes to the server, then the code
 * from the letter goes back. Which form shows depends on sentTo alone, so setting or emptying it
 * is what moves between the steps. A confirmed code patches the own profile in the store and
 * resets the fields before onBound runs.
 */
import { type FormEvent, useState } from "react";
import { Button, Input, Label, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { patchOwnProfile } from "@/stores/profile";
import { CodeInput, isWholeCode } from "./CodeInput";

interface EmailBindFormProps {
  /** An address is bound already: another one takes its place. */
  verified?: boolean;
  /** The address is confirmed; gives the profile's changed fields, which the cached profile has by now. */
  onBound?: (changes: Partial<ProfileRecord>) => void;
  autoFocus?: boolean;
}

/** Binds an address for recovering the password: sends a code there and takes it back. */
export function EmailBindForm({ verified = false, onBound, autoFocus = false }: EmailBindFormProps) {
  const t = useT();
  const [address, setAddress] = useState("");
  const [code, setCode] = useState("");
  /** Where the code went; empty while an address is being asked for. */
  const [sentTo, setSentTo] = useState("");
  // Both steps share this flag, so the button of the step on screen is disabled and relabelled
  // while its request runs.
  const [isBusy, run] = useBusy();

  const sendCode = (event: FormEvent) => {
    event.preventDefault();
    const wanted = address.trim().toLowerCase();
    if (!wanted) return;
    void run(async () => {
      const { email } = await api.setEmail(wanted);
      // The server's spelling of the address is shown if it gives one, otherwise the one just
      // sent.
      setSentTo(email || wanted);
      // Going back for another address leaves the typed code in place, so it is emptied here for
      // the new letter.
      setCode("");
      toast.success(t("Код отправлен — проверьте почту"));
    }, "Не удалось отправить код");
  };

  const confirm = (event: FormEvent) => {
    event.preventDefault();
    if (!isWholeCode(code)) return;
    void run(async () => {
      // A refused code throws here: the lines below don't run, and the code stays in its field to
      // be corrected.
      const changes = await api.confirmEmail(code);
      patchOwnProfile(changes);
      setSentTo("");
      setAddress("");
      setCode("");
      toast.success(t("Почта привязана"));
      onBound?.(changes);
    }, "Не удалось подтвердить");
  };

  if (sentTo) {
    return (
      <form onSubmit={confirm} className="grid gap-3">
        <p className="text-row">{t("Код из письма на {email}. Действует 15 минут.", { email: sentTo })}</p>
        <CodeInput aria-label={t("Код из письма")} autoFocus value={code} onCode={setCode} />
        <Button type="submit" disabled={isBusy || !isWholeCode(code)}>
          {isBusy ? t("Проверяю…") : t("Подтвердить")}
        </Button>
        <Button variant="ghost" onClick={() => setSentTo("")}>
          {t("Другой адрес")}
        </Button>
      </form>
    );
  }
  return (
    <form onSubmit={sendCode} className="grid gap-3">
      <Label htmlFor="recovery-address">{verified ? t("Сменить почту") : t("Адрес почты")}</Label>
      <Input
        id="recovery-address"
        type="email"
        autoComplete="email"
        autoFocus={autoFocus}
        placeholder="name@example.com"
        value={address}
        onChange={(event) => setAddress(event.target.value)}
        className="h-11"
      />
      <Button type="submit" disabled={isBusy || address.trim() === ""}>
        {isBusy ? t("Отправляю…") : t("Отправить код")}
      </Button>
    </form>
  );
}
