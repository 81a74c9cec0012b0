/** What administrators see of the service. Times are ISO texts unless they say otherwise. */
export interface OnlineUser {
  id: string;
  username: string;
  avatar_url?: string | null;
  /** The client is on screen. */
  active: boolean;
  /** Hides from others that they are online. */
  hidden: boolean;
  role: "admin" | "support" | (string & {});
  devices: number;
  /** Seconds. */
  online_s?: number;
  aura_color?: string;
  aura_text?: string;
}

export interface RatedUser {
  id: string;
  username: string;
  avatar_url?: string | null;
  role?: string;
  vibe: number;
}

export interface TimelinePoint {
  /** Milliseconds since the epoch. */
  t: number;
  /** Null where nobody counted. */
  online_avg: number | null;
  online_max: number | null;
  /** Percent. */
  cpu: number | null;
  mem: number | null;
  messages: number;
}

export interface DayPoint {
  /** Milliseconds since the epoch. */
  t: number;
  registrations: number;
  /** Different people who wrote something. */
  writers: number;
  peak_online: number | null;
}

export interface MetricsReport {
  live: {
    /** With the client on screen; people only, as everywhere here. */
    online: number;
    /** With a connection, also behind other windows. */
    connected: number;
    sockets: number;
    users_online: OnlineUser[];
    /** Bytes. */
    db_size: number;
    rss: number;
    uptime_s: number;
    cores?: number;
    /** Over 1, 5 and 15 minutes. */
    load?: number[];
    /** Percent of the last minute; null before there was one. */
    cpu: number | null;
    mem_used: number;
    mem_total: number;
    disk_used: number;
    disk_total: number;
    sampling_since: string | null;
  };
  totals: {
    users: number;
    users_24h: number;
    users_7d: number;
    seen_24h: number;
    seen_7d: number;
    seen_30d: number;
    messages_24h: number;
    messages: number;
    peak_24h: number | null;
    peak_all: number | null;
    peak_all_at: string | null;
    chats_direct: number;
    chats_group: number;
    channels: number;
    calls_24h: number;
    bots: number;
  };
  /** Seconds from one point of the timeline to the next. */
  step_s: number;
  timeline: TimelinePoint[];
  /** The last 30 days. */
  daily: DayPoint[];
  hours: Array<{ hour: number; messages: number }>;
  /** The highest first. */
  vibe_top: RatedUser[];
}

export interface RegistrationsReport {
  count: number;
  users: Array<{ username: string; created_at: string }>;
  /** By local day; of a month, its first. */
  days: Array<{ date: string; count: number }>;
  unit: "day" | "month";
}
