export const DEFAULT_AURA_COLOR = "#35d07f";

/** A colour that may go into a style: other people's records hold whatever was sent. */
export function auraColor(color: string | null | undefined): string {
  const trimmed = color?.trim() ?? "";
  return /^#[0-9a-f]{6}$/i.test(trimmed) ? trimmed : DEFAULT_AURA_COLOR;
}
