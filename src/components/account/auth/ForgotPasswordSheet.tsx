/*
 * Recovers an account in two steps inside a dialog: a login is sent to request a code, then the
 * code and a new password are sent together. The form keeps its fields above both steps, so the
 * second request uses the login typed in the first. On success the login travels up through finish
 * to the owner, which closes the dialog, and the closing dialog passes the focus to the owner's
 * password field.
 */
import { type FormEvent, type RefObject, useRef, useState } from "react";
import { CodeInput, isWholeCode } from "@/components/account/email";
import { Button, Dialog, DialogContent, DialogHeader, DialogTitle, Input, Label } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { AUTH_TOAST } from "./signing-in";

/**
 * Compared with the raw length: five characters leave the save button disabled, six enable it.
 */
const SHORTEST_PASSWORD = 6;

interface ForgotPasswordSheetProps {
  open: boolean;
  initialLogin: string;
  onClose: () => void;
  /** The password is changed; gives the login for which. */
  onDone: (login: string) => void;
  /** Takes the focus then: the new password is wanted there. */
  passwordField: RefObject<HTMLInputElement | null>;
}

/** A new password for people who can read the account's e-mail. */
export default function ForgotPasswordSheet(props: ForgotPasswordSheetProps) {
  const t = useT();
  // A ref and not state: it is read only while the dialog closes and nothing drawn depends on it.
  const isDone = useRef(false);
  const finish = (login: string) => {
    // Must be set before onDone, which makes the owner close the dialog: the close handler tells
    // success from a plain dismissal by this mark.
    isDone.current = true;
    props.onDone(login);
  };
  return (
    <Dialog open={props.open} onOpenChange={props.onClose}>
      <DialogContent
        onCloseAutoFocus={(event) => {
          // After a plain dismissal the dialog's own handling of the focus is left alone.
          if (!isDone.current) return;
          // Taken back at once, as this component can outlive the closed dialog and the next
          // dismissal may be a plain one.
          isDone.current = false;
          event.preventDefault();
          props.passwordField.current?.focus({ preventScroll: true });
        }}
      >
        <DialogHeader>
          <DialogTitle>{t("Восстановить пароль")}</DialogTitle>
        </DialogHeader>
        <RecoveryForm initialLogin={props.initialLogin} onDone={finish} />
      </DialogContent>
    </Dialog>
  );
}

function RecoveryForm({ initialLogin, onDone }: Pick<ForgotPasswordSheetProps, "initialLogin" | "onDone">) {
  const t = useT();
  const [step, setStep] = useState<"address" | "code">("address");
  // The prop only seeds this state when the form mounts; later changes of it don't reach the
  // field.
  const [login, setLogin] = useState(initialLogin);
  const [code, setCode] = useState("");
  const [password, setPassword] = useState("");
  const [isBusy, setBusy] = useState(false);

  // Runs one request with the busy mark around it. A throw skips the rest of the work, so a failed
  // request leaves the step and the fields as they are. An Error with a message is shown in its
  // own words, and anything else gets the translated fallback.
  const run = async (work: () => Promise<void>, fallback: string) => {
    setBusy(true);
    try {
      await work();
    } catch (error) {
      toast.error((error instanceof Error && error.message) || t(fallback), AUTH_TOAST);
    }
    setBusy(false);
  };
  const sendCode = (event: FormEvent) => {
    event.preventDefault();
    // The promise can be dropped here because run turns a failure into a toast itself.
    void run(async () => {
      await api.forgotPassword(login.trim());
      setCode(""); // a wrong one would take the new one's room
      setStep("code");
      toast(t("Если к аккаунту привязана почта, код уже в пути"), AUTH_TOAST);
    }, "Не удалось отправить код");
  };
  const save = (event: FormEvent) => {
    event.preventDefault();
    void run(async () => {
      // Trimmed just as in sendCode, so both requests name the same account. The password goes out
      // exactly as typed.
      await api.resetPassword(login.trim(), code, password);
      toast.success(t("Пароль изменён — войдите с новым"), AUTH_TOAST);
      onDone(login.trim());
    }, "Не удалось сменить пароль");
  };

  if (step === "address") {
    return (
      <form onSubmit={sendCode} className="grid gap-4">
        <p className="text-row text-pretty text-muted-foreground">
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
            className="h-11"
          />
        </div>
        <Button type="submit" disabled={isBusy || login.trim() === ""}>
          {isBusy ? t("Отправляю…") : t("Отправить код")}
        </Button>
      </form>
    );
  }
  // Going back from here only changes the step: the login and the new password stay filled in, and
  // the code is emptied once another one has been sent.
  return (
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
          className="h-11"
        />
      </div>
      <Button type="submit" disabled={isBusy || !isWholeCode(code) || password.length < SHORTEST_PASSWORD}>
        {isBusy ? t("Сохраняю…") : t("Сменить пароль")}
      </Button>
      <Button variant="ghost" onClick={() => setStep("address")}>
        {t("Отправить код ещё раз")}
      </Button>
    </form>
  );
}
