/*
 * Shapes of a chat, its members, preview, unread counts and muting. `Chat` gathers most of them,
 * and only its `id` is certain; everything else needs a check before use. The imports are types
 * alone and leave nothing at run time.
 */
import type { ReplyRef } from "./message";
import type { NotificationSound } from "./sounds";
import type { ChatWallpaperInfo } from "./wallpaper";

export type ChatKind = "direct" | "group" | "saved" | "secret" | "system" | "ideabox" | "channel" | "wall";

export interface ChatParticipant {
  id: string;
  username: string;
  avatar_url?: string | null;
  is_online?: boolean;
  is_bot?: boolean;
  aura_color?: string;
  aura_text?: string;
  last_seen?: string | null;
  readonly_bot?: boolean;
  webapp_url?: string;
  webapp_title?: string;
  group_role?: "owner" | "admin" | "member";
  group_rights?: string[];
}

/** A range of the preview text that stands for a custom emoji. */
export interface PreviewEmoji {
  /**
   * The range ends before `offset + length`: offset 3 and length 2 cover positions 3 and 4.
   */
  offset: number;
  length: number;
  url: string;
  repaint?: boolean;
}

export interface LastMessagePreview {
  text: string;
  sender_id: string;
  /** Read by somebody other than its sender. */
  read: boolean;
  cipher?: string | null;
  emoji?: PreviewEmoji[] | null;
  created_at?: string;
}

/** The server's half of a secret chat: public keys only. */
export interface SecretSession {
  state: "pending" | "active" | "declined";
  initiator_id: string;
  initiator_pub: string;
  /**
   * May be missing or null, unlike the initiator's key: `createSecretChat` sends one key, and the
   * other side's goes with `acceptSecretChat`.
   */
  responder_pub?: string | null;
}

export interface Chat {
  id: string;
  /** Missing means "direct". */
  kind?: ChatKind;
  /** Channels may carry it too: test the kind "channel" first. */
  is_group?: boolean;
  name?: string;
  avatar_url?: string | null;
  participants?: ChatParticipant[];
  creator?: string | null;
  my_rights?: string[];
  pet_limit?: number;
  last_message?: LastMessagePreview | null;
  last_message_at?: string | null;
  created_at?: string;
  updated_at?: string;
  unread_count?: number;
  unread_mention?: boolean;
  pinned_at?: string | null;
  muted?: boolean;
  muted_until?: string | null;
  notify_sound?: NotificationSound | null;
  secret?: SecretSession | null;
  pending_for?: string | null;
  wallpaper?: ChatWallpaperInfo | null;
  my_wallpaper?: ChatWallpaperInfo | null;
  pinned_message?: ReplyRef | null;
  subscribers_count?: number;
}

export interface UnreadCounts {
  /**
   * Looking up a chat that has no entry gives undefined despite the type, so fall back to 0.
   */
  unread_by_chat: Record<string, number>;
  mention_by_chat: Record<string, boolean>;
}

/**
 * "forever" and "off" aren't lengths of time, so a span can't simply be parsed as hours.
 */
export type MuteSpan = "1h" | "4h" | "8h" | "forever" | "off";

export interface MuteState {
  muted: boolean;
  /**
   * Always present here but possibly null, whereas in `Chat` the field may also be missing. Test
   * `muted` rather than this for whether the chat is muted.
   */
  muted_until: string | null;
}
