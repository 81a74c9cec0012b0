// Placeholder until the transport is built: the door's names and types stand.
import type { UploadResult } from "@/lib/api/records";
import { config } from "@/lib/config";
import type { ForceLogoutReason } from "@/lib/events";

/** The one error of REST operations and uploads; its message is a user's text in the interface's language. */
export class ApiError extends Error {
  status?: number;
  body?: unknown;
  fullResponse?: string;
  chatId?: string;
  gone?: boolean;
  state?: unknown;
  pet?: unknown;
  nextCareAt?: unknown;
  code?: unknown;
  limit?: unknown;
  pets?: unknown;
  fatal?: boolean;
  cancelled?: boolean;
}

export const API_ORIGINS: readonly string[] = config.apiOrigins;
export const WS_URLS: readonly string[] = [];
/** Where REST paths go now: the origin in use and "/api". */
export const apiBase = (): string => `${API_ORIGINS[0]}/api`;
export const mediaUrl = (path: string | null | undefined): string => path ?? "";
export const uploadTargets = (path: string): string[] => [apiBase() + path];
export const hasAccessToken = (): boolean => false;
/** Stores what a sign-in answered; without a refresh token the stored one stays. */
export const storeTokens = (_access: string, _refresh?: string): void => {};
export const removeTokens = (): void => {};
export const authHeaders = (): Record<string, string> => ({});
export const authFetch = (url: string, options?: RequestInit): Promise<Response> => fetch(url, options);
export const authMultipartFetch = (url: string, options?: RequestInit): Promise<Response> =>
  fetch(url, options);
export const getFreshAccessToken = async (): Promise<string | null> => null;
/** Reads answered from now on are fresh: something has changed on the server. */
export const forgetSharedReads = (): void => {};
/** Start-up hands in what happens when the server ends the session: the transport can't know that module. */
export const onSessionEnd = (_handler: (reason: ForceLogoutReason) => void): void => {};
/** While `task` runs, a 401 waits for it before it counts: it is about to replace the tokens. */
export const replacingTokens = <T>(task: () => Promise<T>): Promise<T> => task();
/** Starts the probe of the first mirror; once, by start-up. */
export const startHealthProbe = (): void => {};

export type ProgressCallback = (percent: number) => void;
export const uploadWithProgress = async (
  _url: string,
  _form: FormData,
  _onProgress?: ProgressCallback,
  _signal?: AbortSignal,
): Promise<UploadResult> => ({});
export const queueChunkedUpload = async (
  _file: File,
  _fields: Record<string, string>,
  _onProgress?: ProgressCallback,
  _signal?: AbortSignal,
): Promise<UploadResult> => ({});
export const isUploadCancelled = (error: unknown): boolean =>
  error instanceof ApiError && error.cancelled === true;
export const CHUNKED_UPLOAD_THRESHOLD = 6_291_456;
