import { randomUUID } from "node:crypto";
import type { NotificationSound, ProfileRecord } from "@/server/api/records";
import { type Caller, Refusal, refuse, type Service } from "./context";
import { hashPassword } from "./passwords";
import type { Account } from "./records";
import { SESSION_ENDED } from "./sessions";
import type { Collection } from "./store";

export function accountsOf(service: Service): Collection<Account> {
  return service.store.collection<Account>("accounts");
}

/** The caller's own account; a session can outlive it for a moment. */
export function accountOf(service: Service, caller: Caller): Account {
  const account = accountsOf(service).get(caller.userId);
  if (!account) throw new Refusal(401, SESSION_ENDED);
  return account;
}

export function requireAdmin(service: Service, caller: Caller): void {
  if (!accountOf(service, caller).profile.is_admin) refuse(403, "Только для администраторов");
}

/** Changes fields that no PATCH reaches; the caller has checked them. */
export function changeOwn(service: Service, { id }: Account, fields: Partial<ProfileRecord>): void {
  const account = accountsOf(service).get(id);
  if (account) accountsOf(service).put({ ...account, profile: { ...account.profile, ...fields } });
}

/** Names are compared without regard to letter case. */
export function isSameName(a: string, b: string): boolean {
  return a.toLowerCase() === b.toLowerCase();
}

/** What is sent to the owner only. */
const OWN_FIELDS = [
  "aura_anim",
  "hide_online",
  "show_last_seen",
  "confirm_chats",
  "hide_from_search",
  "allow_adult",
  "saved_visibility",
  "email",
  "email_verified",
  "email_prompt_off",
  "terms_accepted_at",
  "notify_sound",
  "notify_silent",
  "ringtone",
  "rov_enabled",
  "notify_wall",
  "notify_pet",
  "push_preview",
  "language",
  "translate_out_default",
  "translate_in_default",
  "nav_tabs",
  "wall_enabled",
  "ideabox_enabled",
  "active_theme",
  "quick_reaction",
] as const satisfies ReadonlyArray<keyof ProfileRecord>;

export interface NewAccount {
  login: string;
  password: string;
  acceptsTerms?: boolean;
  /** Laid over the fresh profile, server-owned fields included. */
  profile?: Partial<ProfileRecord>;
}

export async function createAccount(service: Service, account: NewAccount): Promise<Account> {
  const password = await hashPassword(account.password, service.settings.passwordCost);
  const now = service.now();
  const id = account.profile?.id ?? randomUUID();
  return accountsOf(service).put({
    id,
    login: account.login,
    password,
    profile: {
      id,
      username: account.login,
      bio: "",
      avatar_url: null,
      cover_url: null,
      created_at: now,
      last_seen: now,
      vibe: 0,
      aura_color: "",
      aura_text: "",
      aura_presets: [],
      is_admin: false,
      is_bot: false,
      // aura_anim and quick_reaction are missing on purpose: a value would overwrite the device's choice
      hide_online: false,
      show_last_seen: true,
      confirm_chats: false,
      hide_from_search: false,
      allow_adult: false,
      saved_visibility: "all",
      email: "",
      email_verified: false,
      email_prompt_off: false,
      terms_accepted_at: account.acceptsTerms ? now : null,
      notify_sound: null,
      notify_silent: false,
      ringtone: "",
      rov_enabled: true,
      notify_wall: true,
      notify_pet: true,
      push_preview: true,
      language: "",
      translate_out_default: false,
      translate_in_default: false,
      nav_tabs: null,
      wall_enabled: true,
      ideabox_enabled: true,
      active_theme: "",
      ...account.profile,
    },
  });
}

/** The record as its owner sees it. */
export function ownProfile(service: Service, account: Account): ProfileRecord {
  return { ...account.profile, is_online: service.isOnline(account.id) };
}

/** Taken from the vibe that others see while somebody has the sounds of messages off; their own score stays. */
const SILENCE_COSTS = 99_999;

/**
 * By account record. Records are replaced, never changed, and a long chat list needs the same people again and again.
 */
const shownProfiles = new WeakMap<Account, ProfileRecord>();

/** What everybody else sees, but for whether they are there just now. */
export function shownProfile(account: Account): Readonly<ProfileRecord> {
  const known = shownProfiles.get(account);
  if (known) return known;
  const profile = { ...account.profile };
  const { hide_online, show_last_seen, notify_silent, vibe = 0 } = profile;
  if (notify_silent) profile.vibe = vibe - SILENCE_COSTS;
  for (const field of OWN_FIELDS) delete profile[field];
  if (hide_online) Object.assign(profile, { aura_color: "", aura_text: "", aura_presets: [] });
  if (hide_online || show_last_seen === false) profile.last_seen = null;
  shownProfiles.set(account, profile);
  return profile;
}

/** Whom others may see online: nobody who hides it. */
export const showsOnline = (service: Service, profile: ProfileRecord): boolean =>
  profile.hide_online !== true && service.isOnline(profile.id);

/** The record as everybody else sees it. */
export const publicProfile = (service: Service, account: Account): ProfileRecord => ({
  ...shownProfile(account),
  is_online: showsOnline(service, account.profile),
});

const isText = (longest: number) => (value: unknown) => typeof value === "string" && value.length <= longest;
const isFlag = (value: unknown) => typeof value === "boolean";
const isRecord = (value: unknown): value is Record<string, unknown> =>
  value !== null && typeof value === "object" && !Array.isArray(value);
const isColor = (value: unknown) => typeof value === "string" && /^#[0-9a-f]{6}$/.test(value);

/** What the owner may change, and what a value must look like. Every other key of a request is ignored. */
const CHANGEABLE: { [K in keyof ProfileRecord]?: (value: unknown) => boolean } = {
  username: isUsername,
  bio: isText(500),
  aura_color: (value) => value === "" || isColor(value),
  aura_text: isText(60),
  aura_presets: (value) =>
    Array.isArray(value) &&
    value.length <= 12 &&
    value.every((preset) => isRecord(preset) && isColor(preset.color) && isText(60)(preset.text)),
  aura_anim: isFlag,
  hide_online: isFlag,
  show_last_seen: isFlag,
  confirm_chats: isFlag,
  hide_from_search: isFlag,
  allow_adult: isFlag,
  saved_visibility: (value) => value === "all" || value === "selected" || value === "none",
  email_prompt_off: isFlag,
  notify_silent: isFlag,
  ringtone: (value) => typeof value === "string" && /^(|classic|sound:[\w-]{1,100})$/.test(value),
  rov_enabled: isFlag,
  notify_wall: isFlag,
  notify_pet: isFlag,
  push_preview: isFlag,
  language: isText(20),
  translate_out_default: isFlag,
  translate_in_default: isFlag,
  nav_tabs: (value) =>
    value === null || (Array.isArray(value) && value.length <= 20 && value.every(isText(40))),
  wall_enabled: isFlag,
  ideabox_enabled: isFlag,
  active_theme: isText(100),
  quick_reaction: (value) =>
    value === null || (isRecord(value) && isText(200)(value.key) && isText(200)(value.emoji)),
};

export const NAME_FAULT = { error: "Имя — от 2 до 50 символов, без пробелов по краям и косых черт" };

/** Refusals of these fields are listed under the field's name; all others come as "error". */
const FIELD_FAULTS: Record<string, { error: string }> = {
  username: NAME_FAULT,
  bio: { error: "О себе — не больше 500 символов" },
  aura_color: { error: "Цвет ауры задаётся как #rrggbb" },
};

/** A name is a piece of links and paths: "..", slashes and invisible characters would lead elsewhere. */
export function isUsername(value: unknown): value is string {
  return (
    typeof value === "string" &&
    [...value].length >= 2 &&
    [...value].length <= 50 &&
    value === value.trim() &&
    !/[/\\\p{Cc}\p{Cf}\p{Cs}]/u.test(value) &&
    !/^\.+$/.test(value)
  );
}

/** Checks a change of the own profile and carries it out, whole or not at all. */
export function changeProfile(service: Service, account: Account, body: Record<string, unknown>): Account {
  const changes: Record<string, unknown> = {};
  const errors: Record<string, string[]> = {};
  for (const [key, fits] of Object.entries(CHANGEABLE)) {
    if (!Object.hasOwn(body, key)) continue;
    if (fits(body[key])) changes[key] = body[key];
    else if (FIELD_FAULTS[key]) errors[key] = [FIELD_FAULTS[key].error];
    else throw new Refusal(400, { error: "Недопустимое значение" });
  }
  const { username } = changes;
  if (typeof username === "string" && isNicknameTaken(service, username, account.id)) {
    errors.username = ["Это имя уже занято"];
  }
  if (Object.keys(errors).length > 0) throw new Refusal(400, errors);
  if (Object.hasOwn(body, "notify_sound_id")) {
    changes.notify_sound = soundOf(service, body.notify_sound_id);
  }
  const isSeen = Object.hasOwn(changes, "username") || Object.hasOwn(changes, "avatar_url");
  return accountsOf(service).put({
    ...account,
    profile: { ...account.profile, ...changes },
    ...(isSeen && { changed_at: service.now() }),
  });
}

function isNicknameTaken(service: Service, name: string, exceptId: string): boolean {
  return accountsOf(service)
    .all()
    .some(({ id, profile }) => id !== exceptId && isSameName(profile.username, name));
}

function soundOf(service: Service, id: unknown): NotificationSound | null {
  if (id === null || id === "") return null;
  const sound = service.store.collection<NotificationSound>("sounds").get(String(id));
  if (!sound) throw new Refusal(400, { error: "Такого звука нет" });
  return sound;
}
