/** What the service keeps beyond the records that it sends. */
import type { Chat, ChatKind, Message, MuteState, ProfileRecord } from "@/server/api/records";

/** An account: the own profile whole, beside what never leaves the service. */
export interface Account {
  id: string;
  /** Given at registration, never changes; the nickname is the profile's `username`. */
  login: string;
  /** As `hashPassword` gives it. */
  password: string;
  profile: ProfileRecord;
  /** When the name or picture last changed: feeds pass it on. */
  changed_at?: string;
}

/** One member's view of a chat. */
export interface Membership extends Partial<MuteState> {
  pinned_at?: string | null;
  /** Messages up to this time are read. */
  read_at?: string;
  rights?: string[];
}

export interface StoredChat {
  id: string;
  kind: ChatKind;
  name?: string;
  avatar_url?: string | null;
  creator?: string | null;
  members: Record<string, Membership>;
  created_at: string;
  updated_at: string;
  secret?: Chat["secret"];
  pending_for?: string | null;
  pet_limit?: number;
}

/** A message of `messages/<chat id>`; `hidden_for` deleted it for themselves only. */
export interface StoredMessage extends Message {
  chat: string;
  sender_id: string;
  /** Rises with every change, so that a sync finds edits and deletions too. */
  changed_at: string;
  deleted?: boolean;
  hidden_for?: string[];
}
