/** Somebody's suggestion. Nothing in it names the author. */
export interface Idea {
  id: string;
  /** May be empty for a spoken idea. */
  text: string;
  voice?: {
    /** Media reference. */
    url: string;
    video?: boolean;
    /** Seconds. */
    duration?: number;
  };
  /** Of a spoken idea: any other word than these means that it is finished. */
  transcript?: "pending" | "error" | "done" | (string & {});
  created_at: string;
  status?: "open" | "done";
  done_at?: string | null;
  mine?: boolean;
  /** 0 or missing: no vote yet. */
  my_vote?: -1 | 0 | 1;
  likes: number;
  dislikes: number;
}

export interface IdeaPage {
  items: Idea[];
  /** From 1. */
  page: number;
  pages: number;
  /** Of all pages. */
  count: number;
  /** The caller may mark and remove ideas. */
  is_admin: boolean;
  my_vibe: number | null;
}

export type IdeaAction = "vote" | "done" | "hide" | "report";

/** What an action on an idea leaves. */
export interface IdeaReply {
  idea: Idea;
  my_vibe: number;
}
