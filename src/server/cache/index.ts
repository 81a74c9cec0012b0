export { keepDatabaseOpen, openDatabase } from "./database";
export { cachedImageUrl, prefetchImage, warmImageCache } from "./images";
export {
  clearLetters,
  dropLetter,
  findLetterPages,
  inheritLetters,
  type StoredLetter,
  storeLetters,
  updateLetter,
} from "./letters";
export {
  clearMessageCache,
  type MessageCacheRecord,
  readMessages,
  readPosts,
  writeMessages,
  writePosts,
} from "./messages";
export { cachesFrozen, clearSessionCache, freezeCaches, isCacheKey, readCache, writeCache } from "./session";
export { clearStoredImages, readImage, storeImage } from "./stored-images";
export { useCachedImage } from "./useCachedImage";
