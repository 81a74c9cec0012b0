export { observeNearViewport, scrollContainerOf, useNearViewport, useWhileNear } from "./near";
export { markMediaShown, wasMediaShown } from "./shown";
export {
  cachedMediaUrl,
  keepLocalMedia,
  rememberSignedUrls,
  renewedMediaUrl,
  signedMediaUrl,
  withMediaUrl,
} from "./signed";
export { type SignedMedia, useSignedMedia, useSignedMediaState } from "./useSignedMedia";
