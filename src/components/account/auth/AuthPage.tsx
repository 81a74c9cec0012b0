/*
 * Shows the sign-in screen and holds the state that the form, the recovery sheet and the legal
 * texts share. While a stored session is checked, only an empty background is drawn; otherwise the
 * form reports input and slide changes upwards, and this component keeps them. A submit enters the
 * account and then leaves for the wanted page, by way of the onboarding if that hasn't been done.
 * Recovery hands back a login, which puts the form on its password slide, and one ref shared by
 * form and sheet lets the sheet focus that field.
 */
import { useEffect, useRef, useState } from "react";
import { useNavigate, useSearchParams } from "react-router";
import { APP_LOGO_URL } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";
import { safeNextPath } from "@/platform/links";
import { toast } from "@/platform/toast";
import { useKeyboardInset } from "@/platform/viewport";
import { takeFarewell } from "@/server/session";
import { applyPendingAura, isOnboarded, resetEmailPrompt } from "@/stores/onboarding";
import { Backdrop } from "./Backdrop";
import { RotatingQuote } from "./RotatingQuote";
import { useReturning } from "./returning";
import { SignInForm, type Slide } from "./SignInForm";
import { AUTH_TOAST, type AuthMode, describeFailure, enterAccount } from "./signing-in";
import { TextLink } from "./TextLink";

const ForgotPasswordSheet = lazySheet(() => import("./ForgotPasswordSheet"));
const LegalLayer = lazySheet(() => import("./LegalLayer"));

/** Where people wanted to go; this page itself would only send them on to itself. */
function readTarget(next: string | null): string {
  // Without a usable path people land in /chat. The pattern asks for a query, a hash or the end
  // right after the name, so /auth, /auth/ and /auth?next=/x are turned away while /authors is
  // kept.
  const path = safeNextPath(next);
  return path && !/^\/auth\/?([?#]|$)/i.test(path) ? path : "/chat";
}

interface AuthPageProps {
  /** The onboarding, which follows the sign-in on a new device. */
  welcome?: { prefetch(): Promise<unknown> };
}

/** Where people sign in, create an account or recover one: all that a signed-out visitor gets of the client. */
export default function AuthPage({ welcome }: AuthPageProps) {
  const t = useT();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const target = readTarget(query.get("next"));
  const isReturning = useReturning(() => navigate(target, { replace: true }));

  const [mode, setMode] = useState<AuthMode>("sign-in");
  const [slide, setSlide] = useState<Slide>("login");
  // Login and password live here and not in the form, because recovery starts from the typed login
  // and later replaces both.
  const [login, setLogin] = useState("");
  const [password, setPassword] = useState("");
  const [isBusy, setBusy] = useState(false);
  const [openText, setOpenText] = useState<"terms" | "privacy" | null>(null);
  const [isRecovering, setRecovering] = useState(false);
  const passwordField = useRef<HTMLInputElement>(null);
  const keyboardInset = useKeyboardInset();

  useEffect(() => {
    const farewell = takeFarewell();
    if (farewell) toast(farewell, AUTH_TOAST);
  }, []);

  // loads the onboarding while the password is typed: else an empty page would come first
  const isNearlyIn = slide === "password" && !isOnboarded();
  useEffect(() => {
    if (isNearlyIn) void welcome?.prefetch();
  }, [isNearlyIn, welcome]);

  const switchMode = () => {
    // The login is kept for the other mode. The password is dropped, and the form starts again at
    // its first slide.
    setMode(mode === "sign-in" ? "sign-up" : "sign-in");
    setSlide("login");
    setPassword("");
  };

  const submit = async (acceptsTerms: boolean) => {
    setBusy(true);
    try {
      // Only the login is trimmed: spaces at either end of a password belong to it. Everything
      // below waits for this call, so a refused sign-in changes neither the onboarding's state nor
      // the page.
      await enterAccount(mode, login.trim(), password, acceptsTerms);
      toast.success(t("Ого! Заработало"), AUTH_TOAST);
      await applyPendingAura();
      resetEmailPrompt();
      // The target has to be encoded to survive as a single parameter: /chat?a=1&b=2 becomes
      // next=%2Fchat%3Fa%3D1%26b%3D2, where a bare & would cut it short.
      const next = isOnboarded() ? target : `/onboarding?next=${encodeURIComponent(target)}`;
      // Replaces the history entry, so that Back doesn't lead to the sign-in page again.
      navigate(next, { replace: true });
    } catch (error) {
      toast.error(describeFailure(error), AUTH_TOAST);
    }
    // Reached after success and failure alike, since the catch doesn't throw further.
    setBusy(false);
  };

  const takeNewPassword = (recovered: string) => {
    // Closing the sheet and showing the password slide belong together: the sheet focuses the
    // password field as it closes, and that field must be on the visible slide by then.
    setRecovering(false);
    setMode("sign-in");
    setLogin(recovered);
    setPassword("");
    setSlide("password");
  };

  // Stands below all the hooks, because React needs the same hooks in the same order on every
  // render, and isReturning can change while the page is open.
  if (isReturning) return <div className="h-full bg-background" />;
  return (
    <div className="relative isolate h-full overflow-clip bg-background">
      <Backdrop />
      <main data-scroll className="h-full overflow-y-auto overscroll-contain">
        <div
          className="flex min-h-full flex-col items-center justify-center gap-5 px-edge pt-[calc(var(--sat)+24px)] pb-[calc(var(--sab)+24px)]"
          style={{ marginBottom: keyboardInset }}
        >
          <section className="plate lift-2 w-full max-w-100 p-edge wide:p-8">
            <Masthead />
            <div className="mt-5 mb-3 flex min-h-10 items-center text-row text-muted-foreground">
              {mode === "sign-in" ? (
                <RotatingQuote className="text-balance" />
              ) : (
                <p className="font-semibold text-balance text-foreground">
                  {t("ВЫ КТО ТАКИЕ? Я ВАС ЗВАЛ! ЗАХОДИТЕ!")}
                </p>
              )}
            </div>
            <SignInForm
              mode={mode}
              slide={slide}
              onSlide={setSlide}
              login={login}
              onLogin={setLogin}
              password={password}
              onPassword={setPassword}
              passwordField={passwordField}
              isBusy={isBusy}
              onSubmit={submit}
              onRead={setOpenText}
            />
          </section>
          <div className="flex flex-col items-center gap-3 text-row">
            <p>
              {mode === "sign-in" ? t("Нет аккаунта? ") : t("Уже есть аккаунт? ")}
              <TextLink onClick={switchMode}>
                {mode === "sign-in" ? t("Зарегистрируйтесь") : t("Войдите")}
              </TextLink>
            </p>
            {mode === "sign-in" && (
              <TextLink onClick={() => setRecovering(true)} className="font-normal text-muted-foreground">
                {t("Забыли пароль?")}
              </TextLink>
            )}
          </div>
        </div>
      </main>
      <ForgotPasswordSheet
        open={isRecovering}
        passwordField={passwordField}
        initialLogin={login}
        onClose={() => setRecovering(false)}
        onDone={takeNewPassword}
      />
      {openText && <LegalLayer kind={openText} onClose={() => setOpenText(null)} />}
    </div>
  );
}

function Masthead() {
  const t = useT();
  return (
    <header className="flex flex-wrap items-center gap-3">
      <img src={APP_LOGO_URL} alt="OVK" width={56} height={56} className="size-14 shrink-0" />
      <div className="min-w-min flex-1 wrap-normal">
        <h1 className="text-large font-bold">OVK</h1>
        <p className="text-small text-muted-foreground">{t("народный мессенджер")}</p>
      </div>
      <p className="ml-auto shrink-0 text-right text-tiny font-semibold tracking-wide text-muted-foreground">
        {t("ЛЮДИ.")}
        <br />
        {t("СООБЩЕНИЯ.")}
        <br />
        {t("БЛИЖЕ.")}
      </p>
    </header>
  );
}
