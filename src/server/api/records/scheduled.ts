import type { TextEntity } from "./message";

/** A text that the server sends at its time. */
export interface ScheduledMessage {
  id: string;
  send_at: string;
  content: string;
  entities?: TextEntity[] | null;
  silent?: boolean;
  /** Why it couldn't go out. */
  error?: string;
}
