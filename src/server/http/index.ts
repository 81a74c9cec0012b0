export { ApiError, isFinalStatus, isGone, isRefusal, isRefusedForGood } from "./api-error";
export {
  authFetch,
  authHeaders,
  authMultipartFetch,
  getFreshAccessToken,
  onSessionEnd,
  replacingTokens,
  SIGN_IN_LIMIT_MS,
} from "./auth";
export { startHealthProbe } from "./health";
export { API_ORIGINS, apiBase, mediaUrl, uploadTargets, WS_URLS } from "./origins";
export { safePath, safeQuery } from "./paths";
export { forgetSharedReads } from "./shared-reads";
export { hasAccessToken, removeTokens, storeTokens } from "./tokens";
export { CHUNKED_UPLOAD_THRESHOLD, queueChunkedUpload } from "./uploads/chunked";
export { isUploadCancelled, requireFileUrl } from "./uploads/replies";
export { type ProgressCallback, uploadWithProgress } from "./uploads/single";
export { unlessAborted, within } from "./waiting";
