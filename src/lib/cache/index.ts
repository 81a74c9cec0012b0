// Placeholder until the caches are built: the door's names and types stand.
import type { Chat, Message, ProfileRecord, WallState } from "@/lib/api/records";

/** What each entry of the session cache holds. */
export interface SessionCache {
  user: ProfileRecord;
  chats: Chat[];
  saved: Chat;
  playlists: unknown[];
  playlistTracks: Record<string, unknown[]>;
  publicPlaylists: unknown[];
  stations: unknown;
  wall: WallState;
}
export type SessionCacheName = keyof SessionCache;

export interface MessageCacheRecord<Item = Message> {
  chatId: string;
  messages: Item[];
  syncedAt: string;
  hasMore: boolean;
  savedAt: number;
}

export const readCache = <K extends SessionCacheName>(_name: K): SessionCache[K] | null => null;
export const writeCache = <K extends SessionCacheName>(_name: K, _value: SessionCache[K]): void => {};
export const clearSessionCache = (): void => {};
/** From now on no cache takes a write: the account is being left, the page is about to reload. */
export const freezeCaches = (): void => {};
/** True once `freezeCaches` ran; stores of their own keys (drafts, participants) ask it before they write. */
export const cachesFrozen = (): boolean => false;

export const readMessages = async (_chatId: string): Promise<MessageCacheRecord | null> => null;
export const writeMessages = async (
  _chatId: string,
  _messages: readonly Message[],
  _syncedAt: string,
  _hasMore: boolean,
): Promise<void> => {};
export const readPosts = async (_feedId: string): Promise<MessageCacheRecord<unknown> | null> => null;
export const writePosts = async (
  _feedId: string,
  _posts: readonly unknown[],
  _syncedAt: string,
  _hasMore: boolean,
): Promise<void> => {};
export const clearMessageCache = async (): Promise<void> => {};

export const useCachedImage = (url: string | null | undefined): string => url ?? "";
export const cachedImageUrl = (_url: string): string | null => null;
export const prefetchImage = (_url: string): void => {};
export const warmImageCache = async (_prefix: string): Promise<number> => 0;
