import type { NotificationSound } from "./sounds";

/** What `login` and the token refresh answer. */
export interface TokenPair {
  access: string;
  refresh: string;
}

/** Describes this installation when a session is opened. */
export interface DeviceInfo {
  device_id: string;
  device_name: string;
  platform: "ios" | "android" | "desktop" | "web";
  app_version: string;
}

export interface DeviceSession {
  device_id: string;
  name: string;
  platform: string;
  app_version: string;
  last_seen: string;
  current: boolean;
}

export interface AuraPreset {
  color: string;
  text: string;
}

/** A reaction that the user can put; that of a custom emoji has the key "ce:" and its sticker's id. */
export interface ReactionPick {
  key: string;
  emoji: string;
  custom?: { id?: string; url: string; repaint?: boolean } | null;
}

export type NavTabId = "chat" | "wall" | "saved" | "music" | "profile";

/** One person. The second half is sent to its owner only. */
export interface ProfileRecord {
  id: string;
  username: string;
  bio?: string;
  avatar_url?: string | null;
  cover_url?: string | null;
  created_at?: string;
  is_online?: boolean;
  last_seen?: string | null;
  vibe?: number;
  aura_color?: string;
  aura_text?: string;
  aura_presets?: AuraPreset[];
  is_admin?: boolean;
  is_bot?: boolean;
  readonly_bot?: boolean;
  webapp_url?: string;
  webapp_title?: string;

  aura_anim?: boolean;
  hide_online?: boolean;
  show_last_seen?: boolean;
  confirm_chats?: boolean;
  hide_from_search?: boolean;
  allow_adult?: boolean;
  saved_visibility?: "all" | "selected" | "none";
  email?: string;
  email_verified?: boolean;
  email_prompt_off?: boolean;
  /** null shows the terms gate, a missing key doesn't. */
  terms_accepted_at?: string | null;
  notify_sound?: NotificationSound | null;
  notify_silent?: boolean;
  ringtone?: string;
  rov_enabled?: boolean;
  notify_wall?: boolean;
  notify_pet?: boolean;
  push_preview?: boolean;
  language?: string;
  translate_out_default?: boolean;
  translate_in_default?: boolean;
  nav_tabs?: NavTabId[] | null;
  wall_enabled?: boolean;
  ideabox_enabled?: boolean;
  active_theme?: string;
  quick_reaction?: ReactionPick | null;
}

/** What `updateProfile` takes: any of the user's own fields, and the write-only choice of a sound. */
export type ProfileChanges = Partial<ProfileRecord> & { notify_sound_id?: string | null };
