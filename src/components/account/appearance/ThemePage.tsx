/*
 * Loads the theme named in the address and shows its origin, a preview and the buttons that fit
 * the reader's relation to it. The loaded value is the page's own copy: installing and
 * uninstalling hand a changed theme up through `onChanged`, and the buttons are worked out from it
 * again. Whether the theme is worn comes from the store instead. Installing and reporting lead
 * through sign-in when there is no access token.
 */
import { Check, Flag } from "lucide-react";
import { useState } from "react";
import { useLocation, useNavigate, useParams } from "react-router";
import { Button, HeaderIconButton, MaskIcon, SettingsPage, useBusy } from "@/components/kit";
import { ReportSheet } from "@/components/people/report";
import { translateInContext, useT } from "@/platform/i18n";
import { signInPath } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import type { Theme } from "@/server/api/records";
import { hasAccessToken } from "@/server/http";
import { dropCustomTheme, installTheme, normalizeTheme, selectTheme, useChosenTheme } from "@/stores/theme";
import { copyThemeLink, nameOfTheme, originOf } from "./describing";
import { ThemePreviewCard } from "./ThemePreviewCard";

/** One theme, for everybody who has its link. */
export default function ThemePage() {
  const t = useT();
  const { id = "" } = useParams();
  // The answer is normalized before anything is drawn from it. `change` replaces the loaded theme
  // after an action, so the page needn't ask for it again.
  const [loaded, change] = useAsked(id, async () => normalizeTheme(await api.getTheme(id)));
  return (
    <SettingsPage
      title={t("Тема оформления")}
      right={
        <HeaderIconButton label={t("Поделиться")} onClick={() => void copyThemeLink(id)}>
          <MaskIcon name="share" size={[14, 17]} />
        </HeaderIconButton>
      }
    >
      {loaded.state === "ready" ? (
        <SharedTheme theme={loaded.value} onChanged={change} />
      ) : (
        <p className="py-16 text-center text-row text-muted-foreground">
          {t(loaded.state === "missing" ? "Тема не найдена или приватная" : "Загрузка…")}
        </p>
      )}
    </SettingsPage>
  );
}

interface SharedThemeProps {
  theme: Theme;
  onChanged: (theme: Theme) => void;
}

/**
 * Own themes can be turned on and edited, but not installed, uninstalled or reported. Somebody
 * else's can be reported whether installed or not, and shows the uninstall button once it is.
 */
function SharedTheme({ theme, onChanged }: SharedThemeProps) {
  const t = useT();
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const isWorn = useChosenTheme().id === theme.id;
  const [isBusy, run] = useBusy();
  const [isReporting, setReporting] = useState(false);

  /** The page opens without an account, its buttons need one: signs in first, and comes back here. */
  const whenSignedIn = (act: () => void) => () => {
    // The token is looked for when the button is pressed, not when the page is drawn, so signing
    // in or out meanwhile counts.
    if (hasAccessToken()) act();
    else navigate(signInPath(pathname));
  };
  const install = () =>
    run(async () => {
      // `installTheme` gives back the theme as it is after installing, and this puts it on the
      // page. If it fails, neither this change nor the success message happens.
      onChanged(await installTheme(theme.id));
      toast.success(t("Тема установлена и включена"));
    });
  const remove = () =>
    run(async () => {
      // The order matters: a refusal by the server leaves both the store and the page untouched.
      await api.uninstallTheme(theme.id);
      dropCustomTheme(theme.id);
      // The uninstall call's result isn't used, so the flag is cleared by hand on a copy. Without
      // it the page would go on offering to uninstall.
      onChanged({ ...theme, installed: false });
      toast.success(t("Тема убрана"));
    });
  // The first match decides the main button. A worn theme gets a note instead of a button, even if
  // it was never installed; one that is installed or one's own can be turned on at once; the rest
  // have to be installed first.
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <header className="flex items-center gap-3 pb-1">
        <span className="grid size-14 shrink-0 place-items-center rounded-[18px] bg-accent-soft">
          <MaskIcon name="rowAppearance" size={26} />
        </span>
        <span className="min-w-0">
          <h2 className="text-large font-semibold break-words">{nameOfTheme(theme)}</h2>
          <p className="text-small text-muted-foreground">{originOf(theme)}</p>
        </span>
      </header>
      <ThemePreviewCard theme={theme} />
      {isWorn ? (
        <p className="flex min-h-11 items-center justify-center gap-2 text-row font-semibold">
          <Check size={20} className="text-success" />
          {t("Тема включена")}
        </p>
      ) : theme.installed || theme.mine ? (
        <Button disabled={isBusy} onClick={() => selectTheme(theme)}>
          <Check size={18} />
          {t("Включить")}
        </Button>
      ) : (
        <Button disabled={isBusy} onClick={whenSignedIn(install)}>
          <MaskIcon name="stkAdd" size={18} />
          {t("Установить")}
        </Button>
      )}
      {theme.mine && (
        <Button variant="secondary" onClick={() => navigate(`/profile/themes/${theme.id}`)}>
          {t("Изменить тему")}
        </Button>
      )}
      {theme.installed && !theme.mine && (
        <Button variant="ghost" disabled={isBusy} onClick={remove} className="text-destructive">
          {translateInContext("themes", "Убрать из моих")}
        </Button>
      )}
      {!theme.mine && (
        <Button
          variant="ghost"
          onClick={whenSignedIn(() => setReporting(true))}
          className="text-muted-foreground"
        >
          <Flag size={16} />
          {t("Пожаловаться")}
        </Button>
      )}
      {isReporting && (
        <ReportSheet
          target={{ type: "theme", id: theme.id }}
          title={t("Пожаловаться на тему")}
          onClose={() => setReporting(false)}
        />
      )}
    </div>
  );
}
