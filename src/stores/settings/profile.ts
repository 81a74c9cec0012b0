import { on, raise } from "@/platform/events";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";
import type { AuraPreset, ProfileChanges, ProfileRecord } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { inTurn, isUnderWay } from "./turns";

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

const own = createStore(readCache("user"));
const reread = () => own.set(readCache("user"));
on("velk:sections", reread);
on("velk:session-cleared", reread);

/** The user's own record as the cache holds it; null before the first sign-in on this device. */
export const useOwnProfile = (): ProfileRecord | null => useStore(own);

export interface ChangeOptions {
  /** What the server gets where it takes another key than it gives, such as `notify_sound_id`. */
  send?: ProfileChanges;
  /** Tells the screens that hold a record of their own as well. */
  tellScreens?: boolean;
}

/** The value that the server last agreed to, while changes of that key are on their way. */
const settled = new Map<keyof ProfileRecord, { value: unknown; open: number }>();

/**
 * Changes one field of the own record: everywhere at once, then on the server. When the server refuses, only this
 * field springs back, in the record as it is by then. False means that it wasn't saved; the caller says so.
 */
export async function changeProfile<Key extends keyof ProfileRecord>(
  key: Key,
  value: ProfileRecord[Key],
  { send = { [key]: value }, tellScreens = false }: ChangeOptions = {},
): Promise<boolean> {
  const user = readCache("user");
  if (!user?.id) return false;

  const apply = (next: unknown) => {
    const current = readCache("user");
    // signed out meanwhile, perhaps into another account
    if (current?.id !== user.id) return;
    writeCache("user", { ...current, [key]: next });
    if (tellScreens) raise("velk:profile-patch", { [key]: next });
  };

  const last = settled.get(key) ?? { value: user[key], open: 0 };
  settled.set(key, last);
  last.open += 1;
  apply(value);
  try {
    await inTurn(key, () => api.updateProfile(user.id, send));
    last.value = value;
    return true;
  } catch {
    // a newer change of the same field shows what the user wants now
    if (last.open === 1) apply(last.value);
    return false;
  } finally {
    last.open -= 1;
    if (last.open === 0) settled.delete(key);
  }
}

/**
 * A freshly loaded own record as the user left it: what they changed since it was asked for, and what is still on its
 * way, is newer than the reply. `before` is the cached record of the moment when it was asked for.
 */
export function withNewerChanges(reply: ProfileRecord, before: ProfileRecord | null): ProfileRecord {
  const now = readCache("user");
  if (now?.id !== reply.id) return reply;
  const known: Partial<ProfileRecord> = before?.id === reply.id ? before : {};
  const newer = Object.entries(now).filter(
    ([key, value]) =>
      isUnderWay(key) || JSON.stringify(value) !== JSON.stringify(known[key as keyof ProfileRecord]),
  );
  return { ...reply, ...Object.fromEntries(newer) };
}
