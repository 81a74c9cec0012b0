/*
 * Turns a background, an accent and the own bubble's colour into a full palette, and reports text
 * that is hard to read in any palette. `deriveThemePalette` settles the text, primary and incoming
 * bubble colours first, since most others are mixed from them or chosen to be readable on them.
 * `deriveThemeColors` then adds the two extras, which need the finished palette. The warnings work
 * on their own and also serve palettes that weren't derived here.
 */
import type { ThemeColors } from "@/server/api/records";
import {
  BLACK,
  contrastRatio,
  DARK_TEXT,
  deriveThemeExtras,
  ensureContrast,
  mixColors,
  readableOn,
  WHITE,
} from "./colors";

/** The choices from which a whole palette follows. */
export interface QuickColors {
  /** Anything but "light" derives a dark palette. */
  base: string;
  /**
   * Like the two below, it has to be "#RRGGBB": the arithmetic drops the first character and reads
   * the rest as hex without checking it.
   */
  background: string;
  accent: string;
  bubbleOwn: string;
}

/**
 * Asks for 4.5 where `readableOn` would be content with 3.5, which is also the minimum that the
 * warnings apply to messages. If neither text reaches it, the one with more contrast is taken.
 */
const bubbleText = (bubble: string) => readableOn(bubble, WHITE, DARK_TEXT, 4.5);

/** Half-way between the own bubble and the background, then closer to the background until text is legible. */
function deriveIncomingBubble(bubbleOwn: string, background: string, isLight: boolean): string {
  let bubble = mixColors(bubbleOwn, background, isLight ? 0.5 : 0.45);
  // whole hundredths: adding 0.05 each time would miss the last step
  for (let percent = 55; percent <= 95; percent += 5) {
    // Checked before mixing, so a bubble that is already legible stays as it is. With a black
    // bubble on white, #808080 fails, #8C8C8C is mixed at 55 percent, and the next round stops
    // there.
    if (contrastRatio(bubbleText(bubble), bubble) >= 4.5) break;
    bubble = mixColors(bubbleOwn, background, percent / 100);
  }
  // When no step was enough, this is the mix at 95 percent, which still differs slightly from the
  // background.
  return bubble;
}

export function deriveThemePalette(quick: QuickColors): Omit<ThemeColors, "triRim" | "pet"> {
  // Upper case, as `mixColors` writes its results, so that colours passed through unchanged look
  // like the mixed ones.
  const background = quick.background.toUpperCase();
  const accent = quick.accent.toUpperCase();
  const bubbleOwn = quick.bubbleOwn.toUpperCase();
  const isLight = quick.base === "light";
  // On light, a nearly black shade of the accent: #C7F964 keeps a fifth of each channel and
  // becomes #283214. On dark, nearly white. Both are pulled on towards black or white while the
  // contrast is below 7.
  const foreground = isLight
    ? ensureContrast(mixColors(accent, BLACK, 0.8), background, BLACK, 7)
    : ensureContrast(mixColors(background, WHITE, 0.94), background, WHITE, 7);
  const surface1 = mixColors(background, WHITE, isLight ? 0.7 : 0.06);
  // Needs `foreground`, towards which a light theme darkens its accent. #C7F964 on #F4F8F1 takes
  // five tenths to reach a contrast of 3 and ends as #78963C.
  const primary = ensureContrast(accent, background, isLight ? foreground : WHITE, 3);
  const bubbleIn = deriveIncomingBubble(bubbleOwn, background, isLight);
  const destructive = isLight ? "#D64545" : "#FF6B5E";
  const success = isLight ? "#3E8E41" : "#6FCF7B";
  // The keys stand in the order of the built-in themes, which a test compares.
  return {
    background,
    foreground,
    surface1,
    surface2: isLight ? surface1 : mixColors(background, WHITE, 0.09),
    surface3: mixColors(background, accent, isLight ? 0.08 : 0.12),
    surface4: mixColors(background, accent, isLight ? 0.16 : 0.2),
    mutedForeground: mixColors(foreground, background, 0.42),
    subtleForeground: mixColors(foreground, background, 0.52),
    primary,
    primaryForeground: readableOn(primary),
    primaryDeep: mixColors(primary, BLACK, 0.2),
    accent,
    accentForeground: readableOn(accent, WHITE, isLight ? foreground : mixColors(accent, BLACK, 0.75)),
    destructive,
    destructiveForeground: readableOn(destructive),
    success,
    successForeground: readableOn(success),
    online: isLight ? "#4FAE2A" : "#7BD35A",
    amber: isLight ? "#E9A100" : "#FFB10A",
    border: mixColors(background, foreground, isLight ? 0.1 : 0.16),
    divider: mixColors(background, foreground, isLight ? 0.07 : 0.11),
    ring: primary,
    ink: foreground,
    accentSoft: mixColors(background, accent, isLight ? 0.22 : 0.18),
    bubbleOwn,
    bubbleOwnFg: bubbleText(bubbleOwn),
    bubbleIn,
    bubbleInFg: bubbleText(bubbleIn),
    chatCanvas: isLight
      ? mixColors(mixColors(background, BLACK, 0.04), accent, 0.06)
      : mixColors(background, BLACK, 0.18),
  };
}

/** A complete, readable set of colours from a background, an accent and the own bubble. */
export function deriveThemeColors(quick: QuickColors): ThemeColors {
  const palette = deriveThemePalette(quick);
  return { ...palette, ...deriveThemeExtras(palette) };
}

interface ContrastWarning {
  /** A source text: translated when shown. */
  pair: string;
  /** Rounded to one decimal. */
  ratio: number;
  /** Next to invisible. */
  fatal: boolean;
}

/**
 * The last number is the least contrast that raises no warning. The order here is also the order
 * of the warnings.
 */
const CHECKED_PAIRS: ReadonlyArray<
  [pair: string, text: keyof ThemeColors, background: keyof ThemeColors, minimum: number]
> = [
  ["Текст на фоне", "foreground", "background", 4.5],
  ["Текст на карточке", "foreground", "surface1", 4.5],
  ["Вторичный текст на карточке", "mutedForeground", "surface1", 3],
  ["Текст на акцентной кнопке", "primaryForeground", "primary", 3],
  ["Текст на красной кнопке", "destructiveForeground", "destructive", 3],
  ["Свои сообщения", "bubbleOwnFg", "bubbleOwn", 4.5],
  ["Входящие сообщения", "bubbleInFg", "bubbleIn", 4.5],
];

export function themeContrastWarnings(colors: ThemeColors): ContrastWarning[] {
  return CHECKED_PAIRS.flatMap(([pair, text, background, minimum]) => {
    const ratio = contrastRatio(colors[text], colors[background]);
    // The exact ratio decides and only the reported one is rounded: 4.46 is reported as 4.5 and
    // still warns.
    return ratio < minimum ? [{ pair, ratio: Math.round(ratio * 10) / 10, fatal: ratio < 2 }] : [];
  });
}
