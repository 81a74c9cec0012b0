/*
 * Edits what a draft starts from, its style and the numbers of its shape. The three sections keep
 * no state: each reads the draft it is given and hands a new one to onChange. Their changes reach
 * differently far: a built-in theme replaces base, colours and shape, a style replaces the whole
 * shape with its preset, and a slider or switch replaces one value. Fine work on the sliders is
 * therefore lost when a style or a built-in theme is chosen after it.
 */
import { classes, SettingsCard, SettingsLabel, SettingsSwitch } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { ThemeColors, ThemeStyle } from "@/server/api/records";
import { BUILTIN_THEMES, SHAPE_LIMITS } from "@/stores/theme";
import { type Draft, setShape, setStyle, startFrom } from "./editing";
import { SliderRow } from "./rows";

interface ShapeProps {
  draft: Draft;
  onChange: (draft: Draft) => void;
}

/**
 * Four colours for a grid of two columns, filled row by row: background and first surface above,
 * accent and own bubble below.
 */
const SWATCH: ReadonlyArray<keyof ThemeColors> = ["background", "surface1", "accent", "bubbleOwn"];

/** The built-in themes, retired ones too, as something to begin with. */
export function BaseThemes({ draft, onChange }: ShapeProps) {
  const t = useT();
  // No theme is marked as chosen, since a draft doesn't remember which one it started from. A
  // press keeps the draft's name and id, and resets the quick colours to those of the pressed
  // theme.
  return (
    <>
      <SettingsLabel>{t("Основа")}</SettingsLabel>
      <div className="-mx-4 flex shrink-0 gap-1 overflow-x-auto px-3 [scrollbar-width:none]">
        {BUILTIN_THEMES.map((theme) => (
          <button
            key={theme.id}
            type="button"
            onClick={() => onChange(startFrom(draft, theme))}
            className="press focus-inside grid w-21 shrink-0 justify-items-center gap-1.5 rounded-card py-2 hover:bg-ink/4"
          >
            <span className="grid size-12 grid-cols-2 overflow-hidden rounded-[14px] border border-ink/15">
              {SWATCH.map((key) => (
                <span key={key} style={{ background: theme.colors[key] }} />
              ))}
            </span>
            <span className="text-tiny font-medium text-balance">{t(theme.name)}</span>
          </button>
        ))}
      </div>
    </>
  );
}

/** Translated when shown. */
const STYLES: ReadonlyArray<readonly [style: ThemeStyle, name: string, description: string]> = [
  ["soft", "Мягкий", "Как «Мята»: таблетки, карточки, остров навигации"],
  ["flat", "Плоский", "Ровные поверхности и тонкие линии"],
  ["outlined", "Обводка", "Жирный контур и жёсткая тень"],
  ["glass", "Стекло", "Полупрозрачные поверхности"],
];

export function Styles({ draft, onChange }: ShapeProps) {
  const t = useT();
  // Only marks the button. Pressing the chosen style again still applies its preset and so undoes
  // changes made with the sliders.
  const { style: chosen } = draft.theme.shape;
  return (
    <>
      <SettingsLabel>{t("Стиль")}</SettingsLabel>
      <div className="grid shrink-0 grid-cols-[repeat(auto-fit,minmax(min(100%,9rem),1fr))] gap-2">
        {STYLES.map(([style, name, description]) => (
          <button
            key={style}
            type="button"
            aria-pressed={style === chosen}
            onClick={() => onChange(setStyle(draft, style))}
            className={classes(
              "press plate grid content-start gap-0.5 px-4 py-3 text-left",
              style === chosen && "ring-2 ring-primary",
            )}
          >
            <span className="text-row font-semibold">{t(name)}</span>
            <span className="text-small text-muted-foreground">{t(description)}</span>
          </button>
        ))}
      </div>
    </>
  );
}

export function Shape({ draft, onChange }: ShapeProps) {
  const t = useT();
  const { shape } = draft.theme;
  // Border width and shadow offset are offered for this style alone.
  const isOutlined = shape.style === "outlined";
  // A flat theme gets two sliders from this list, an outlined one four. The constant assertions,
  // also on the inner list, keep the keys literal, so that they can index both the shape and its
  // limits.
  const sliders = [
    ["radius", t("Скругление карточек")],
    ["radiusField", t("Скругление полей")],
    ...(isOutlined
      ? ([
          ["borderWidth", t("Толщина обводки")],
          ["shadowOffset", t("Сдвиг тени")],
        ] as const)
      : []),
  ] as const;
  // The icon slider stands outside the list because it moves by 0.5, where SliderRow otherwise
  // steps by 1. The soft style hides the two switches, but their values stay in the shape as the
  // preset or the chosen theme set them.
  return (
    <>
      <SettingsLabel>{t("Форма")}</SettingsLabel>
      <SettingsCard>
        {sliders.map(([key, label]) => (
          <SliderRow
            key={key}
            label={label}
            value={shape[key]}
            limits={SHAPE_LIMITS[key]}
            onChange={(value) => onChange(setShape(draft, { [key]: value }))}
          />
        ))}
        <SliderRow
          label={t("Толщина иконок")}
          value={shape.iconStroke}
          limits={SHAPE_LIMITS.iconStroke}
          step={0.5}
          unit=""
          onChange={(iconStroke) => onChange(setShape(draft, { iconStroke }))}
        />
        {shape.style !== "soft" && (
          <>
            <SettingsSwitch
              label={t("Чаты карточками")}
              hint={t("Каждая строка списка — отдельная карточка")}
              checked={shape.rowCards}
              onCheckedChange={(rowCards) => onChange(setShape(draft, { rowCards }))}
            />
            <SettingsSwitch
              label={t("Плавающая панель снизу")}
              hint={t("С подписями под значками")}
              checked={shape.floatingNav}
              onCheckedChange={(floatingNav) => onChange(setShape(draft, { floatingNav }))}
            />
          </>
        )}
      </SettingsCard>
    </>
  );
}
