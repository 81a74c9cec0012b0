import { raise } from "@/platform/events";
import { keepIdentity } from "@/platform/identity";
import { firstApi as api } from "@/server/api";
import type { Chat, WallState } from "@/server/api/records";
import { writeCache } from "@/server/cache";
import { patchWall, savedChat, wallState } from "./state";

/** Reads the Wall record and tells the navigation bars; a failure leaves the held one. */
export async function fetchWall(): Promise<void> {
  const wall = await api.getWall().catch(() => null);
  if (!wall?.id) return;
  wallState.set((held) => keepIdentity(held, wall));
  writeCache("wall", wall);
  raise("velk:wall", wall);
}

/** Lays what the server answered to a change over the held Wall; some replies are empty. */
export function acceptWall(reply: Partial<WallState>): void {
  if (reply.id) patchWall(reply);
}

/** The saved chat from the server, kept and stored; fails like the request. */
export async function loadSavedChat(): Promise<Chat> {
  const chat = await api.getSavedChat();
  savedChat.set((held) => keepIdentity(held, chat));
  writeCache("saved", chat);
  return savedChat.get() ?? chat;
}
