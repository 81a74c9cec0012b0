/*
 * Opens and closes chats by writing the `openChat` store, which the rest of the page follows. The
 * wall and the saved chat open only once their own stores hold a record; the ideabox can be
 * requested from the server first.
 */
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { firstApi as api } from "@/server/api";
import type { ChatKind } from "@/server/api/records";
import { chatList, openChat, refreshChats, removeChat, savedChat, wallState } from "@/stores/chats";

export const showChat = (id: string, title?: string, kind?: ChatKind): void =>
  openChat.set({ id, title, kind });

export function closeChat(): void {
  if (openChat.get()) openChat.set(null);
}

export function showWall(): void {
  const wall = wallState.get();
  if (wall) showChat(wall.id, "Стена", "wall");
  else toast.error(translate("Стена ещё не загрузилась"));
}

export function showSaved(): void {
  const saved = savedChat.get();
  if (saved) showChat(saved.id, "Избранное", "saved");
}

export async function showIdeabox(): Promise<void> {
  // Compared by identity further down: `showChat` builds a new object each time, so even reopening
  // the same chat meanwhile counts as a change and keeps the ideabox from taking its place.
  const before = openChat.get();
  try {
    let id = chatList.get().find(({ kind }) => kind === "ideabox")?.id;
    if (!id) {
      id = (await api.getIdeabox()).id;
      await refreshChats();
    }
    // only if no other chat was opened while this one was loading
    if (openChat.get() === before) showChat(id, "Долгий ящик", "ideabox");
  } catch (error) {
    toastFailure(error, "Не удалось открыть");
  }
}

/** The chat was deleted, or left. */
export function forgetChat(id: string): void {
  removeChat(id);
  if (openChat.get()?.id === id) closeChat();
}
