/** What the page says, and what comes back: an answer carries the question's number, an event its channel. */
export type PageMessage = { channel: string; values: unknown[]; question?: number };
export type ShellMessage =
  { channel: string; values: unknown[] } | { question: number; value: unknown; error?: string };

/** The page itself leads elsewhere or loads anew. */
export const LEAVING = "page-leaving";
