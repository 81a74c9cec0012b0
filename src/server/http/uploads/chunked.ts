import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { appLog } from "@/platform/log";
import type { UploadResult } from "@/server/api/records";
import { ApiError } from "../api-error";
import { startHealthProbe } from "../health";
import { apiBase, originChange } from "../origins";
import { unlessAborted } from "../waiting";
import { kickableDelay, onKick } from "./kicks";
import {
  authorisation,
  cancelledUploadError,
  cutUploadError,
  isSuccess,
  readUploadReply,
  refusalText,
  sendWithFreshToken,
  type UploadReply,
  whileUploading,
} from "./replies";
import type { ProgressCallback } from "./single";

/** Larger files go up in chunks. */
export const CHUNKED_UPLOAD_THRESHOLD = 6_291_456;
const UPLOAD_CHUNK_SIZE = 4_194_304;

const CHUNK_RETRY_DELAYS_MS = [500, 1000, 2000, 4000, 6000, 8000];
const MIN_REQUEST_LIMIT_MS = 60_000;
/** A server that loses chunks again and again would keep all other large files waiting. */
const MAX_MISSING_ROUNDS = 7;
const PROCESSING_LIMIT_MS = 360_000;

/** What of a file the server has; it lives as long as the file object, so that a failed upload goes on. */
interface ChunkUploadSession {
  id: string;
  /** The first chunk that the server hasn't confirmed. */
  next: number;
  total: number;
  /** Another size or other fields are another upload. */
  key: string;
}

const sessions = new WeakMap<File, ChunkUploadSession>();

function findSession(file: File, fields: Record<string, string>): ChunkUploadSession {
  const total = Math.max(1, Math.ceil(file.size / UPLOAD_CHUNK_SIZE));
  const key = `${file.size}|${total}|${JSON.stringify(fields)}`;
  const known = sessions.get(file);
  if (known?.key === key) return known;
  const session = { id: newUuid().replaceAll("-", ""), next: 0, total, key };
  sessions.set(file, session);
  return session;
}

type Interruption = "cancelled" | "kicked" | "timeout";

/** One upload under way. */
interface ChunkUpload {
  file: File;
  fields: Record<string, string>;
  session: ChunkUploadSession;
  signal?: AbortSignal;
  report: ProgressCallback;
  slowestMs: number;
}

/** Sends one request of an upload. Fails with an `Interruption` when the user, the time or a kick ends it. */
async function request(
  path: string,
  options: RequestInit,
  limitMs: number,
  signal?: AbortSignal,
): Promise<UploadReply> {
  const controller = new AbortController();
  const interrupt = (why: Interruption) => () => controller.abort(why);
  const cleanup = new Cleanup();
  cleanup.add(after(limitMs, interrupt("timeout")));
  cleanup.add(onKick(interrupt("kicked")));
  cleanup.add(listen(originChange(), "abort", interrupt("kicked")));
  if (signal) cleanup.add(listen(signal, "abort", interrupt("cancelled")));
  const exchange = sendWithFreshToken(async (token) => {
    const reply = await fetch(apiBase() + path, {
      ...options,
      headers: authorisation(token),
      cache: "no-store",
      signal: controller.signal,
    });
    return readUploadReply(reply.status, await reply.text());
  });
  try {
    // The renewal of a token may hang too.
    return await unlessAborted(exchange, controller.signal);
  } catch (error) {
    // finds a living origin for the next try
    if (!signal?.aborted) startHealthProbe();
    throw error;
  } finally {
    cleanup.run();
  }
}

function chunkForm({ file, fields, session }: ChunkUpload, index: number): FormData {
  const form = new FormData();
  form.append("upload_id", session.id);
  form.append("index", String(index));
  form.append("total", String(session.total));
  const start = index * UPLOAD_CHUNK_SIZE;
  form.append("chunk", file.slice(start, start + UPLOAD_CHUNK_SIZE), "part");
  if (index === session.total - 1) {
    form.append("file_name", file.name);
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
  }
  return form;
}

/** The first chunk that the server misses, as it says in answer to the last one. */
function firstMissing({ status, record }: UploadReply, lastIndex: number): number | undefined {
  if (status !== 409 || !Array.isArray(record.missing)) return undefined;
  const indices = record.missing.filter((i) => Number.isInteger(i) && i >= 0 && i < lastIndex);
  return indices.length > 0 ? Math.min(...indices) : undefined;
}

/** The last chunk is answered with the file, or with the word that the server still works on it. */
const isWhole = ({ record }: UploadReply): boolean => Boolean(record.file_url || record.processing);

function chunkRefusal(reply: UploadReply, index: number, total: number): ApiError {
  const { status } = reply;
  const text = translate("Кусок {i} из {n}: ошибка {code}", { i: index + 1, n: total, code: status });
  const fatal = status >= 400 && status < 500 && ![408, 409, 429].includes(status);
  return Object.assign(new ApiError(refusalText(reply, text)), { fatal });
}

/** Sends one chunk until the server has it, or says which others it misses. */
async function sendChunk(upload: ChunkUpload, index: number): Promise<UploadReply> {
  const { session, signal } = upload;
  const { total } = session;
  const isLast = index === total - 1;
  for (let attempt = 1; ; attempt += 1) {
    if (signal?.aborted) throw cancelledUploadError();
    const limitMs = Math.max(MIN_REQUEST_LIMIT_MS, upload.slowestMs * 4);
    const startedAt = Date.now();
    let failure: ApiError;
    let note = "";
    try {
      const options = { method: "POST", body: chunkForm(upload, index) };
      const reply = await request("/upload/chunk/", options, limitMs, signal);
      if (isSuccess(reply) && (!isLast || isWhole(reply))) {
        upload.slowestMs = Math.max(upload.slowestMs, Date.now() - startedAt);
        return reply;
      }
      if (isLast && firstMissing(reply, index) !== undefined) return reply;
      failure = chunkRefusal(reply, index, total);
    } catch (error) {
      if (error === "kicked") {
        attempt = 0;
        continue;
      }
      // not shown
      if (error === "timeout") note = ` (нет ответа ${Math.round(limitMs / 1000)} с)`;
      failure = error instanceof ApiError ? error : cutUploadError();
      failure.fatal = failure.status === 401;
    }
    if (signal?.aborted) throw cancelledUploadError();
    const delayMs = CHUNK_RETRY_DELAYS_MS[attempt - 1];
    if (failure.fatal || delayMs === undefined) throw failure;
    appLog.warn(`upload кусок ${index + 1}/${total} не прошёл${note}, попытка ${attempt}`);
    await kickableDelay(delayMs, signal);
  }
}

/** Sends what the server doesn't have yet, in order; gives its answer to the last chunk. */
async function sendChunks(upload: ChunkUpload): Promise<UploadReply> {
  const { session, report } = upload;
  const { total } = session;
  for (let missingRounds = 0; ; ) {
    const index = session.next;
    try {
      const reply = await sendChunk(upload, index);
      const missing = firstMissing(reply, index);
      if (missing !== undefined) {
        session.next = missing;
        missingRounds += 1;
        if (missingRounds > MAX_MISSING_ROUNDS) throw chunkRefusal(reply, index, total);
        appLog.warn(`upload: сервер не досчитался кусков — дошлю с ${missing + 1}/${total}`);
        continue;
      }
      if (index === total - 1) return reply;
    } catch (error) {
      if (!upload.signal?.aborted) appLog.error(`upload chunked ✗ на куске ${index + 1}/${total}`);
      throw error;
    }
    session.next = index + 1;
    report(Math.round((session.next / total) * 100));
  }
}

/** Waits for the record of a file that has arrived whole; a passing trouble doesn't fail it any more. */
async function pollUploadProcessing(uploadId: string, signal?: AbortSignal): Promise<UploadResult> {
  const deadline = Date.now() + PROCESSING_LIMIT_MS;
  let waitMs = 1200;
  while (Date.now() < deadline) {
    await kickableDelay(waitMs, signal);
    if (signal?.aborted) throw cancelledUploadError();
    waitMs = Math.min(4000, Math.round(waitMs * 1.3));
    let reply: UploadReply;
    try {
      reply = await request(`/upload/chunk/${uploadId}/`, {}, MIN_REQUEST_LIMIT_MS, signal);
    } catch (error) {
      if (error instanceof ApiError && error.status === 401) throw error;
      continue;
    }
    if (isSuccess(reply)) {
      if (reply.status !== 202 && reply.record.file_url) return reply.record;
    } else if (![429, 502, 503, 504].includes(reply.status)) {
      const text = translate("Обработка не удалась ({code})", { code: reply.status });
      throw new ApiError(refusalText(reply, text));
    }
  }
  throw new ApiError("Сервер слишком долго обрабатывает файл");
}

async function uploadChunked(
  file: File,
  fields: Record<string, string>,
  onSent: () => void,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadResult> {
  if (signal?.aborted) throw cancelledUploadError();
  const startedAt = Date.now();
  const size = `${Math.round(file.size / 1024)}KB`;
  const session = findSession(file, fields);
  const { id, next, total } = session;
  const report: ProgressCallback = (percent) => {
    if (!signal?.aborted) onProgress?.(percent);
  };
  report(Math.round((next / total) * 100));
  appLog.info(
    next > 0
      ? `upload chunked продолжаю ${size} с куска ${next + 1}/${total}`
      : `upload chunked start ${size} кусков=${total}`,
  );
  return whileUploading(id, async () => {
    const { record } = await sendChunks({ file, fields, session, signal, report, slowestMs: 0 });
    sessions.delete(file); // sending the same file again is a new upload
    onSent();
    report(99);
    let result: UploadResult = record;
    if (record.processing) {
      report(-2);
      result = await pollUploadProcessing(id, signal).catch((error: unknown) => {
        // the server has all but its last word: a retry needn't send the whole file
        if (!sessions.has(file)) sessions.set(file, session);
        throw error;
      });
    }
    report(100);
    appLog.info(`upload chunked ok ${size} ${Date.now() - startedAt}ms`);
    return result;
  });
}

/** Resolves when the large files before have gone up. */
let lineIsFree: Promise<unknown> = Promise.resolve();

/**
 * Sends a large file in chunks, after those that wait already: two at once would only slow each other. The
 * same file object with the same fields goes on where it stopped.
 */
export function queueChunkedUpload(
  file: File,
  fields: Record<string, string>,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadResult> {
  const turn = lineIsFree;
  let passOn = () => {};
  lineIsFree = new Promise<void>((resolve) => {
    passOn = resolve;
  });
  const upload = turn.then(() => uploadChunked(file, fields, passOn, onProgress, signal)).finally(passOn);
  return unlessAborted(upload, signal, cancelledUploadError);
}
