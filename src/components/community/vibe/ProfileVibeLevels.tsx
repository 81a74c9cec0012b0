/*
 * Lets administrators edit the length of the score bar and the list of levels, with a live
 * preview. The page holds a draft: the loaded settings go through take into length and rows, the
 * fields change that draft, and save sends it as a whole and takes the reply back in the same way.
 * Scale computes its preview from the draft, so changes can be seen before they are saved. Rows
 * are found by their key, not by position, because they are shown sorted.
 */
import { Plus, Trash2 } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import {
  asTextColor,
  Button,
  Card,
  CheckBox,
  HeaderButton,
  IconButton,
  Input,
  Label,
  SettingsCard,
  SettingsPage,
} from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { VibeLevelSettings } from "@/server/api/records";
import { auraColor } from "@/stores/profile";
import { loadVibeLevels, vibeLevelFor } from "@/stores/vibe";
import { type LevelRow, newLevel, previewOf, settingsOf, wholeIn, withKeys } from "./editing";
import { colorOf, LevelBar } from "./VibeBar";

/**
 * Limits what can be typed into the name field; a longer name that was loaded is not cut by it.
 */
const LONGEST_NAME = 40;

/** Where administrators say from which score on a level holds, and how it looks. */
export default function ProfileVibeLevels() {
  const t = useT();
  // Kept as the typed text, so the field may be empty or half written while editing. settingsOf
  // and previewOf receive it in this form.
  const [length, setLength] = useState("10");
  // Null until the levels have arrived, which differs from an empty list: null shows the loading
  // note and blocks saving, while an empty list is a valid setting with its own note.
  const [rows, setRows] = useState<readonly LevelRow[] | null>(null);
  const [isSaving, setSaving] = useState(false);

  // Takes over only what is there. A missing or zero length leaves the field as it was, and levels
  // that are not an array leave the rows alone, but an empty array does replace them.
  const take = useCallback(({ bar_length, levels }: Partial<VibeLevelSettings>) => {
    if (bar_length) setLength(String(bar_length));
    if (Array.isArray(levels)) setRows(withKeys(levels));
  }, []);
  useEffect(() => {
    // After a failure rows stays null, so the save button remains disabled and an unloaded list
    // cannot be saved over the real one. translate() is used here instead of t, which keeps t out
    // of the dependencies: a new t would load again and overwrite the draft.
    api.getVibeLevels().then(take, () => toast.error(translate("Не удалось загрузить уровни")));
  }, [take]);

  const save = async () => {
    // Stops a second save while one is running, and a save before anything was loaded.
    if (!rows || isSaving) return;
    setSaving(true);
    try {
      // The reply replaces the draft, so the page shows what the server returned and not what was
      // typed.
      take(await api.saveVibeLevels(settingsOf(length, rows)));
      // Not awaited: the success message does not wait for the shared levels to be loaded again.
      void loadVibeLevels(true);
      toast.success(translate("Уровни сохранены"));
    } catch (error) {
      toastFailure(error, "Не удалось сохранить");
    } finally {
      // Runs after a failure too, so the fields open again with the draft still in them.
      setSaving(false);
    }
  };
  // Works on the latest rows and not on those of the last render, so two changes in a row do not
  // undo each other. Before loading there is nothing to change and null stays null.
  const change = (key: string, fields: Partial<LevelRow>) =>
    setRows((now) => now?.map((row) => (row.key === key ? { ...row, ...fields } : row)) ?? null);
  const remove = (key: string) => setRows((now) => now?.filter((row) => row.key !== key) ?? null);

  // toSorted makes a sorted copy for display and leaves the state in its own order. Typing a new
  // threshold can therefore move a card at once: with levels at 10 and 50, changing 10 to 60 puts
  // it second. The row's key lets React move the same card instead of filling another one.
  return (
    <SettingsPage
      title={t("Уровни вайбометра")}
      right={
        <HeaderButton disabled={isSaving || !rows} onClick={() => void save()}>
          {t(isSaving ? "Сохраняю…" : "Готово")}
        </HeaderButton>
      }
    >
      {/* no typing while it saves: the reply replaces all fields */}
      <fieldset disabled={isSaving} className="grid min-w-0 gap-4">
        <Scale length={length} onLength={setLength} rows={rows ?? []} />
        {!rows && <Note>{t("Загружаю…")}</Note>}
        {rows?.length === 0 && <Note>{t("Уровней нет — шкала просто заполняется до длины шкалы.")}</Note>}
        {rows
          ?.toSorted((a, b) => a.min_vibe - b.min_vibe)
          .map((row) => (
            <Level
              key={row.key}
              row={row}
              onChange={(fields) => change(row.key, fields)}
              onRemove={() => remove(row.key)}
            />
          ))}
        {rows && (
          <Button variant="secondary" onClick={() => setRows([...rows, newLevel(rows)])}>
            <Plus size={18} aria-hidden />
            {t("Добавить уровень")}
          </Button>
        )}
      </fieldset>
    </SettingsPage>
  );
}

const Note = ({ children }: { children: string }) => (
  <p role="status" className="px-4 py-4 text-center text-row text-muted-foreground">
    {children}
  </p>
);

/**
 * Shared by the number fields so that they have the same width and line up on the right.
 */
const NUMBER = "figures w-24 shrink-0 px-3 text-right";

interface ScaleProps {
  length: string;
  onLength: (typed: string) => void;
  rows: readonly LevelRow[];
}

/** The length of the bar, and how any score would look with what stands on the page. */
function Scale({ length, onLength, rows }: ScaleProps) {
  const t = useT();
  // The score to try out lives only here; it is not part of the settings and is not saved.
  const [typed, setTyped] = useState("15");
  // The minus sign can still be typed in spite of the field's min, so a negative score is raised
  // to 0.
  const score = Math.max(0, wholeIn(typed));
  // Uses the same vibeLevelFor as the rating list, but with levels made from the unsaved rows, so
  // the preview follows the same rule as the list does.
  const info = vibeLevelFor(score, previewOf(length, rows));
  const { level, next } = info;
  const ownColor = colorOf(info);
  // Without a colour of its own the text keeps the normal one: the empty value is passed on and
  // asTextColor is not called.
  const color = ownColor && asTextColor(ownColor);
  return (
    <SettingsCard>
      <Label className="flex flex-wrap items-center gap-3 px-4 py-3 font-normal">
        <span className="grid min-w-0 flex-[1_1_8rem] gap-0.5">
          <span className="text-row">{t("Длина шкалы")}</span>
          <span className="text-small text-muted-foreground">
            {t("Баллов на полную шкалу на последнем уровне (и до первого)")}
          </span>
        </span>
        <Input
          type="number"
          min={1}
          value={length}
          onChange={(event) => onLength(event.target.value)}
          className={NUMBER}
        />
      </Label>
      <div className="grid gap-3 px-4 py-3">
        <Label className="flex flex-wrap items-center gap-3 font-normal">
          <span className="min-w-0 flex-[1_1_8rem] text-row">{t("Предпросмотр для")}</span>
          <Input
            type="number"
            min={0}
            value={typed}
            onChange={(event) => setTyped(event.target.value)}
            className={NUMBER}
          />
        </Label>
        <p className="flex items-baseline gap-3 text-row font-semibold">
          <span className="min-w-0 flex-1 truncate" style={{ color }}>
            {level ? t(level.name) : t("Без уровня")}
          </span>
          <span className="figures" style={{ color }}>
            {score}
          </span>
        </p>
        <LevelBar info={info} />
        <p className="text-small text-muted-foreground">
          {next
            ? t("Следующий — «{name}» с {n}", { name: t(next.name), n: next.min_vibe })
            : t("Последний уровень")}
        </p>
      </div>
    </SettingsCard>
  );
}

interface LevelProps {
  row: LevelRow;
  /**
   * Receives just the changed fields, which the page merges into the row with the same key.
   */
  onChange: (fields: Partial<LevelRow>) => void;
  onRemove: () => void;
}

/**
 * Holds no state of its own: every field shows the row it is given and reports a change upwards. A
 * threshold of 0 is drawn as an empty field, so a number can be typed without a leading zero in
 * the way.
 */
function Level({ row, onChange, onRemove }: LevelProps) {
  const t = useT();
  return (
    <Card className="grid gap-3 p-4">
      <div className="flex flex-wrap items-center gap-2.5">
        <input
          type="color"
          aria-label={t("Цвет")}
          title={t("Цвет")}
          value={auraColor(row.color)}
          onChange={(event) => onChange({ color: event.target.value })}
          className="touch-area size-10 shrink-0 cursor-pointer appearance-none overflow-hidden rounded-pill border border-ink/20 bg-transparent p-0 [&::-moz-color-swatch]:border-0 [&::-webkit-color-swatch-wrapper]:p-0 [&::-webkit-color-swatch]:border-0"
        />
        <Input
          maxLength={LONGEST_NAME}
          placeholder={t("Название, например «Бронза»")}
          aria-label={t("Название, например «Бронза»")}
          value={row.name}
          onChange={(event) => onChange({ name: event.target.value })}
          className="min-w-0 flex-[1_1_6.5rem]"
        />
        <IconButton label={t("Удалить уровень")} onClick={onRemove} className="text-destructive">
          <Trash2 size={18} />
        </IconButton>
      </div>
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <Label className="flex flex-wrap items-center gap-2 text-row font-normal">
          {t("С")}
          <Input
            type="number"
            min={1}
            value={row.min_vibe || ""}
            onChange={(event) => onChange({ min_vibe: wholeIn(event.target.value) })}
            className={NUMBER}
          />
          {t("баллов")}
        </Label>
        <CheckBox checked={row.glow} onCheckedChange={(glow) => onChange({ glow })} className="items-center">
          {t("Свечение")}
        </CheckBox>
      </div>
    </Card>
  );
}
