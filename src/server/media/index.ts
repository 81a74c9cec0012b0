export { observeNearViewport, useNearViewport } from "./near";
export { markMediaShown, wasMediaShown } from "./shown";
export { cachedMediaUrl, isStorageKey, rememberSignedUrls, signedMediaUrl } from "./signed";
export { useSignedMedia, useSignedMediaState } from "./useSignedMedia";
