/*
 * Signs media addresses and uploads files and voice recordings. Both uploads choose a transport
 * inside `start`, run it under `runBusy` and pass its result through `requireFileUrl`, whichever
 * way it went.
 */
import { appLog, runBusy } from "@/platform/log";
import {
  apiBase,
  CHUNKED_UPLOAD_THRESHOLD,
  type ProgressCallback,
  queueChunkedUpload,
  requireFileUrl,
  uploadWithProgress,
} from "@/server/http";
import { filled, GET, makeForm, operations, POST, type Refusal, send } from "../operation";
import type { UploadResult } from "../records";

const logRefusal = ({ text }: Refusal) => {
  appLog.error(`Upload error: ${text}`);
  return {};
};

export const uploads = {
  ...operations({
    signMedia: (key: string) =>
      GET`/media/sign/`
        .ask({ key: key.replace(/^s3:\/\//, "") })
        .picks<string>("url")
        .or("sign failed"),
  }),

  /**
   * Uploads a file of any size; large ones go in pieces.
   * `compress` asks the server to make the file smaller ("video"), `local` for an address that never runs out.
   */
  uploadFile(
    file: File,
    compress?: string | null,
    onProgress?: ProgressCallback,
    local?: boolean,
    signal?: AbortSignal,
  ): Promise<UploadResult> {
    // `local` becomes the string "1" when true; otherwise the falsy value itself is handed to
    // `filled`.
    const fields = filled({ compress, local: local && "1" });
    // A function, so that the form is built only on the paths that send the file whole.
    const form = () => makeForm({ file, ...fields });
    const start = () => {
      // Size is tested first, so a large file goes in pieces with or without a progress callback.
      // One of exactly the threshold still goes whole.
      if (file.size > CHUNKED_UPLOAD_THRESHOLD) return queueChunkedUpload(file, fields, onProgress, signal);
      if (onProgress || signal) return uploadWithProgress(`${apiBase()}/upload/`, form(), onProgress, signal);
      return send(POST`/upload/`.form(form()).gives<UploadResult>().or("").tells(logRefusal));
    };
    return runBusy("upload", async () => requireFileUrl(await start()));
  },

  uploadVoice(file: File, onProgress?: ProgressCallback, signal?: AbortSignal): Promise<UploadResult> {
    const start = () =>
      onProgress || signal
        ? uploadWithProgress(`${apiBase()}/voice/upload/`, makeForm({ file }), onProgress, signal)
        : send(POST`/voice/upload/`.form({ file }).gives<UploadResult>().or(""));
    return runBusy("upload", async () => requireFileUrl(await start()));
  },
};
