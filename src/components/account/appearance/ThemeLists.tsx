/*
 * Shows the built-in and the custom themes as rows that switch the client's theme when pressed.
 * Custom rows also have a menu button, which opens a strip of actions below the row. Sharing and
 * removing go from the strip back to the list, which closes the strip first and looks after the
 * focus. Removal asks the server before it touches the store, and the rows follow from the store's
 * hooks.
 */
import { Check } from "lucide-react";
import { Toolbar } from "radix-ui";
import { type ReactNode, useId, useRef, useState } from "react";
import { useNavigate } from "react-router";
import {
  askConfirm,
  Button,
  buttonLook,
  classes,
  IconButton,
  MaskIcon,
  restButtons,
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsRow,
} from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Theme } from "@/server/api/records";
import {
  dropCustomTheme,
  getChosenTheme,
  OFFERED_THEMES,
  selectTheme,
  useChosenTheme,
  useCustomThemes,
} from "@/stores/theme";
import { copyThemeLink, lookOf, nameOfTheme, originOf } from "./describing";
import { Swatch } from "./Swatch";

/** The themes to choose from, what can be done with one's own, and the way to a new one. */
export function ThemeLists() {
  const t = useT();
  const navigate = useNavigate();
  const custom = useCustomThemes();
  return (
    <>
      <SettingsLabel>{t("Встроенные")}</SettingsLabel>
      <SettingsCard>
        {OFFERED_THEMES.map((theme) => (
          <ThemeRow key={theme.id} theme={theme} />
        ))}
      </SettingsCard>
      <SettingsLabel>{t("Мои и установленные")}</SettingsLabel>
      <SettingsCard>
        {custom.length > 0 ? (
          <CustomThemes themes={custom} />
        ) : (
          <p className="px-4 py-3.5 text-small text-muted-foreground">
            {t("Пока пусто. Создайте свою тему или установите чужую по ссылке /t/…")}
          </p>
        )}
      </SettingsCard>
      <Button className="mt-3" onClick={() => navigate("/profile/themes/new")}>
        <MaskIcon name="stkAdd" size={18} />
        {t("Создать тему")}
      </Button>
      <SettingsNote>
        {t(
          "Выбор запоминается в профиле и применяется на всех ваших устройствах. Своей темой можно поделиться ссылкой.",
        )}
      </SettingsNote>
    </>
  );
}

/**
 * `children` stand beside the pressable row and not inside it, so that pressing a menu button
 * doesn't also select the theme.
 */
function ThemeRow({ theme, children }: { theme: Theme; children?: ReactNode }) {
  const isChosen = useChosenTheme().id === theme.id;
  return (
    <div className="flex items-center">
      <SettingsRow
        leading={<Swatch theme={theme} />}
        label={nameOfTheme(theme)}
        hint={theme.builtin ? lookOf(theme) : originOf(theme)}
        trailing={isChosen ? <Check size={20} className="shrink-0 text-primary" /> : null}
        pressed={isChosen}
        onClick={() => selectTheme(theme)}
      />
      {children}
    </div>
  );
}

/**
 * One `openId` for the whole list keeps at most one strip open, which is why a single `stripId` is
 * enough for the rows to share.
 */
function CustomThemes({ themes }: { themes: readonly Theme[] }) {
  const t = useT();
  const [openId, setOpenId] = useState<string | null>(null);
  // The menu buttons by theme id, kept so that the focus can be put on one of them when a strip or
  // a row goes away.
  const menus = useRef(new Map<string, HTMLButtonElement>());
  const stripId = useId();

  /** What lies below the strip moves up to where the pressed button was. */
  const closeStrip = () => {
    // The strip is still in the page after this call, since React renders the new state later. The
    // next line relies on that to find the `main` around it.
    setOpenId(null);
    restButtons(document.getElementById(stripId)?.closest("main"));
  };
  const remove = async (theme: Theme) => {
    closeStrip();
    const at = themes.indexOf(theme);
    // Has to be picked before the removal, while the theme still has its place in the list. Of a,
    // b and c, removing b picks c, and removing c picks b. A theme that stood alone has no
    // neighbour.
    const neighbour = themes[at + 1] ?? themes[at - 1];
    // The pressed button disappears with the strip, so the focus first goes to the row's own menu
    // button. It can stay there if the theme isn't removed.
    menus.current.get(theme.id)?.focus();
    if (!(await removeTheme(theme))) return;
    // the focus went with the row: without this, the next Tab would begin at the top of the page
    if (neighbour && document.activeElement === document.body) menus.current.get(neighbour.id)?.focus();
  };
  return themes.map((theme) => {
    const isOpen = theme.id === openId;
    return (
      <div key={theme.id}>
        <ThemeRow theme={theme}>
          <IconButton
            ref={(button: HTMLButtonElement | null) => {
              // React calls this with null when the button goes, which keeps buttons of removed
              // rows out of the map.
              if (button) menus.current.set(theme.id, button);
              else menus.current.delete(theme.id);
            }}
            label={t("Действия")}
            aria-expanded={isOpen}
            aria-controls={isOpen ? stripId : undefined}
            onClick={() => setOpenId(isOpen ? null : theme.id)}
            className={classes("mr-2 text-muted-foreground", isOpen && "bg-ink/8")}
          >
            <MaskIcon name="actMore" size={20} />
          </IconButton>
        </ThemeRow>
        {isOpen && (
          <ActionStrip
            id={stripId}
            theme={theme}
            onShare={() => {
              closeStrip();
              void copyThemeLink(theme.id);
            }}
            onRemove={() => void remove(theme)}
          />
        )}
      </div>
    );
  });
}

interface ActionStripProps {
  id: string;
  theme: Theme;
  onShare: () => void;
  onRemove: () => void;
}

/**
 * The toolbar is a single stop for Tab, and the arrow keys move between its buttons. Editing is
 * offered for one's own themes only; the last button deletes such a theme, but merely uninstalls
 * somebody else's.
 */
function ActionStrip({ id, theme, onShare, onRemove }: ActionStripProps) {
  const t = useT();
  const navigate = useNavigate();
  const look = classes(buttonLook("secondary", "small"), "min-h-9 flex-1 basis-auto");
  return (
    <Toolbar.Root
      id={id}
      aria-label={t("Действия с темой «{name}»", { name: theme.name })}
      className="flex flex-wrap gap-2 px-4 pb-3"
    >
      {theme.mine && (
        <Toolbar.Button className={look} onClick={() => navigate(`/profile/themes/${theme.id}`)}>
          {t("Изменить")}
        </Toolbar.Button>
      )}
      <Toolbar.Button className={look} onClick={onShare}>
        {t("Поделиться")}
      </Toolbar.Button>
      <Toolbar.Button className={classes(look, "text-destructive")} onClick={onRemove}>
        {theme.mine ? t("Удалить") : t("Убрать")}
      </Toolbar.Button>
    </Toolbar.Root>
  );
}

/** False when the theme is still there: nobody agreed, or the server didn't. */
async function removeTheme({ id, name, mine }: Theme): Promise<boolean> {
  // Only deleting one's own theme affects other people, so only that is asked about. Uninstalling
  // can be undone by installing again.
  if (mine) {
    const question = translate("Удалить тему «{name}»? Она пропадёт и у тех, кто её установил.", { name });
    if (!(await askConfirm(question, { ok: translate("Удалить") }))) return false;
  }
  try {
    // The server goes first: if it fails, the local list and the chosen theme stay as they were.
    await (mine ? api.deleteTheme(id) : api.uninstallTheme(id));
  } catch (error) {
    toastFailure(error, "Не получилось");
    return false;
  }
  dropCustomTheme(id);
  // A removed theme can't stay chosen, so the client falls back to the second offered theme. This
  // counts on there being at least two of them.
  if (getChosenTheme().id === id) selectTheme(OFFERED_THEMES[1]!);
  toast.success(mine ? translate("Тема удалена") : translate("Тема убрана"));
  return true;
}
