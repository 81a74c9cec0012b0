import type { Theme, ThemeShape, ThemeStyle } from "@/server/api/records";
import { dark } from "../../../themes/builtin/dark";
import { glassDark } from "../../../themes/builtin/glass-dark";
import { glassLight } from "../../../themes/builtin/glass-light";
import { light } from "../../../themes/builtin/light";
import { mint } from "../../../themes/builtin/mint";
import { mintDark } from "../../../themes/builtin/mint-dark";
import { neo } from "../../../themes/builtin/neo";
import { flat, glass, outlined, soft } from "../../../themes/builtin/shapes";

/**
 * Starting points of the theme editor. Apart from the offered ones, so that only the editor loads them; written
 * out one by one, since a spread counts as an effect and would keep them in the first download.
 */
export const BUILTIN_THEMES: readonly Theme[] = [mint, mintDark, light, dark, neo, glassLight, glassDark];

export const SHAPE_PRESETS: Readonly<Record<ThemeStyle, ThemeShape>> = { flat, outlined, glass, soft };
