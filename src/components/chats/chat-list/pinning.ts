import { toastFailure } from "@/platform/toast";
import { firstApi as api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { acceptChange } from "@/stores/chats";
import { findListed, type ListState } from "./list-state";

/** By chat, the time of a pin set here, or null for one removed, until the server has confirmed it. */
export type Pins = ReadonlyMap<string, string | null>;

/** The chat's pin as the user sees it. */
export const pinnedAt = ({ id, pinned_at }: Chat, pins: Pins): string | null | undefined =>
  pins.has(id) ? pins.get(id) : pinned_at;

const requests = new Map<string, Promise<void>>();

/** Sends a chat's changes one after the other: two quick taps must reach the server in their order. */
async function sendPin(chatId: string, isPinned: boolean): Promise<void> {
  const request = (requests.get(chatId) ?? Promise.resolve())
    .catch(() => {})
    .then(() => api.pinChat(chatId, isPinned));
  requests.set(chatId, request);
  try {
    await request;
  } finally {
    if (requests.get(chatId) === request) requests.delete(chatId);
  }
}

/** The list draws changed records a moment later: until then the row would jump back to its old place. */
const whenDrawn = (list: ListState, chatId: string, isPinned: boolean): Promise<void> =>
  new Promise((resolve) => {
    const look = () => {
      const chat = findListed(list, chatId);
      if (chat && Boolean(chat.pinned_at) !== isPinned) return;
      stop();
      resolve();
    };
    const stop = list.chats.subscribe(look);
    look();
  });

export async function togglePin(list: ListState, chatId: string): Promise<void> {
  const chat = findListed(list, chatId);
  list.openRow.set(null);
  if (!chat || chat.kind === "wall") return;
  const pinned_at = pinnedAt(chat, list.pins.get()) ? null : new Date().toISOString();
  list.pins.set((pins) => new Map(pins).set(chatId, pinned_at));
  const drop = () => {
    // a newer tap has set another value, which stays until its own answer
    if (list.pins.get().get(chatId) !== pinned_at) return;
    list.pins.set((pins) => new Map([...pins].filter(([id]) => id !== chatId)));
  };
  try {
    await sendPin(chatId, pinned_at !== null);
  } catch (error) {
    drop();
    toastFailure(error, "Не получилось");
    return;
  }
  acceptChange(chatId, { pinned_at });
  void whenDrawn(list, chatId, pinned_at !== null).then(drop);
  await list.page.onRefresh?.();
}
