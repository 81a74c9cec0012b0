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
