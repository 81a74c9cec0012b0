import type { TextKey } from "./texts";

export interface PageState {
  needClick: boolean;
  /** The page has its socket. */
  isOnline: boolean;
  hasOwner: boolean;
  connection: RTCPeerConnectionState | null;
  streams: number;
  wantsVideo: boolean;
  /** The client has nothing to send right now. */
  isSilent: boolean;
}

export interface Status {
  text: TextKey;
  isError: boolean;
}

const error = (text: TextKey): Status => ({ text, isError: true });
const note = (text: TextKey): Status => ({ text, isError: false });

/** The page's message about its own state; null while all is well. Viewers of the broadcast see it as well. */
export function pickStatus(page: PageState): Status | null {
  const isPlaying = page.streams > 0 || page.isSilent || (page.wantsVideo && page.connection === "connected");
  if (page.needClick) return error("noClick");
  if (!page.isOnline) return error("reconnect");
  if (!page.hasOwner) return note("waiting");
  if (page.connection === "failed") return error("failed");
  return isPlaying ? null : note("connecting");
}
