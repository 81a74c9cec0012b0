/*
 * Resets a forgotten password in two steps: first it asks for a code by login, then it sends that
 * code with a new password. The step only moves on when the request for the code succeeds. Both
 * forms go through the same runner, which blocks the submit buttons while it works and turns
 * failures into toasts. The typed values live above the forms, so going back for another code
 * keeps them. After the change the parent gets the login through onDone.
 */
import { type FormEvent, useState } from "react";
import { CodeInput, isWholeCode } from "@/components/email";
import { Button, Dialog, DialogContent, DialogHeader, DialogTitle, Input, Label } from "@/components/kit";
import { api } from "@/lib/api";
import { useT } from "@/lib/i18n";
import { toast } from "@/lib/toast";

export interface ForgotPasswordSheetProps {
  /**
   * Only the starting value of the field: a later change of this prop doesn't overwrite what has
   * been typed.
   */
  initialLogin: string;
  onClose: () => void;
  /** The password is changed; gives the login for which. */
  onDone: (login: string) => void;
}
/**
 * Counted in UTF-16 units, spaces included, since the password is not trimmed: five keep the
 * button disabled, six enable it.
 */
const SHORTEST_PASSWORD = 6;

/** A new password for people who can read the account's e-mail. */
export default function ForgotPasswordSheet({ initialLogin, onClose, onDone }: ForgotPasswordSheetProps) {
  const t = useT();
  const [step, setStep] = useState<"address" | "code">("address");
  const [login, setLogin] = useState(initialLogin);
  const [code, setCode] = useState("");
  const [password, setPassword] = useState("");
  const [isBusy, setBusy] = useState(false);

  // Runs one request at a time from the form's view: busy is set before the work starts and
  // cleared after it, whether it succeeded or failed. The fallback is passed untranslated and goes
  // through t only when it is shown.
  const run = async (work: () => Promise<void>, fallback: string) => {
    setBusy(true);
    try {
      await work();
    } catch (error) {
      // An error's own message goes first; an empty message, or a thrown value that is no Error,
      // leads to the fallback text.
      toast.error((error instanceof Error && error.message) || t(fallback));
    }
    // Reached after a failure too, because the catch swallows the error; otherwise the form would
    // stay locked after one failed attempt.
    setBusy(false);
  };
  const sendCode = (event: FormEvent) => {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    void run(async () => {
      await api.forgotPassword(login.trim());
      // Comes after the await, so a failed request leaves the user at the login field, free to try
      // again.
      setStep("code");
      toast(t("Если к аккаунту привязана почта, код уже в пути"));
    }, "Не удалось отправить код");
  };
  const save = (event: FormEvent) => {
    event.preventDefault();
    void run(async () => {
      // The login is trimmed just as in sendCode, so both requests name the same account.
      await api.resetPassword(login.trim(), code, password);
      toast.success(t("Пароль изменён — войдите с новым"));
      // Not reached when the reset fails: the dialog then stays with the code and password still
      // filled in.
      onDone(login.trim());
    }, "Не удалось сменить пароль");
  };

  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent>
        <DialogHeader>
          <DialogTitle>{t("Восстановить пароль")}</DialogTitle>
        </DialogHeader>
        {step === "address" ? (
          <form onSubmit={sendCode} className="grid gap-4">
            <p className="text-row text-muted-foreground">
              {t(
                "Код придёт на почту, привязанную в настройках профиля. Если почты нет — восстановить пароль не получится.",
              )}
            </p>
            <div className="grid gap-2">
              <Label htmlFor="recovery-login">{t("Ник или почта")}</Label>
              <Input
                id="recovery-login"
                autoComplete="username"
                autoCapitalize="none"
                autoCorrect="off"
                spellCheck={false}
                value={login}
                onChange={(event) => setLogin(event.target.value)}
              />
            </div>
            <Button type="submit" disabled={isBusy || login.trim() === ""}>
              {isBusy ? t("Отправляю…") : t("Отправить код")}
            </Button>
          </form>
        ) : (
          <form onSubmit={save} className="grid gap-4">
            <div className="grid gap-2">
              <Label htmlFor="recovery-code">{t("Код из письма")}</Label>
              <CodeInput id="recovery-code" autoFocus value={code} onCode={setCode} />
            </div>
            <div className="grid gap-2">
              <Label htmlFor="recovery-password">{t("Новый пароль")}</Label>
              <Input
                id="recovery-password"
                type="password"
                autoComplete="new-password"
                value={password}
                onChange={(event) => setPassword(event.target.value)}
              />
            </div>
            <Button
              type="submit"
              disabled={isBusy || !isWholeCode(code) || password.length < SHORTEST_PASSWORD}
            >
              {isBusy ? t("Сохраняю…") : t("Сменить пароль")}
            </Button>
            <Button variant="ghost" onClick={() => setStep("address")}>
              {t("Отправить код ещё раз")}
            </Button>
          </form>
        )}
      </DialogContent>
    </Dialog>
  );
}
