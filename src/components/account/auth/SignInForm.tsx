/*
 * Draws the two-slide form and decides when it may move on or submit, while login, password, mode
 * and slide belong to the owner and change only through callbacks. Both slides stand side by side
 * in a clipped row that is shifted by its full width, so the hidden one stays in the document and
 * has to be kept out of reach by hand. Moving between slides reports the new slide first and
 * focuses its field after a delay. Consent and the visibility of the password are kept here, and
 * the consent leaves only as the argument of onSubmit.
 */
import { ChevronLeft, Eye, EyeOff } from "lucide-react";
import {
  type FormEvent,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from "react";
import { Button, classes, IconButton, Input, Label, MaskIcon, Spinner } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { AUTH_TOAST, type AuthMode } from "./signing-in";
import { TextLink } from "./TextLink";

export type Slide = "login" | "password";

/** When the slide has nearly arrived: the browser scrolls to a focused field, which would break the slide. */
const FOCUS_DELAY_MS = 260;
/**
 * Shared by the moving row and the folding consent, so that both finish together. It is capped at
 * 300 ms, which the focus delay is measured against: change one with the other in mind.
 */
const SLIDING = "duration-[min(300ms,var(--transition-duration-screen))] ease-screen";
/** Browsers paint filled-in fields in a colour of their own, which no theme knows. */
const FIELD =
  "h-11 autofill:[-webkit-text-fill-color:var(--color-foreground)] autofill:[box-shadow:inset_0_0_0_60px_var(--color-surface-3)]";

interface SignInFormProps {
  mode: AuthMode;
  slide: Slide;
  onSlide: (slide: Slide) => void;
  login: string;
  onLogin: (login: string) => void;
  password: string;
  onPassword: (password: string) => void;
  passwordField: RefObject<HTMLInputElement | null>;
  isBusy: boolean;
  onSubmit: (acceptsTerms: boolean) => void;
  /** A link to one of the legal texts. */
  onRead: (text: "terms" | "privacy") => void;
}

/**
 * First the name, then the password, on two slides of one form: password managers fill both fields at once, so both
 * are always there.
 */
export function SignInForm(props: SignInFormProps) {
  const { mode, slide, login, password, passwordField, isBusy } = props;
  const t = useT();
  const loginField = useRef<HTMLInputElement>(null);
  const [isPasswordShown, setPasswordShown] = useState(false);
  // The form stays mounted when the mode changes, so a tick given for a sign-up outlasts a visit
  // to the sign-in mode. That is why the submit handler combines it with isSignUp.
  const [isConsentGiven, setConsentGiven] = useState(false);
  const isSignUp = mode === "sign-up";
  const isFirst = slide === "login";
  // Signing in needs just a password that isn't empty; signing up needs the consent too. The
  // submit button and the submit handler both go by this value.
  const canSubmit = password !== "" && (!isSignUp || isConsentGiven);

  // Holds the cancel function of the pending focus, and stays undefined until the first move.
  const stopFocus = useRef<() => void>(undefined);
  // The outer function does nothing but return the cleanup, which cancels a focus still waiting
  // when the form is removed.
  useEffect(() => () => stopFocus.current?.(), []);
  const slideTo = (next: Slide, field: RefObject<HTMLInputElement | null>) => {
    props.onSlide(next);
    // Going forth and back within 260 ms would otherwise leave two timers, and the older one would
    // focus a field on the slide that has just been left.
    stopFocus.current?.();
    stopFocus.current = after(FOCUS_DELAY_MS, () => field.current?.focus({ preventScroll: true }));
  };

  const goOn = () => {
    // A login of spaces alone counts as empty. The button is disabled then, but Enter gets here
    // too and deserves an answer.
    if (login.trim()) slideTo("password", passwordField);
    else toast.error(t("Введите логин"), AUTH_TOAST);
  };
  const onLoginKey = (event: KeyboardEvent) => {
    // While an input method is composing, Enter confirms its suggestion and must not move the form
    // on.
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    // Enter would submit the form when a password is filled in already
    event.preventDefault();
    goOn();
  };
  const onSubmit = (event: FormEvent) => {
    // Keeps the browser from sending the form itself and loading a new page.
    event.preventDefault();
    // A submit can also come while the login slide is shown, for instance from a password manager.
    // It then leads to the password slide instead of signing in unseen.
    if (isFirst) goOn();
    else if (canSubmit && !isBusy) props.onSubmit(isSignUp && isConsentGiven);
  };

  return (
    <form onSubmit={onSubmit} className="-mx-1 overflow-clip">
      <div
        className={classes("flex items-start transition-transform", SLIDING, !isFirst && "-translate-x-full")}
      >
        <SlideBox isShown={isFirst}>
          <div className="flex h-8 items-center">
            <Label htmlFor="auth-login">{isSignUp ? t("Имя пользователя") : t("Логин")}</Label>
          </div>
          <div className="relative">
            <Input
              ref={loginField}
              id="auth-login"
              name="username"
              placeholder="username"
              autoComplete="username"
              autoCapitalize="none"
              autoCorrect="off"
              spellCheck={false}
              enterKeyHint="next"
              tabIndex={isFirst ? undefined : -1}
              value={login}
              onChange={(event) => props.onLogin(event.target.value)}
              onKeyDown={onLoginKey}
              className={classes(FIELD, "pr-12")}
            />
            {login !== "" && (
              <IconButton
                label={t("Очистить")}
                tabIndex={isFirst ? undefined : -1}
                onClick={() => {
                  // This button is drawn only while there is a login, so clearing removes it from
                  // under the focus. The next line therefore moves the focus into the field.
                  props.onLogin("");
                  loginField.current?.focus();
                }}
                className={IN_FIELD}
              >
                <MaskIcon name="close" size={16} />
              </IconButton>
            )}
          </div>
          <Button
            disabled={login.trim() === ""}
            tabIndex={isFirst ? undefined : -1}
            onClick={goOn}
            className="mt-4 w-full"
          >
            {t("Далее")}
          </Button>
        </SlideBox>

        <SlideBox isShown={!isFirst}>
          <div className="flex h-8 items-center justify-between gap-3">
            <Label htmlFor="auth-password" className="shrink-0">
              {t("Пароль")}
            </Label>
            <button
              type="button"
              tabIndex={isFirst ? -1 : undefined}
              onClick={() => slideTo("login", loginField)}
              className="press touch-area -mr-1 flex min-w-0 items-center gap-0.5 rounded-control py-1 pr-2.5 pl-1 text-small font-medium text-primary hover:bg-primary/8"
            >
              <ChevronLeft size={16} className="shrink-0" />
              <span className="truncate">{login.trim() || "…"}</span>
            </button>
          </div>
          <div className="relative">
            <Input
              ref={passwordField}
              id="auth-password"
              name="password"
              type={isPasswordShown ? "text" : "password"}
              placeholder="••••••••"
              autoComplete={isSignUp ? "new-password" : "current-password"}
              autoCapitalize="none"
              autoCorrect="off"
              spellCheck={false}
              enterKeyHint="go"
              tabIndex={isFirst ? -1 : undefined}
              value={password}
              onChange={(event) => props.onPassword(event.target.value)}
              className={classes(FIELD, "pr-12")}
            />
            <IconButton
              label={isPasswordShown ? t("Скрыть пароль") : t("Показать пароль")}
              tabIndex={isFirst ? -1 : undefined}
              onClick={() => setPasswordShown(!isPasswordShown)}
              className={IN_FIELD}
            >
              {isPasswordShown ? <EyeOff size={18} /> : <Eye size={18} />}
            </IconButton>
          </div>
          {isSignUp && (
            // folded while the login's shorter slide is shown: else there would be a gap below it
            <div
              className={classes(
                "grid transition-[grid-template-rows]",
                SLIDING,
                isFirst ? "grid-rows-[0fr]" : "grid-rows-[1fr]",
              )}
            >
              <div className="-mx-1 min-h-0 overflow-clip px-1">
                <Consent
                  isReachable={!isFirst}
                  isGiven={isConsentGiven}
                  onChange={setConsentGiven}
                  onRead={props.onRead}
                />
              </div>
            </div>
          )}
          <Button
            type="submit"
            disabled={isBusy || !canSubmit}
            aria-busy={isBusy}
            tabIndex={isFirst ? -1 : undefined}
            className="mt-4 w-full"
          >
            {isBusy ? (
              <>
                <Spinner /> {t("Загрузка...")}
              </>
            ) : isSignUp ? (
              t("Создать аккаунт")
            ) : (
              t("Войти в OVK")
            )}
          </Button>
        </SlideBox>
      </div>
    </form>
  );
}

/**
 * Declared below the component that uses it, which works because the name is read only on
 * rendering, after the whole module has run.
 */
const IN_FIELD = "absolute inset-y-0 right-1 my-auto size-9 text-muted-foreground";

/** The padding is room for focus rings, which the form's edge would cut off. */
function SlideBox({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  // aria-hidden hides the slide from screen readers but doesn't take its controls out of the Tab
  // order. Hence each control on a slide sets tabIndex to -1 itself while its slide is away, and a
  // new one has to do the same; otherwise Tab could reach a field outside the visible area.
  return (
    <div aria-hidden={!isShown} className="w-full shrink-0 px-1 pb-1">
      {children}
    </div>
  );
}

interface ConsentProps {
  isReachable: boolean;
  isGiven: boolean;
  onChange: (isGiven: boolean) => void;
  onRead: SignInFormProps["onRead"];
}

/**
 * Holds no state: the tick comes from the form and goes back through onChange. The links sit
 * inside the label's sentence, so a translation can place them wherever its grammar wants.
 */
function Consent({ isReachable, isGiven, onChange, onRead }: ConsentProps) {
  const t = useT();
  // Undefined leaves the controls their natural place in the Tab order, while -1 takes them out of
  // it.
  const tabIndex = isReachable ? undefined : -1;
  // The keys must match the placeholders in the sentence, braces included. The split below keeps
  // the placeholders because its pattern captures them: "A {terms} B {privacy}." gives "A ",
  // "{terms}", " B ", "{privacy}" and ".". Pieces found here become links, and the others stay as
  // text. A placeholder that has no key here would be shown as it is written.
  const links: Record<string, ReactNode> = {
    "{terms}": (
      <ConsentLink key="terms" tabIndex={tabIndex} onOpen={() => onRead("terms")}>
        {t("правила")}
      </ConsentLink>
    ),
    "{privacy}": (
      <ConsentLink key="privacy" tabIndex={tabIndex} onOpen={() => onRead("privacy")}>
        {t("политику конфиденциальности")}
      </ConsentLink>
    ),
  };
  // languages put the links in different places
  const parts = t("Мне есть 17 лет, я принимаю {terms} и {privacy}.").split(/(\{\w+\})/);
  return (
    <div className="mt-4 grid gap-2 text-small">
      <label className="flex items-start gap-[10px]">
        <input
          type="checkbox"
          tabIndex={tabIndex}
          checked={isGiven}
          onChange={(event) => onChange(event.target.checked)}
          className="size-[18px] shrink-0 accent-primary"
        />
        <span>{parts.map((part) => links[part] ?? part)}</span>
      </label>
      <p className="text-muted-foreground">
        {t(
          "Нулевая терпимость к недопустимому контенту и оскорблениям: на сообщение или человека можно пожаловаться и заблокировать его, нарушителей удаляем в течение суток.",
        )}
      </p>
    </div>
  );
}

/**
 * Takes tabIndex from outside because it is folded away with the consent and must leave the Tab
 * order with it.
 */
function ConsentLink(props: { tabIndex?: number; onOpen: () => void; children: ReactNode }) {
  return (
    <TextLink
      tabIndex={props.tabIndex}
      onClick={(event) => {
        // it stands inside the box's label: reading must not tick the box
        event.preventDefault();
        props.onOpen();
      }}
    >
      {props.children}
    </TextLink>
  );
}
