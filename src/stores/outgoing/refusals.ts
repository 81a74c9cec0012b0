import { ApiError } from "@/server/api";

/** It would take the same at another time. With 401 the session is renewed, or ends and takes everything along. */
const LATER = [401, 408, 425, 429];

/** The server heard it and said no. A gateway's answer says nothing of what became of it. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError &&
  Boolean(error.status && error.status >= 400 && error.status < 500 && !LATER.includes(error.status));

/** What it was written for isn't there any more. */
export const isGone = (error: unknown): boolean => error instanceof ApiError && error.status === 404;

/** The server itself stumbled over it, and may do so each time. */
export const isStumble = (error: unknown): boolean => error instanceof ApiError && error.status === 500;
