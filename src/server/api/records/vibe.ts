/** Somebody's score as the caller may see and change it. */
export interface VibeState {
  vibe: number;
  /** The caller has raised this score, which one does once. */
  voted: boolean;
  can_vote: boolean;
  /** The caller may add and take points, with a reason. */
  can_adjust?: boolean;
}

export interface VibeLevel {
  /** The score from which it holds. */
  min_vibe: number;
  /** Translated when shown. */
  name: string;
  /** #rrggbb */
  color: string;
  glow: boolean;
}

export interface VibeLevelSettings {
  /** Points for a full bar on the last level and before the first. */
  bar_length: number;
  levels: VibeLevel[];
}

/** A reason that the staff use again and again, with its points. */
export interface VibeReason {
  id: string;
  name: string;
  points: number;
}

/** A change of somebody's vibe, as its history tells of it. */
export interface VibeHistoryItem {
  kind: "profile" | "saved" | "idea_like" | "idea_vote" | "report" | "playlist_like" | "admin" | "pet_care";
  /** Null when it was done without a name. */
  who: { id: string; username: string; avatar_url?: string | null } | null;
  points: number;
  at: string;
  reason?: string;
  idea?: string;
  playlist?: string;
  /** Media reference. */
  image?: string;
  pet?: string;
  action?: "feed" | "pet";
}

export interface VibeHistory {
  vibe: number;
  /** The user's incoming messages make no sound: others see the score as negative. */
  silent: boolean;
  items: VibeHistoryItem[];
}
