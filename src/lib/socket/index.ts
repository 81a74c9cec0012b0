// Placeholder until the socket is built: the door's names and types stand.
/** One frame; everything but its type is unknown until looked at. */
export interface SocketMessage {
  type?: string;
  data?: unknown;
  [field: string]: unknown;
}

export interface UserSocket {
  isConnected(): boolean;
  send(frame: SocketMessage): void;
  reconnectNow(): void;
  waitOpen(timeoutMs?: number): Promise<void>;
  measureRtt(timeoutMs?: number): Promise<number | null>;
}

export const connectUserSocket = (_userId: string): UserSocket => {
  throw new Error("not built yet");
};
export const getUserSocket = (): UserSocket | null => null;
export const subscribeSocket =
  (_handler: (frame: SocketMessage) => void): (() => void) =>
  () => {};
export const watchUserSocket =
  (_listener: (socket: UserSocket | null, userId: string | null) => void): (() => void) =>
  () => {};
export const disconnectUserSocket = (): void => {};
export const sendViewing = (_chatId: string | null): void => {};
export const isAppFocused = (): boolean => true;
export const onAppFocusChange =
  (_callback: () => void): (() => void) =>
  () => {};
