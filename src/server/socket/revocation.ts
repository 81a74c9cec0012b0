import type { SocketMessage } from "./reconnecting";

/**
 * Removes the `type` inside the data of calls and broadcasts. Other people's clients write it, and it could name an
 * event of the server, such as the end of this session.
 */
export function unmask({ type, data }: SocketMessage): void {
  if (/^(call|obs)_signal$/.test(type ?? "") && data) delete (data as { type?: unknown }).type;
}

/**
 * Whether the frame says that this device's session has ended. Only a clear word counts: the logout wipes keys
 * that exist nowhere else.
 */
export function endsSessionOf(device: string, { data }: SocketMessage): boolean {
  if (typeof data !== "object" || data === null) return false;
  const { type, device_id, all_except } = data as Record<string, unknown>;
  if (type !== "session_revoked") return false;
  const isSpared = typeof all_except !== "string" || all_except === "" || all_except === device;
  return device_id === device || !isSpared;
}
