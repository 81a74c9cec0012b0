export interface WallBan {
  until?: string | null;
  reason?: string | null;
}

export interface WallState {
  id: string;
  name?: string;
  /** Posts since the user last looked. */
  new_count?: number;
  ban?: WallBan | null;
  is_admin?: boolean;
  translate?: boolean;
  translate_available?: boolean;
  notify?: boolean;
  notify_muted?: string[];
  muted_authors?: Array<{ id: string; username: string }>;
}

export interface ChannelRecord {
  id: string;
  name: string;
  username?: string | null;
  description?: string;
  avatar_url?: string | null;
  subscribers_count?: number;
  my_role?: "owner" | "admin" | "subscriber" | null;
  sign_posts?: boolean;
  /** Set for channels connected by a link: "pending" until the first posts are there. */
  tg_state?: "pending" | "active" | "error";
}

/** What `createChannel` takes. */
export interface ChannelDraft {
  name: string;
  username?: string;
  description?: string;
  sign_posts?: boolean;
}
