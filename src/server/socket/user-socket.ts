import { Cleanup, listen } from "@/platform/cleanup";
import { deviceId } from "@/platform/device";
import { messageOf } from "@/platform/errors";
import { on, raise } from "@/platform/events";
import { listenToPhone, phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { forgetSharedReads, getFreshAccessToken, safePath, WS_URLS } from "@/server/http";
import { forceLogout } from "@/server/session";
import { isPageVisible } from "./focus";
import { ReconnectingSocket, type SocketMessage } from "./reconnecting";
import { endsSessionOf, unmask } from "./revocation";

export type UserSocket = Pick<
  ReconnectingSocket,
  "isConnected" | "send" | "reconnectNow" | "waitOpen" | "measureRtt"
>;

type Watcher = (socket: UserSocket | null, userId: string | null) => void;

/** How long the server believes that a chat is on screen, s; the chat page says it anew every 10 s. */
const VIEWING_TTL_S = 15;

let current: { socket: ReconnectingSocket; userId: string; cleanup: Cleanup } | null = null;
const handlers = new Set<(frame: SocketMessage) => void>();
const watchers = new Set<Watcher>();

function tell(watcher: Watcher): void {
  try {
    watcher(current?.socket ?? null, current?.userId ?? null);
  } catch (error) {
    console.warn("socket watcher:", error);
  }
}

const sendActive = (): void =>
  current?.socket.send({ type: "active", active: isPageVisible(), device: deviceId() });

function onFrame(frame: SocketMessage): void {
  // a read that this frame causes would otherwise share a reply from before it
  forgetSharedReads();
  unmask(frame);
  if (endsSessionOf(deviceId(), frame)) void forceLogout("revoked");
  for (const handler of [...handlers]) {
    try {
      handler(frame);
    } catch (error) {
      appLog.warn(`socket handler: ${messageOf(error)}`);
    }
  }
}

/** The one socket of the signed-in user; asked again for the same user it gives the same. */
export function connectUserSocket(userId: string): UserSocket {
  if (current?.userId === userId) return current.socket;
  disconnectUserSocket();

  // an id that could change the address opens nothing; an empty address would lead to the page's own host
  const path = safePath`/user/${userId}/`;
  const socket = new ReconnectingSocket(path === null ? "none:" : WS_URLS.map((base) => base + path), {
    maxReconnectAttempts: Number.POSITIVE_INFINITY,
    onOpen() {
      sendActive();
      forgetSharedReads();
      raise("velk:socket-open");
    },
    onMessage: onFrame,
  });
  const cleanup = new Cleanup();
  current = { socket, userId, cleanup };

  const connect = (...source: Parameters<ReconnectingSocket["connect"]>) =>
    socket.connect(...source).catch((error: unknown) => console.warn("WebSocket: no token", error));
  void connect(getFreshAccessToken);

  cleanup.add(() => socket.disconnect());
  if (typeof document !== "undefined") cleanup.add(listen(document, "visibilitychange", sendActive));
  cleanup.add(on("velk:session-cleared", disconnectUserSocket));
  cleanup.add(on("velk:force-logout", disconnectUserSocket));
  const onAppState = ({ isActive }: { isActive: boolean }) => {
    if (isActive && current?.socket === socket) void connect();
  };
  cleanup.add(listenToPhone(phonePlugin("App")?.addListener("appStateChange", onAppState)));

  for (const watcher of [...watchers]) tell(watcher);
  return socket;
}

export const getUserSocket = (): UserSocket | null => current?.socket ?? null;

/** Receives every frame but `pong`, whichever socket brings it, until undone. */
export function subscribeSocket(handler: (frame: SocketMessage) => void): () => void {
  handlers.add(handler);
  return () => {
    handlers.delete(handler);
  };
}

/** Tells the socket and its user now and after every change, until undone. */
export function watchUserSocket(watcher: Watcher): () => void {
  watchers.add(watcher);
  tell(watcher);
  return () => {
    watchers.delete(watcher);
  };
}

export function disconnectUserSocket(): void {
  if (!current) return;
  const { cleanup } = current;
  current = null;
  cleanup.run();
  for (const watcher of [...watchers]) tell(watcher);
}

/** Says which chat is on screen, so that no push tells of it meanwhile. */
export function sendViewing(chatId: string | null): void {
  current?.socket.send({ type: "viewing", chat: chatId, ttl: VIEWING_TTL_S, device: deviceId() });
}
