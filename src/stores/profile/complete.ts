import type { AuraPreset, ProfileRecord } from "@/server/api/records";

/** What a missing or null field means. A missing `terms_accepted_at` differs from null, so it stays as it is. */
const DEFAULTS = {
  bio: "",
  aura_color: "",
  aura_text: "",
  aura_presets: [] as AuraPreset[],
  hide_online: false,
  show_last_seen: true,
  confirm_chats: false,
  hide_from_search: false,
  allow_adult: false,
  saved_visibility: "all" as const,
  email: "",
  email_verified: false,
  email_prompt_off: false,
  notify_silent: false,
  ringtone: "",
  rov_enabled: true,
  notify_wall: true,
  notify_pet: true,
  push_preview: true,
  language: "",
  translate_out_default: false,
  translate_in_default: false,
  wall_enabled: true,
  ideabox_enabled: true,
  active_theme: "",
  is_admin: false,
  is_bot: false,
  readonly_bot: false,
  webapp_url: "",
  webapp_title: "",
} satisfies Partial<ProfileRecord>;

type Defaulted = keyof typeof DEFAULTS;
export type CompleteProfile = ProfileRecord & { [Key in Defaulted]: NonNullable<ProfileRecord[Key]> };

/** The record as screens read it: every setting has a value. */
export function completeProfile(record: ProfileRecord): CompleteProfile {
  const given = Object.entries(record).filter(
    ([key, value]) => !(key in DEFAULTS) || (value !== null && value !== undefined),
  );
  return { ...DEFAULTS, ...(Object.fromEntries(given) as unknown as ProfileRecord) };
}

export const DEFAULT_AURA_COLOR = "#35d07f";

/** A colour that may go into a style: other people's records hold whatever was sent. */
export function auraColor(color: string | null | undefined): string {
  const trimmed = color?.trim() ?? "";
  return /^#[0-9a-f]{6}$/i.test(trimmed) ? trimmed : DEFAULT_AURA_COLOR;
}
