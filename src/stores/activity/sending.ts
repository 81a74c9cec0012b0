import { getUserSocket } from "@/server/socket";
import type { ActivityKind } from "./store";

/** The others forget an activity after 7 s; more frames would tell them nothing new. */
const REPEAT_MS = 3000;

const lastSent = new Map<string, { kind: ActivityKind | "stop"; at: number }>();

/** Tells the others in a chat that the user types or records, or has stopped; held back where it says nothing new. */
export function sendActivity(chatId: string, kind: ActivityKind | "stop"): void {
  if (!chatId) return;
  const last = lastSent.get(chatId);
  const isKnown =
    kind === "stop" ? !last || last.kind === "stop" : last?.kind === kind && Date.now() - last.at < REPEAT_MS;
  const socket = getUserSocket();
  // without a connection it isn't noted as said: the next keystroke tries again
  if (isKnown || !socket?.isConnected()) return;
  socket.send({ type: "activity", chat: chatId, kind });
  lastSent.set(chatId, { kind, at: Date.now() });
}
