import { translate } from "@/platform/i18n";

/** The one error of REST operations and uploads; its message is a user's text in the interface's language. */
export class ApiError extends Error {
  /** 0 when no reply came. */
  status?: number;
  /** The parsed reply. */
  body?: unknown;
  /** The raw text of the reply. */
  fullResponse?: string;
  /** The chat that exists already. */
  chatId?: string;
  gone?: boolean;
  state?: unknown;
  pet?: unknown;
  nextCareAt?: unknown;
  code?: unknown;
  limit?: unknown;
  /** The pack that was made all the same. */
  pack?: { id: string; name: string };
  pets?: unknown;
  /** Trying again can't help. */
  fatal?: boolean;
  /** The user stopped it. */
  cancelled?: boolean;

  constructor(text: string) {
    super(text && translate(text));
  }
}

/** Statuses of a server that would take the same request at another time. */
const LATER = [408, 425, 429];

const isJudgement = (status: number): boolean => status >= 400 && status < 500 && !LATER.includes(status);
const statusOf = (error: unknown): number => (error instanceof ApiError && error.status) || 0;

/** The server refused the request itself. No reply, or a server in trouble, says nothing about it. */
export const isRefusal = (error: unknown): boolean => isJudgement(statusOf(error));

/**
 * Whether something unsent that waits on the device may be given up. Not for a 401, which is about the session: that
 * is renewed, or ends and wipes what waits.
 */
export const isFinalStatus = (status: number): boolean => isJudgement(status) && status !== 401;
export const isRefusedForGood = (error: unknown): boolean => isFinalStatus(statusOf(error));

/** What it was about isn't there any more. */
export const isGone = (error: unknown): boolean => statusOf(error) === 404;
