/*
 * Shows one wizard step at a time and leads on to the page the user was heading for. The current
 * step comes from the shared wizard store, so it survives a remount, while the list of steps is
 * worked out from the profile on each render. Choices take effect inside the steps themselves; the
 * buttons here just move to the next step or finish. Finishing marks the device as onboarded,
 * hands over the pending aura and navigates away.
 */
import { useEffect, useRef } from "react";
import { useNavigate, useSearchParams } from "react-router";
import { Backdrop } from "@/components/account/auth";
import { EmailBindForm } from "@/components/account/email";
import { Button, classes, useSettling } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { safeNextPath } from "@/platform/links";
import { useStore } from "@/platform/store";
import { hasAccessToken } from "@/server/api";
import {
  applyPendingAura,
  disableEmailPrompt,
  markEmailPromptShown,
  markOnboarded,
  shouldPromptEmail,
} from "@/stores/onboarding";
import { useOwnProfile } from "@/stores/profile";
import { AuraStep, LanguageStep, StepText, ThemeStep } from "./steps";
import { loadProfile, updateWizard, type WizardStep, wizard } from "./wizard";

/**
 * The order is the order on screen. The e-mail step has to stay last, because it is left out by
 * cutting off the end of the list.
 */
const STEPS: readonly WizardStep[] = ["language", "theme", "aura", "email"];

/** The first run on a device: language, theme, aura, and an address to recover the password with. */
export default function Onboarding() {
  const t = useT();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const { step } = useStore(wizard);
  const profile = useOwnProfile();

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  useEffect(() => {
    if (!hasAccessToken()) {
      // Replacing the entry keeps Back from returning to this page, which would send the user away
      // again.
      navigate("/auth", { replace: true });
      return;
    }
    loadProfile().catch(() => {}); // the cached one does
  }, []);

  const panel = useRef<HTMLDivElement>(null);
  useSettling(panel, step);

  const isEmailStep = step === "email";
  // Depends on the comparison rather than the step, so the mark is made on arriving at the e-mail
  // step and not when moving between the others.
  useEffect(() => {
    if (isEmailStep) markEmailPromptShown();
  }, [isEmailStep]);

  // once shown, the e-mail step stays in the list, though the mark above says "don't ask again"
  const steps = isEmailStep || shouldPromptEmail(profile) ? STEPS : STEPS.slice(0, -1);
  // With the e-mail step left out there are three steps: at "aura" the index is 2, steps[3] is
  // undefined, and the button finishes. With it, the same index gives "email" as the next step.
  const at = steps.indexOf(step);
  const next = steps[at + 1];

  // The aura is sent without waiting, so a slow network doesn't hold the user here. If the query
  // has no "next", or safeNextPath gives nothing for it, the chat list opens. The wizard's entry
  // is replaced, so Back doesn't lead into it again.
  const finish = () => {
    markOnboarded();
    void applyPendingAura();
    navigate(safeNextPath(query.get("next")) ?? "/chat", { replace: true });
  };
  // Serves both "Пропустить" and the main button. Skipping doesn't undo a choice already made at
  // the step, and on the e-mail step, where nothing follows, it finishes just as "Позже" does.
  const advance = () => (next ? updateWizard({ step: next }) : finish());

  return (
    <div className="relative isolate h-full overflow-clip bg-background">
      <Backdrop />
      <main data-scroll className="h-full overflow-y-auto overscroll-contain">
        <div className="mx-auto flex min-h-full max-w-110 flex-col px-edge pt-[calc(var(--sat)+12px)] pb-[calc(var(--sab)+16px)] wide:justify-center">
          <div
            ref={panel}
            className="flex grow flex-col wide:plate wide:min-h-[600px] wide:grow-0 wide:p-8 wide:lift-2"
          >
            <header className="flex min-h-11 flex-wrap items-center justify-between gap-x-3">
              <span aria-hidden className="flex gap-1.5">
                {steps.map((name, index) => (
                  <span
                    key={name}
                    data-dot={index <= at ? "filled" : "empty"}
                    className={classes("h-1.5 w-5 rounded-pill", index <= at ? "bg-primary" : "bg-ink/15")}
                  />
                ))}
              </span>
              <Button variant="ghost" size="small" onClick={advance} className="-mr-2 ml-auto">
                {t("Пропустить")}
              </Button>
            </header>
            <div
              key={step}
              className="flex grow animate-[screen-in_var(--transition-duration-normal)_var(--ease-normal)] flex-col justify-center gap-6 py-6 [--from:24px_0]"
            >
              {step === "language" && <LanguageStep />}
              {step === "theme" && <ThemeStep />}
              {step === "aura" && <AuraStep />}
              {isEmailStep && (
                <>
                  <StepText
                    title={t("Почта для восстановления")}
                    text={t(
                      "Если забудете пароль, код для входа придёт на эту почту. Это необязательно — привязать её можно и позже: Профиль → Конфиденциальность → Почта для восстановления.",
                    )}
                  />
                  <EmailBindForm autoFocus onBound={finish} />
                </>
              )}
            </div>
            {isEmailStep ? (
              <div className="grid gap-2">
                <Button variant="secondary" onClick={finish}>
                  {t("Позже")}
                </Button>
                <Button
                  variant="ghost"
                  onClick={() => {
                    // The refusal is recorded before leaving; "Позже" finishes without this.
                    disableEmailPrompt(profile);
                    finish();
                  }}
                >
                  {t("Больше не показывать")}
                </Button>
              </div>
            ) : (
              <Button onClick={advance}>{next ? t("Далее") : t("Готово")}</Button>
            )}
          </div>
        </div>
      </main>
    </div>
  );
}
