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

/** The server has judged. No reply, a server in trouble and "too many requests" say nothing about the request. */
export function isRefusal(error: unknown): boolean {
  const status = error instanceof ApiError ? (error.status ?? 0) : 0;
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}
