import { cutText } from "@/platform/text";
import type { AuraPreset } from "@/server/api/records";
import { DEFAULT_AURA_COLOR } from "@/stores/profile";

const MOST = 12;
export const LONGEST_CAPTION = 60;

export const cleanColor = (color: string): string => color.trim().toLowerCase();

/** In the form that the server takes: a bad entry of an older client would make every save fail. */
const clean = ({ color, text }: AuraPreset): AuraPreset => {
  const known = cleanColor(color ?? "");
  return {
    color: /^#[0-9a-f]{6}$/.test(known) ? known : DEFAULT_AURA_COLOR,
    text: cutText(text?.trim() ?? "", LONGEST_CAPTION),
  };
};

const isSame = (one: AuraPreset, other: AuraPreset): boolean =>
  one.color === other.color && one.text === other.text;

/** The saved auras as the server takes them, each once. */
export const cleanPresets = (presets: readonly AuraPreset[] | null | undefined): AuraPreset[] =>
  (presets ?? []).map(clean).filter((aura, at, all) => all.findIndex((other) => isSame(aura, other)) === at);

/** The saved auras with this one first; the oldest make room. */
export function withPreset(presets: readonly AuraPreset[], aura: AuraPreset): AuraPreset[] {
  const first = clean(aura);
  return cleanPresets([first, ...presets]).slice(0, MOST);
}
