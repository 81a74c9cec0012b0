import type { ReactionPick } from "./account";
import type { Action } from "./actions";
import type { NotificationSound } from "./sounds";

export interface MessageSender {
  id: string;
  username?: string;
  avatar_url?: string | null;
  is_online?: boolean;
  notify_sound?: NotificationSound | null;
}

export interface ReplyRef {
  id: string;
  sender_username: string;
  preview: string;
  quote?: string;
}

export interface MessageReader {
  id: string;
  read_at: string;
}

/** One formatted range of a text, in UTF-16 code units. */
export interface TextEntity {
  type: string;
  offset: number;
  length: number;
  /** The rest belongs to custom emoji. */
  emoji_id?: string;
  url?: string;
  pack?: string;
  /** A picture of one colour, painted in that of the text. */
  repaint?: boolean;
}

/** "@name" in a text, found by the server. */
export interface MentionSpan {
  offset: number;
  length: number;
  id: string;
}

export interface ReactionEntry extends Partial<ReactionPick> {
  emoji: string;
  count: number;
  mine?: boolean;
  /** Ids of those who reacted. Only in live events, which are the same for everybody and so can't say `mine`. */
  users?: string[];
}

export type EffectKind = "burst" | "rain" | "scream" | "rage";

export interface Message {
  id: string;
  /** What its sender called it before the server knew it; only the sender gets it back. */
  client_id?: string;
  chat?: string;
  sender?: MessageSender;
  sender_id?: string;
  /** The only ordering key of a conversation. */
  created_at: string;
  content?: string | null;
  entities?: TextEntity[] | null;
  mentions?: MentionSpan[] | null;
  reply_to?: ReplyRef | null;
  forwarded_from?: { id: string; username: string } | null;
  forwarded_chat?: { id: string; name: string; avatar_url?: string | null } | null;
  forwarded_title?: string | null;
  via_bot?: { id: string; username: string } | null;
  file_url?: string | null;
  file_name?: string | null;
  file_size?: number | null;
  file_width?: number | null;
  file_height?: number | null;
  file_preview?: string | null;
  poster_url?: string | null;
  download_only?: boolean;
  album_id?: string | null;
  voice_url?: string | null;
  voice_duration?: number | null;
  voice_transcript?: string | null;
  transcript_status?: "pending" | "done" | "error" | null;
  transcript_translations?: Record<string, string>;
  video_url?: string | null;
  video_duration?: number | null;
  video_mirror?: boolean;
  video_flip?: boolean;
  video_poster?: string | null;
  sticker?: { id: string; file_url: string; emoji?: string } | null;
  sound?: { id: string; url: string; name: string } | null;
  geo_lat?: number | null;
  geo_lng?: number | null;
  action?: Action | null;
  action_target?: { id: string; username: string } | null;
  effect?: EffectKind | null;
  effect_seen?: boolean;
  buttons?: unknown[];
  reactions?: ReactionEntry[];
  read_by?: MessageReader[];
  is_read?: boolean;
  is_edited?: boolean;
  translations?: Record<string, string>;
  cipher?: string | null;
  signed?: Record<string, string>;
  silent?: boolean;
  deleted_for_all?: boolean;
}

export interface SyncReply {
  /** Oldest first. */
  messages: Message[];
  deleted: string[];
  authors: MessageSender[];
  /** The server's time cursor: the next sync hands it back as `since`. */
  now: string;
  has_more: boolean;
  has_newer?: boolean;
}

/** The newest message of a chat as its open window knows it. */
export interface LastMessageSummary {
  id: string;
  text: string;
  sender_id: string;
  created_at: string;
  read: boolean;
}

/** A hit of the message search. */
export interface MessageSearchHit {
  id: string;
  chat: {
    id: string;
    kind?: string;
    title?: string;
    is_group?: boolean;
    peer_id?: string | null;
    avatar_url?: string | null;
  };
  sender?: MessageSender;
  text?: string | null;
  transcript?: string | null;
  created_at: string;
}

export interface MessageHits {
  items: MessageSearchHit[];
  has_more: boolean;
}

export interface ReactionUpdate {
  chat_id: string;
  message_id: string;
  reactions: ReactionEntry[];
}

export interface ReadReceipt {
  chat_id: string;
  reader_id: string;
  read_at: string;
}

/** A message that brings a full-screen effect. */
export interface MessageBurst {
  chat_id: string;
  id: string;
  effect: EffectKind;
  sticker?: Message["sticker"];
  content?: string | null;
  /** Spoilers among them hide letters of the text. */
  entities?: TextEntity[] | null;
}
