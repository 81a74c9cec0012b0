import { translate } from "@/platform/i18n";
import { setKeepAwake } from "@/platform/log";
import type { UploadResult } from "@/server/api/records";
import { ApiError } from "../api-error";
import { getFreshAccessToken, renewAfterRefusal } from "../auth";
import { forgetSharedReads } from "../shared-reads";
import { readTokens } from "../tokens";

/** What came back, read leniently: a body that isn't a JSON record counts as an empty one. */
export interface UploadReply {
  status: number;
  record: Record<string, unknown>;
}

export function readUploadReply(status: number, text: string): UploadReply {
  let record: unknown;
  try {
    record = JSON.parse(text);
  } catch {}
  return { status, record: typeof record === "object" && record !== null ? { ...record } : {} };
}

export const isSuccess = ({ status }: UploadReply): boolean => status >= 200 && status < 300;

/** The server's own words, else ours. */
export const refusalText = ({ record }: UploadReply, otherwise: string): string =>
  typeof record.error === "string" && record.error ? record.error : otherwise;

export const cancelledUploadError = (): ApiError =>
  Object.assign(new ApiError("Загрузка отменена"), { cancelled: true });

export const isUploadCancelled = (error: unknown): boolean =>
  error instanceof ApiError && error.cancelled === true;

export const cutUploadError = (): ApiError =>
  Object.assign(new ApiError("Сеть оборвала загрузку"), { status: 0 });

/** The file went up too slowly for the server, or stopped on the way though the server is well. */
export const lateUploadError = (text = ""): ApiError =>
  Object.assign(new ApiError(text || "Загрузка не уложилась во время"), { status: 408 });

export const authorisation = (token: string | null): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};

/** Keeps the device awake for an upload, and the replies from before it from being shared afterwards. */
export async function whileUploading<Result>(id: string, upload: () => Promise<Result>): Promise<Result> {
  setKeepAwake(`upload:${id}`, true);
  try {
    return await upload();
  } finally {
    setKeepAwake(`upload:${id}`, false);
    forgetSharedReads();
  }
}

/**
 * An upload outlives the token it began with, so every request takes a fresh one, and a 401 gets one renewal
 * and one repeat.
 */
export async function sendWithFreshToken(
  send: (token: string | null) => Promise<UploadReply>,
): Promise<UploadReply> {
  const fresh = await getFreshAccessToken();
  const used = readTokens();
  const reply = await send(fresh);
  if (reply.status !== 401) return reply;
  const renewed = await renewAfterRefusal(used, reply.record.detail);
  // Without a judgement on the session the file isn't refused: that is trouble on the way.
  if (!renewed) throw cutUploadError();
  return send(renewed);
}

/** A success that names no file is none: the message would go out without it. */
export function requireFileUrl(result: UploadResult): UploadResult {
  if (result.file_url) return result;
  throw new ApiError(translate("Загрузка не удалась ({code})", { code: 200 }));
}
