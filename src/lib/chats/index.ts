// Placeholder until the chat data is built: the door's names and types stand.
import type {
  Chat,
  ChatKind,
  LastMessageSummary,
  MuteSpan,
  MuteState,
  ProfileRecord,
  WallState,
} from "@/lib/api/records";
import { createStore } from "@/lib/store";

/** The chat that the page shows beside or over the list. */
export interface OpenChat {
  id: string;
  kind?: ChatKind;
  title?: string;
}

/** The own profile as the chat page knows it; first the cached one. */
export const ownProfile = createStore<ProfileRecord | null>(null);
/** Every chat of the user in the list's order. A refresh keeps the identity of records that didn't change. */
export const chatList = createStore<readonly Chat[]>([]);
/** Whether a list has been read, from the cache or the server: only then does an empty one mean "no chats". */
export const isChatListKnown = createStore(false);
export const savedChat = createStore<Chat | null>(null);
export const wallState = createStore<WallState | null>(null);
export const openChat = createStore<OpenChat | null>(null);

/** Loads profile and list, then keeps them fresh; `onLoaded` runs after the first list. Gives the stop. */
export const startChatData =
  (_options: { onLoaded?: () => void; onSignedOut?: () => void }): (() => void) =>
  () => {};
/** Refreshes now; during a running refresh asks for one more. */
export const refreshChats = async (): Promise<void> => {};
export const fetchWall = async (): Promise<void> => {};
/** The saved chat from the server, kept and stored; fails like the request. */
export const loadSavedChat = async (): Promise<Chat> => Promise.reject(new Error("not built yet"));
/** A chat window reports its newest message. */
export const onLatest = (_chatId: string, _summary: LastMessageSummary): void => {};
/** Changes one chat of the held list; nothing when it isn't there. */
export const patchChat = (
  _chatId: string,
  _fields: Partial<Chat> | ((chat: Chat) => Partial<Chat>),
): void => {};
export const removeChat = (_chatId: string): void => {};
/** Changes fields of the held profile and of its cached copy. */
export const patchOwnProfile = (_fields: Partial<ProfileRecord>): void => {};

export const MUTE_SPANS: ReadonlyArray<{ span: MuteSpan; label: string }> = [];
export const isChatMuted = (_chat: Partial<MuteState> | null | undefined): boolean => false;
export const muteStatusLabel = (_chat: Partial<MuteState> | null | undefined): string => "";
/** Changes a chat's notifications, tells everybody and shows the outcome. */
export const applyChatMute = async (_chatId: string, _span: MuteSpan): Promise<MuteState | null> => null;
