export interface NotificationSound {
  id: string;
  slug?: string;
  name: string;
  url: string;
  caf_url?: string | null;
  updated_at?: string;
  /** Id of its pack; none for a sound that belongs to no pack. */
  pack?: string | null;
  pack_name?: string | null;
  /** Whether the pack is a standard, own or added one; a missing value counts as true. */
  pack_mine?: boolean;
  pack_adult?: boolean;
}

export interface SoundPack {
  id: string;
  name: string;
  cover_url?: string | null;
  is_adult?: boolean;
  /** For adults, and this user hasn't asked for such packs: its sounds stay away. */
  adult_locked?: boolean;
  /** Everybody has it. */
  is_default?: boolean;
  /** The author's name. */
  creator?: string | null;
  sounds_count?: number;
  sounds?: Array<Pick<NotificationSound, "id" | "name" | "url">>;
  added?: boolean;
  mine?: boolean;
}

/** What creating or filling a pack gives; `failed` are the files that weren't taken. */
export interface SoundPackReply {
  pack?: SoundPack;
  failed?: unknown[];
}
