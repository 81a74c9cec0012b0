/*
 * Draws the screen on which a theme is made or changed. The id from the route decides which draft
 * useDraft brings; the name field and the sections below it read that draft and hand a whole new
 * one to change, so nothing here edits a theme in place. Finishing checks the name, waits for the
 * visibility, saves, puts the server's answer into the theme store and only then ends the try-on.
 * Trying on hands the unsaved theme to the rest of the app and saves nothing.
 */
import { TriangleAlert } from "lucide-react";
import { useId, useState } from "react";
import { useNavigate, useParams } from "react-router";
import { useWholePage } from "@/components/account/profile";
import {
  Button,
  HeaderButton,
  Input,
  SettingsCard,
  SettingsNote,
  SettingsPage,
  SettingsSwitch,
  useBusy,
  useIsHere,
} from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { returnTo } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Theme, ThemeColors } from "@/server/api/records";
import { keepCustomTheme, normalizeTheme, selectTheme, themeContrastWarnings } from "@/stores/theme";
import { Colors } from "./colors";
import { rename } from "./editing";
import { BaseThemes, Shape, Styles } from "./shapes";
import { ThemePreview } from "./ThemePreview";
import { useDraft } from "./useDraft";

/** Makes a theme of one's own, or changes one. */
export default function ThemeEditor() {
  // A route without an id means a new theme. The word has to match the id that newTheme gives and
  // the one save compares with.
  const { id = "new" } = useParams();
  // without the key, the next theme would open with the changes made to the last one
  return <Editor key={id} id={id} />;
}

/**
 * Sends the theme and goes on with the server's answer. If the request fails, nothing below it
 * runs: the store keeps its themes, no success is shown, and the error reaches run in finish.
 */
async function save(theme: Theme, isPublic: boolean): Promise<void> {
  // Only these fields travel; marks such as mine, installed or author stay out of the request.
  const { id, name, base, colors, shape } = theme;
  const isNew = id === "new";
  // Spreading false adds nothing, so a new theme is sent without an id and its placeholder never
  // reaches the server.
  const reply = await api.saveTheme({
    ...(!isNew && { id }),
    name: name.trim(),
    base,
    colors,
    shape,
    is_public: isPublic,
  });
  // The reply, not the sent theme, is kept and selected: a new theme still carries the placeholder
  // id on this side.
  const saved = normalizeTheme(reply);
  keepCustomTheme(saved);
  selectTheme(saved);
  toast.success(isNew ? translate("Тема создана и включена") : translate("Тема сохранена"));
}

function Editor({ id }: { id: string }) {
  const t = useT();
  const navigate = useNavigate();
  const nameId = useId();
  // The draft has three states: empty while loading, the word "missing", or a real draft. A null
  // isPublic locks the switch below, which is why finish awaits findVisibility instead of reading
  // isPublic.
  const { isNew, draft, change, isTrying, tryOn, isPublic, setPublic, findVisibility } = useDraft(id);
  const [isPreviewShown, setPreviewShown] = useState(true);
  const [isSaving, run] = useBusy();
  const isWhole = useWholePage();
  // A ref, so that finish can read its current value after waiting, not the one from the render in
  // which it was pressed.
  const isHere = useIsHere();

  const title = isNew ? t("Новая тема") : t("Тема");
  // Both states without a theme end here, and "missing" is a truthy string, so the inner test
  // tells them apart. Hooks have to stay above this return, or their number would change once the
  // draft arrives.
  if (!draft || draft === "missing") {
    return (
      <SettingsPage title={title}>
        <p className="py-16 text-center text-row text-muted-foreground">
          {draft ? t("Тема не найдена или приватная") : t("Загрузка…")}
        </p>
      </SettingsPage>
    );
  }

  const { theme } = draft;
  const finish = () => {
    // A name of spaces alone counts as empty. The draft itself keeps its outer spaces while
    // somebody types; save trims them.
    if (!theme.name.trim()) {
      toast.error(t("Придумайте название темы"));
      return;
    }
    // Nobody awaits the result, hence void; run gets the text for a failure as its second
    // argument.
    void run(async () => {
      // The visibility is awaited before save is called, so a failure there sends nothing. The
      // route's id is laid over the theme's own, and save decides by it between making and
      // changing.
      await save({ ...theme, id }, await findVisibility());
      // ends the try-on: its look would cover the saved theme
      tryOn(null);
      // Whoever left while the theme was being saved is not pulled back from where they went.
      if (isHere.current) returnTo("/profile/appearance", navigate);
    }, "Не удалось сохранить");
  };
  const lookAround = () => {
    tryOn(theme);
    navigate("/chat");
  };
  return (
    <SettingsPage
      title={title}
      right={
        <HeaderButton disabled={isSaving} onClick={finish}>
          {isSaving ? "…" : t("Готово")}
        </HeaderButton>
      }
    >
      {isPreviewShown && <ThemePreview theme={theme} />}
      <div className="flex flex-wrap gap-2 pt-3 [&>*]:grow [&>*]:basis-36">
        <Button variant="secondary" onClick={() => setPreviewShown(!isPreviewShown)}>
          {isPreviewShown ? t("Скрыть") : t("Предпросмотр")}
        </Button>
        {isTrying ? (
          <Button variant="secondary" onClick={() => tryOn(null)}>
            {t("Снять примерку")}
          </Button>
        ) : (
          <Button onClick={lookAround}>{t("Примерить на приложение")}</Button>
        )}
      </div>
      {isTrying && (
        <SettingsNote>
          {t("Тема примерена на всё приложение — походите по экранам. Сохранится только по «Готово».")}
        </SettingsNote>
      )}
      {isWhole && (
        <>
          <Warnings colors={theme.colors} />
          <div className="h-4" />
          <SettingsCard>
            <div className="grid gap-1.5 px-4 py-3">
              <label htmlFor={nameId} className="text-small font-medium">
                {t("Название")}
              </label>
              <Input
                id={nameId}
                value={theme.name}
                placeholder={t("Моя тема")}
                autoComplete="off"
                onChange={(event) => change(rename(draft, event.target.value))}
              />
            </div>
            <SettingsSwitch
              label={t("Открыть по ссылке")}
              hint={t("Выключено — тему видите только вы")}
              checked={isPublic ?? false}
              onCheckedChange={setPublic}
              disabled={isPublic === null}
            />
          </SettingsCard>
          <BaseThemes draft={draft} onChange={change} />
          <Styles draft={draft} onChange={change} />
          <Colors draft={draft} onChange={change} />
          <Shape draft={draft} onChange={change} />
          <SettingsNote>
            {t(
              "Тема — это только цвета и параметры формы. Сервер проверяет их перед сохранением, поэтому чужая тема не может сломать приложение.",
            )}
          </SettingsNote>
        </>
      )}
    </SettingsPage>
  );
}

/** Pairs of colours that people will hardly read. */
function Warnings({ colors }: { colors: ThemeColors }) {
  const t = useT();
  // A fatal pair only gets stronger wording: finish never looks at the warnings, so a hardly
  // readable theme can still be saved. The pair is the key of its row and is translated before it
  // goes into the sentence.
  const warnings = themeContrastWarnings(colors);
  if (warnings.length === 0) return null;
  return (
    <section className="mt-3 grid gap-1 rounded-card bg-amber/14 px-4 py-3">
      <h2 className="flex items-center gap-2 text-row font-semibold">
        <TriangleAlert size={18} aria-hidden className="text-amber" />
        {t("Плохо читается")}
      </h2>
      <ul className="text-small">
        {warnings.map(({ pair, ratio, fatal }) => (
          <li key={pair}>
            {fatal
              ? t("{pair}: контраст {ratio} — почти не видно", { pair: t(pair), ratio })
              : t("{pair}: контраст {ratio}", { pair: t(pair), ratio })}
          </li>
        ))}
      </ul>
    </section>
  );
}
