/**
 * Every event that the client raises on its own window, with what it carries.
 * A misspelt name or a wrong detail doesn't compile.
 */

import type { Language } from "@/platform/languages";
import type {
  Message,
  MessageBurst,
  PlaylistCounters,
  PlaylistProgress,
  ProfileRecord,
  ReactionUpdate,
  ReadReceipt,
  WallBan,
  WallState,
} from "@/server/api/records";

export interface KeyboardEventDetail {
  /** Room that the layout must make, in page pixels; 0 when the keyboard is hidden. */
  height: number;
  duration: number;
  /** Timing function; absent where the host gives no native frames. */
  ease?: string;
  /** When the animation began, ms since the epoch. */
  ts?: number;
  /** The marked elements are moved already: listeners must not move them again. */
  translate?: boolean;
}

/** A picture that the phone's keyboard inserts. */
interface NativePasteDetail {
  path?: string;
  mime?: string;
  name?: string;
}

/** How this device opens its microphone. */
export interface MicSettings {
  noiseSuppression: boolean;
  echoCancellation: boolean;
  autoGainControl: boolean;
  /** The preferred microphone; null for the system's own choice. */
  deviceId: string | null;
}

export interface ChatEvent {
  chat_id: string;
}

export interface WindowEvents {
  "velk:ready": undefined;
  "velk:navigate": string;
  "velk:back": undefined;
  "velk:lang": Language;
  "velk:socket-open": undefined;
  "velk:session-cleared": undefined;
  "velk:sections": undefined;
  "velk:force-logout": { reason: ForceLogoutReason };
  "velk:share-inbox": undefined;
  "velk:share-pending": undefined;
  "velk:keyboard": KeyboardEventDetail;
  "velk:kbframe": Record<string, unknown>;
  "velk:native-paste": NativePasteDetail;
  "velk:motion": undefined;
  "velk:navanim": undefined;
  "velk:feed-ready": { chatId: string };
  "velk:chat-muted": { chatId: string; muted: boolean; muted_until: string | null };
  "velk:setting": { key: string; value: boolean };
  "velk:quick-reaction": undefined;
  "velk:profile-patch": Partial<ProfileRecord>;
  "velk:drafts": { chatId: string };
  "velk:wall": WallState;
  "velk:nav-space": undefined;
  "velk:player-top": undefined;
  /** A newer client waits on this phone. */
  "velk:ota-pending": undefined;
  "velk:pets-hidden": undefined;
  /** A call rings or begins: whatever plays falls silent. */
  "velk:call-begins": undefined;
  /** Somebody calls or answers here: nothing else records any more. */
  "velk:call-taken": undefined;
  "velk:call-ended-push": { callId: string };
  "velk:reaction": ReactionUpdate & { at: number };
  "velk:chatreq": ChatEvent;
  "velk:group": ChatEvent;
  "velk:secret": ChatEvent;
  "velk:wallpaper": ChatEvent;
  "velk:inline": { query_id: string; results: unknown[] };
  "velk:read": ReadReceipt;
  "velk:wall-ban": WallBan | null;
  "velk:burst": MessageBurst;
  "velk:playlist-stats": PlaylistCounters & { id: string };
  /** How far the user has come in a playlist. */
  "velk:playlist-place": PlaylistProgress & { id: string };
  "velk:track-uploaded": { playlistId: string };
  /** Something in the chat is new; `message` when the frame brought it whole. */
  "velk:ping": ChatEvent & { message?: Message };
  /** Messages or posts were taken back: their names on the screen and at the server. What plays of them falls silent. */
  "velk:gone": { ids: readonly string[] };
  "velk:mic-settings": MicSettings;
  /** A call now sends the microphone through another track. */
  "velk:mic-track": undefined;
  "velk:autotune": undefined;
  /** An element that wants to stand in the middle of its feed. */
  "velk:reveal": Element;
}

/** Why a session ended by itself; empty when nobody said. */
export type ForceLogoutReason = "revoked" | "expired" | "";

type Detail<K extends keyof WindowEvents> = WindowEvents[K] extends undefined
  ? []
  : [detail: WindowEvents[K]];

/** Tells everybody who listens; true unless somebody cancelled it. */
export function raise<K extends keyof WindowEvents>(name: K, ...detail: Detail<K>): boolean {
  if (typeof window === "undefined") return true;
  return window.dispatchEvent(new CustomEvent(name, { detail: detail[0], cancelable: name === "velk:back" }));
}

/** Listens until undone. */
export function on<K extends keyof WindowEvents>(
  name: K,
  handler: (detail: WindowEvents[K], event: CustomEvent<WindowEvents[K]>) => void,
): () => void {
  if (typeof window === "undefined") return () => {};
  const listener = (event: Event) => {
    const custom = event as CustomEvent<WindowEvents[K]>;
    handler(custom.detail, custom);
  };
  const { window: page } = globalThis;
  page.addEventListener(name, listener);
  return () => page.removeEventListener(name, listener);
}
