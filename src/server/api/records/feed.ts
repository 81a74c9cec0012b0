import type { ProfileRecord } from "./account";
import type { Message, MessageSender } from "./message";
import type { NotificationSound } from "./sounds";

export interface PollOption {
  id: string;
  text: string;
  /** Only with `results`. */
  votes?: number;
}

export interface Poll {
  options: PollOption[];
  /** Ids of the options that the reader chose. */
  voted: string[];
  anonymous: boolean;
  /** The reader may see the counts: after voting, and as the author. */
  results: boolean;
  total: number;
}

/** A message of a channel or the Wall. */
export interface Post extends Message {
  /** Its question is the post's text. */
  poll?: Poll;
  comments_count?: number;
  views_count?: number;
  /** Marked by its author as fit for everybody ("4+"). */
  wall_safe?: boolean;
  /** Hidden by an administrator: only its author and administrators get it. */
  wall_hidden?: boolean;
}

/** A page of posts; the server's time in `now` is where the next look goes on. */
export interface PostsPage {
  /** Oldest first. */
  posts: Post[];
  deleted: string[];
  has_more: boolean;
  now: string;
  /** Authors as they look today. */
  authors?: MessageSender[];
}

export interface PostComment {
  id: string;
  parent: string | null;
  /** Missing once it was deleted. */
  author?: MessageSender | null;
  content: string;
  deleted: boolean;
  created_at: string;
  file_url?: string | null;
  file_kind?: "image" | "audio" | null;
  file_name?: string | null;
  file_size?: number | null;
  file_width?: number | null;
  file_height?: number | null;
}

export interface PollVoters {
  count: number;
  voters: Array<Pick<ProfileRecord, "id" | "username" | "avatar_url">>;
}

export interface WallBan {
  until?: string | null;
  reason?: string | null;
}

/** Somebody who may not write on the Wall. */
export interface WallBanEntry extends WallBan {
  profile: Pick<ProfileRecord, "id" | "username">;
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
  comments_enabled?: boolean;
  muted?: boolean;
  notify_sound?: NotificationSound | null;
  /** Told to those who publish there. */
  admins?: readonly ChannelAdmin[];
  /** Set for channels connected by a link: "pending" until the first posts are there. */
  tg_state?: "pending" | "active" | "error";
}

export interface ChannelAdmin extends Pick<ProfileRecord, "id" | "username" | "is_bot"> {
  role: string;
}

/** What `createChannel` takes. */
export interface ChannelDraft {
  name: string;
  username?: string;
  description?: string;
  sign_posts?: boolean;
}
