/*
 * Draws the language, theme and aura steps, whose choices work as soon as they are tapped. The
 * steps hold no state of their own: what is marked as chosen is read from the language, the theme
 * store, the wizard or the own profile. A tap writes there, and the new value comes back with the
 * next render. Moving on is left to the page around them.
 */
import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { APP_LOGO_URL, Avatar, classes } from "@/components/kit";
import { AURA_PALETTE, AuraAvatar, DEFAULT_AURA_COLOR } from "@/components/people/aura";
import { currentLanguage, LANGUAGE_NAMES, SUPPORTED_LANGUAGES, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Theme } from "@/server/api/records";
import { setPendingAura } from "@/stores/onboarding";
import { useOwnProfile } from "@/stores/profile";
import { OFFERED_THEMES, selectTheme, useTheme } from "@/stores/theme";
import { chooseLanguage, updateWizard, wizard } from "./wizard";

/**
 * Takes texts that are already translated; the e-mail step of the page uses it too.
 */
export function StepText({ title, text }: { title: string; text: string }) {
  return (
    <div className="text-center">
      <h1 className="text-large font-bold text-balance">{title}</h1>
      <p className="mt-2 text-row text-balance text-muted-foreground">{text}</p>
    </div>
  );
}

/** One of several; taking it works at once. */
function Choice(props: { isChosen: boolean; onChoose: () => void; children: ReactNode }) {
  // The check mark and aria-pressed both follow isChosen, which the caller works out, so a tap
  // alone marks nothing until the value behind it has changed.
  return (
    <button
      type="button"
      aria-pressed={props.isChosen}
      onClick={props.onChoose}
      className={classes(
        "press plate flex min-h-14 w-full items-center gap-3 px-4 text-left text-body font-medium",
        props.isChosen ? "bg-accent-soft" : "hover:bg-surface-3 wide:bg-surface-3 wide:hover:bg-surface-4",
      )}
    >
      {props.children}
      {props.isChosen && <Check size={20} className="ml-auto shrink-0 text-primary" />}
    </button>
  );
}

/**
 * A language name is written in that language whatever the interface speaks, and the lang
 * attribute lets a screen reader pronounce it accordingly. The promise can be dropped, since
 * chooseLanguage reports a refused change itself.
 */
export function LanguageStep() {
  const t = useT();
  return (
    <>
      <img src={APP_LOGO_URL} alt="OVK" width={80} height={80} className="mx-auto size-20" />
      <StepText title={t("Выберите язык")} text={t("Язык интерфейса. Поменять можно в профиле.")} />
      <div className="grid gap-2">
        {SUPPORTED_LANGUAGES.map((language) => (
          <Choice
            key={language}
            isChosen={language === currentLanguage()}
            onChoose={() => void chooseLanguage(language)}
          >
            <span lang={language}>{LANGUAGE_NAMES[language]}</span>
          </Choice>
        ))}
      </div>
    </>
  );
}

/**
 * The order fills a grid of two columns row by row: background and primary on top, surface2 and
 * foreground below.
 */
const SWATCH = ["background", "primary", "surface2", "foreground"] as const;

function Swatch({ colors }: { colors: Theme["colors"] }) {
  return (
    <span
      aria-hidden
      className="grid size-9 shrink-0 grid-cols-2 overflow-clip rounded-[11px] border border-border"
    >
      {SWATCH.map((name) => (
        <span key={name} style={{ background: colors[name] }} />
      ))}
    </span>
  );
}

/**
 * Themes are compared by id. If the current one isn't among those offered, no choice is marked.
 */
export function ThemeStep() {
  const t = useT();
  const current = useTheme();
  return (
    <>
      <StepText
        title={t("Выберите тему")}
        text={t("Как выглядит приложение. Темы можно менять и устанавливать чужие.")}
      />
      <div className="grid gap-2">
        {OFFERED_THEMES.map((theme) => (
          <Choice key={theme.id} isChosen={theme.id === current.id} onChoose={() => selectTheme(theme)}>
            <Swatch colors={theme.colors} />
            {t(theme.name)}
          </Choice>
        ))}
      </div>
    </>
  );
}

export function AuraStep() {
  const t = useT();
  // What the account has, shown until a colour is picked here. With neither, the avatar falls back
  // to the default colour, yet no swatch is marked, because auraColor itself stays empty.
  const own = useOwnProfile()?.aura_color;
  const auraColor = useStore(wizard, ({ auraColor: chosen }) => chosen) ?? own;
  // The colour goes to two places: the wizard's store, which redraws this step and outlives a
  // remount, and the pending aura, which the page applies when it finishes.
  const choose = (color: string) => {
    updateWizard({ auraColor: color });
    setPendingAura(color);
  };
  return (
    <>
      <AuraAvatar
        active
        owner={{ aura_color: auraColor || DEFAULT_AURA_COLOR }}
        size={104}
        className="mx-auto my-4"
      >
        <Avatar id="onboarding" className="size-26" />
      </AuraAvatar>
      <StepText title={t("Выберите ауру")} text={t("Цвет ауры видят собеседники, пока вы в сети.")} />
      <div className="mx-auto grid w-full max-w-75 grid-cols-6 gap-3">
        {AURA_PALETTE.map((color) => (
          <button
            key={color}
            type="button"
            aria-label={color}
            aria-pressed={color === auraColor}
            onClick={() => choose(color)}
            className={classes(
              "press touch-area aspect-square rounded-pill border border-ink/15",
              color === auraColor && "ring-2 ring-primary ring-offset-3 ring-offset-background",
            )}
            style={{ background: color }}
          />
        ))}
      </div>
    </>
  );
}
