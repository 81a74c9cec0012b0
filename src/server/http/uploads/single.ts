import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import type { UploadResult } from "@/server/api/records";
import { ApiError } from "../api-error";
import { findHealthFailure } from "../health";
import {
  CDN_ORIGINS,
  laterOrigins,
  type OriginFailure,
  originOf,
  PRIMARY_ORIGIN,
  rebaseUrl,
  switchApiOrigin,
} from "../origins";
import { logPath } from "../resilient";
import { unlessAborted } from "../waiting";
import {
  authorisation,
  cancelledUploadError,
  cutUploadError,
  isSuccess,
  lateUploadError,
  readUploadReply,
  refusalText,
  sendWithFreshToken,
  type UploadReply,
  whileUploading,
} from "./replies";

/** 0 to 100; -2 while the server works on a file that has arrived. */
export type ProgressCallback = (percent: number) => void;

/** After so long without progress or an answer it is asked whether the origin still lives. */
const SILENCE_MS = 60_000;

/** One POST that tells how far it is, which only XMLHttpRequest does. */
function postForm(
  url: string,
  form: FormData,
  token: string | null,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadReply> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(cancelledUploadError());
    const request = new XMLHttpRequest();
    const cleanup = new Cleanup();
    const end = (failure: ApiError) => {
      reject(failure);
      request.abort();
    };
    if (signal) cleanup.add(listen(signal, "abort", () => end(cancelledUploadError())));

    let isOver = false;
    let isWhole = false;
    let stopTimer = () => {};
    const watchSilence = () => {
      stopTimer();
      if (isOver) return;
      stopTimer = after(SILENCE_MS, async () => {
        const origin = originOf(url);
        if (origin && (await findHealthFailure(origin)) !== null) end(cutUploadError());
        else if (isWhole)
          watchSilence(); // it works on the file
        else end(lateUploadError());
      });
    };
    cleanup.add(() => {
      isOver = true;
      stopTimer();
    });

    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      isWhole = loaded === total;
      watchSilence();
      if (lengthComputable && total > 0) onProgress?.(Math.round((loaded / total) * 100));
    };
    request.onload = () => resolve(readUploadReply(request.status, request.responseText));
    request.onerror = () => reject(cutUploadError());
    request.onabort = () => reject(cancelledUploadError());
    request.onloadend = () => cleanup.run();
    request.open("POST", url);
    for (const [name, value] of Object.entries(authorisation(token))) request.setRequestHeader(name, value);
    watchSilence();
    request.send(form);
  });
}

function refusal(reply: UploadReply): ApiError {
  const { status } = reply;
  if (status === 408) return lateUploadError(refusalText(reply, ""));
  const text =
    status === 413
      ? "Файл слишком большой для сервера"
      : translate("Загрузка не удалась ({code})", { code: status });
  return Object.assign(new ApiError(refusalText(reply, text)), { status });
}

function sizeKb(form: FormData): number {
  let bytes = 0;
  for (const value of form.values()) if (typeof value !== "string") bytes += value.size;
  return Math.round(bytes / 1024);
}

/** One origin's answer to the form. */
async function uploadTo(
  url: string,
  form: FormData,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadResult> {
  const startedAt = Date.now();
  const label = `${logPath(url)} ${sizeKb(form)}KB`;
  const duration = () => `${Date.now() - startedAt}ms`;
  appLog.info(`upload start ${label}`);
  let reply: UploadReply;
  try {
    reply = await sendWithFreshToken((token) => postForm(url, form, token, onProgress, signal));
  } catch (error) {
    // What isn't ours comes from the renewal of the token, which found no network.
    const failure = error instanceof ApiError ? error : cutUploadError();
    if (failure.status === 0) appLog.error(`upload ✗ ${label} сеть ${duration()}`);
    throw failure;
  }
  if (isSuccess(reply)) {
    appLog.info(`upload ok ${label} ${duration()}`);
    return reply.record;
  }
  appLog.warn(`upload ✗ ${label} → ${reply.status} ${duration()}`);
  throw refusal(reply);
}

/**
 * Where to send the form after a failure, if anywhere. A mirror may take less, and more slowly, than the
 * primary host, so a first 408 or 413 goes there at once.
 */
function nextTarget(failed: string | undefined, status: number | undefined, isFirst: boolean) {
  if (failed === undefined || status === undefined) return undefined;
  const next = laterOrigins(failed)[0];
  if (status === 0 || status >= 500) return next;
  if (!isFirst || (status !== 408 && status !== 413)) return undefined;
  return CDN_ORIGINS.includes(failed) ? PRIMARY_ORIGIN : next;
}

async function uploadSomewhere(
  url: string,
  form: FormData,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadResult> {
  const first = originOf(url);
  const failures: OriginFailure[] = [];
  let target = first;
  for (;;) {
    try {
      const result = await uploadTo(target ? rebaseUrl(url, first!, target) : url, form, onProgress, signal);
      if (target) switchApiOrigin(failures, target);
      return result;
    } catch (error) {
      const { status } = error as ApiError;
      const next = nextTarget(target, status, failures.length === 0);
      if (!next) throw error;
      failures.push({ origin: target!, reason: failures[0]?.reason ?? `upload ${status || "network"}` });
      target = next;
      onProgress?.(0);
    }
  }
}

/** Sends a form with progress; another origin is tried where one fails, and a signal stops it. */
export async function uploadWithProgress(
  url: string,
  form: FormData,
  onProgress?: ProgressCallback,
  signal?: AbortSignal,
): Promise<UploadResult> {
  if (signal?.aborted) throw cancelledUploadError();
  const id = Math.random().toString(36).slice(2);
  const upload = whileUploading(id, () => uploadSomewhere(url, form, onProgress, signal));
  // Also a cancel while the token is being renewed is heard at once.
  return unlessAborted(upload, signal, cancelledUploadError);
}
