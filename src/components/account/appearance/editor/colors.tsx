/*
 * Edits the colours of a draft in one of two modes. The quick mode offers a base and three
 * colours, and a change there goes through setQuick, which derives the whole palette again. The
 * full mode lists the colours in groups and replaces one at a time through setColor. Both hand a
 * whole new draft to onChange, and the mode is the only state kept here. Changing the mode leaves
 * the draft alone, so colours set by hand last until the next quick change.
 */
import { Fragment, useState } from "react";
import { Segments, SettingsCard, SettingsLabel, SettingsNote, SettingsSwitch } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { ThemeColors } from "@/server/api/records";
import { type Draft, setBase, setColor, setQuick } from "./editing";
import { ColorRow } from "./rows";

/** Every colour of a theme by what it is for; titles and labels are translated when shown. */
const COLOR_GROUPS: ReadonlyArray<
  readonly [title: string, colors: ReadonlyArray<readonly [keyof ThemeColors, label: string]>]
> = [
  [
    "Фон и поверхности",
    [
      ["background", "Фон экрана"],
      ["surface1", "Карточки"],
      ["surface2", "Карточки, второй слой"],
      ["surface3", "Нажатая строка"],
      ["surface4", "Вторичные кнопки"],
      ["chatCanvas", "Фон переписки"],
    ],
  ],
  [
    "Текст и линии",
    [
      ["foreground", "Текст"],
      ["mutedForeground", "Второстепенный текст"],
      ["subtleForeground", "Подписи и подсказки"],
      ["border", "Линии и обводка"],
      ["divider", "Разделители"],
      ["ink", "Тушь (обводка, тени)"],
    ],
  ],
  [
    "Акценты",
    [
      ["primary", "Основной цвет"],
      ["primaryForeground", "Текст на основном"],
      ["primaryDeep", "Основной, глубже"],
      ["accent", "Акцент (таблетки, фильтры)"],
      ["accentForeground", "Текст на акценте"],
      ["accentSoft", "Мягкий акцент"],
      ["ring", "Рамка фокуса"],
    ],
  ],
  [
    "Состояния",
    [
      ["destructive", "Опасное действие"],
      ["destructiveForeground", "Текст на опасном"],
      ["success", "Успех"],
      ["successForeground", "Текст на успехе"],
      ["online", "«В сети»"],
      ["amber", "Отметки и фокус (звезда, закреп, поле ввода)"],
    ],
  ],
  [
    "Сообщения",
    [
      ["bubbleOwn", "Свои"],
      ["bubbleOwnFg", "Текст своих"],
      ["bubbleIn", "Входящие"],
      ["bubbleInFg", "Текст входящих"],
      ["triRim", "Рамка треугольников"],
    ],
  ],
  ["Питомец", [["pet", "Шкала и хорошее настроение"]]],
];

interface ColorsProps {
  draft: Draft;
  /**
   * Takes the complete next draft, not a single change, so one callback serves the base, the quick
   * colours and the single ones.
   */
  onChange: (draft: Draft) => void;
}

/** Three colours that decide all others, or each one by itself. */
export function Colors(props: ColorsProps) {
  const t = useT();
  const [mode, setMode] = useState<"quick" | "all">("quick");
  return (
    <>
      <SettingsLabel>{t("Цвета")}</SettingsLabel>
      <Segments
        label={t("Цвета")}
        value={mode}
        options={[
          ["quick", t("Быстро")],
          ["all", t("Все цвета")],
        ]}
        onValueChange={setMode}
        className="mb-3"
      />
      {mode === "quick" ? <QuickColors {...props} /> : <AllColors {...props} />}
    </>
  );
}

/**
 * The rows show draft.quick, not the colours of the theme, and the two can differ. Set the
 * background to #123456 in the full mode, and this row still shows the earlier one; the next quick
 * change derives from that earlier one and overwrites #123456.
 */
function QuickColors({ draft, onChange }: ColorsProps) {
  const t = useT();
  const { theme, quick } = draft;
  // The constant assertion keeps the keys as literal types; as plain strings they could not index
  // quick.
  const rows = [
    ["background", t("Фон")],
    ["accent", t("Акцент")],
    ["bubbleOwn", t("Свои сообщения")],
  ] as const;
  // The switch and the rows each pass only what changed, and setQuick takes the rest from the
  // draft: going dark keeps the three quick colours and derives the palette anew for a dark base.
  return (
    <>
      <SettingsCard>
        <SettingsSwitch
          label={t("Тёмная тема")}
          hint={t("Светлый текст на тёмном фоне, светлые значки статус-бара")}
          checked={theme.base === "dark"}
          onCheckedChange={(isDark) => onChange(setQuick(draft, { base: isDark ? "dark" : "light" }))}
        />
        {rows.map(([key, label]) => (
          <ColorRow
            key={key}
            label={label}
            color={quick[key]}
            onChange={(color) => onChange(setQuick(draft, { [key]: color }))}
          />
        ))}
      </SettingsCard>
      <SettingsNote>
        {t("Остальные цвета подбираются сами — с читаемым текстом. Тонко поправить можно в «Все цвета».")}
      </SettingsNote>
    </>
  );
}

/**
 * Shows the theme's own colours. The switch here looks like the quick one but calls setBase, which
 * changes the base and leaves each colour as it is.
 */
function AllColors({ draft, onChange }: ColorsProps) {
  const t = useT();
  const { base, colors } = draft.theme;
  // Titles and colour names serve as keys, so a title may stand only once in the list and a colour
  // only once in its group.
  return (
    <>
      <SettingsCard>
        <SettingsSwitch
          label={t("Тёмная основа")}
          hint={t("Светлые значки статус-бара и системных панелей")}
          checked={base === "dark"}
          onCheckedChange={(isDark) => onChange(setBase(draft, isDark ? "dark" : "light"))}
        />
      </SettingsCard>
      {COLOR_GROUPS.map(([title, rows]) => (
        <Fragment key={title}>
          <SettingsLabel>{t(title)}</SettingsLabel>
          <SettingsCard>
            {rows.map(([key, label]) => (
              <ColorRow
                key={key}
                label={t(label)}
                color={colors[key]}
                onChange={(color) => onChange(setColor(draft, key, color))}
              />
            ))}
          </SettingsCard>
        </Fragment>
      ))}
    </>
  );
}
