import { api } from "@/lib/api";
import type { Chat } from "@/lib/api/records";
import { patchChat } from "@/lib/chats";
import { after } from "@/lib/cleanup";
import { translate } from "@/lib/i18n";
import { toast } from "@/lib/toast";
import { type Change, findListed, type ListState, withChange } from "./list-state";

/** A refresh that began before the server agreed may bring the old value until then. */
const SETTLE_MS = 2000;

const messageOf = (error: unknown): string =>
  (error instanceof Error && error.message) || translate("Не получилось");

/** Shows a change at once; gives what takes back exactly this one. */
export function holdChange(list: ListState, chatId: string, change: Change): () => void {
  const fields = Object.keys(change) as Array<keyof Change>;
  list.changes.set((all) => new Map(all).set(chatId, { ...all.get(chatId), ...change }));
  return () =>
    list.changes.set((all) => {
      const held = all.get(chatId);
      // a newer change of the same fields holds
      const left = Object.fromEntries(
        Object.entries(held ?? {}).filter(
          ([field, value]) =>
            !fields.includes(field as keyof Change) || value !== change[field as keyof Change],
        ),
      );
      if (!held || Object.keys(left).length === Object.keys(held).length) return all;
      const next = new Map(all);
      if (Object.keys(left).length > 0) next.set(chatId, left);
      else next.delete(chatId);
      return next;
    });
}

/** From now on the list of chats knows better: another device may change it back. */
export function settleChange(takeBack: () => void): void {
  after(SETTLE_MS, takeBack);
}

const pinRequests = new Map<string, Promise<void>>();

/** Two quick taps must reach the server in their order. */
async function sendPin(chatId: string, isPinned: boolean): Promise<void> {
  const request = (pinRequests.get(chatId) ?? Promise.resolve())
    .catch(() => {})
    .then(() => api.pinChat(chatId, isPinned));
  pinRequests.set(chatId, request);
  try {
    await request;
  } finally {
    if (pinRequests.get(chatId) === request) pinRequests.delete(chatId);
  }
}

export const isPinned = (list: ListState, chat: Chat): boolean =>
  Boolean(withChange(chat, list.changes.get().get(chat.id)).pinned_at);

export async function togglePin(list: ListState, chatId: string): Promise<void> {
  const chat = findListed(list, chatId);
  list.openRow.set(null);
  if (!chat || chat.kind === "wall") return;
  const pinned_at = isPinned(list, chat) ? null : new Date().toISOString();
  const takeBack = holdChange(list, chatId, { pinned_at });
  try {
    await sendPin(chatId, pinned_at !== null);
  } catch (error) {
    takeBack();
    toast.error(messageOf(error));
    return;
  }
  patchChat(chatId, { pinned_at });
  settleChange(takeBack);
  await list.page.onRefresh?.();
}
