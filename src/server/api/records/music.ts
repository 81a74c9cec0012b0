/** Where somebody stopped listening to a playlist. */
export interface PlaylistProgress {
  track_id: string;
  /** Seconds into it. */
  position: number;
}

export interface PlaylistCounters {
  plays: number;
  likes: number;
  /** Whether the user likes it. */
  liked: boolean;
}

export interface Playlist extends Partial<PlaylistCounters> {
  id: string;
  /** A source text when it is the default playlist's. */
  name: string;
  is_default?: boolean;
  cover_url?: string | null;
  is_public?: boolean;
  /** Of its share link; empty while there is none. */
  share_token?: string | null;
  tracks_count?: number;
  resume?: PlaylistProgress | null;
  owner?: { id: string; username: string; avatar_url?: string | null };
}

export interface Track {
  id: string;
  title: string;
  artist?: string | null;
  file_url: string;
  /** Seconds. */
  duration?: number | null;
  /** Where it comes from. Empty when the message that it was sent with is gone. */
  source?: unknown;
  playlist_name?: string;
}

export interface PlaylistWithTracks {
  playlist: Playlist;
  /** In the playlist's order. */
  tracks: Track[];
}

/** A playlist as its share link shows it. */
export interface SharedPlaylistReply extends PlaylistWithTracks {
  /** The user name. */
  owner: string;
}

export interface TrackAddReply {
  /** It was there before. */
  already: boolean;
  playlist: Playlist;
}

/** A playlist that everybody hears at the same time. */
export interface Station {
  id: string;
  name: string;
  is_default?: boolean;
  playlist_id: string;
  mine?: boolean;
  can_control?: boolean;
  paused?: boolean;
  shuffle?: boolean;
  now_title?: string;
  listeners: number;
  listeners_preview?: Array<{ id: string; avatar_url?: string | null }>;
  cover_url?: string | null;
  channel?: StationChannel | null;
  owner: { id: string; username: string; avatar_url?: string | null };
}

/** A channel for which the user may go on air. */
export interface StationChannel {
  id: string;
  name: string;
  avatar_url?: string | null;
}

export interface StationsReply {
  stations: Station[];
  channels: StationChannel[];
}

export interface StationPayload {
  station: Station;
  now: {
    track: Track;
    /** Ms on the server's clock. */
    started_at: number;
    /** Seconds, where a paused station stands. */
    position: number;
  } | null;
  next: Array<{ track: Track; started_at: number }>;
  /** Ms. */
  server_now: number;
}
