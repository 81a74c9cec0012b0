import { keepIdentity } from "@/platform/identity";
import type { Chat } from "@/server/api/records";
import { chatList } from "./state";

/** Gives the next list, or the same one when it changes nothing. It may run again over a list from the server. */
type ListChange = (list: readonly Chat[]) => readonly Chat[];

/** For each list that is being asked for, what happened since. */
const notes = new Set<ListChange[]>();

/**
 * Notes what changes in the list from now on. An answer that was on its way meanwhile can't know it: laid over the
 * answer, no tick, pin or removal is taken back.
 */
export function noteChanges() {
  const noted: ListChange[] = [];
  notes.add(noted);
  return {
    layOver: (list: readonly Chat[]) => noted.reduce((changed, change) => change(changed), list),
    /** False once `end` ran: nobody waits for the answer any more. */
    isOpen: () => notes.has(noted),
    end: () => void notes.delete(noted),
  };
}
export type NotedChanges = ReturnType<typeof noteChanges>;

export function changeList(change: ListChange): void {
  for (const noted of notes) noted.push(change);
  chatList.set(change);
}

/** Changes those chats of the held list for which `change` gives another record. */
export function patchChats(change: (chat: Chat) => Chat): void {
  changeList((list) => {
    const next = list.map(change);
    return next.some((chat, at) => chat !== list[at]) ? next : list;
  });
}

/** Changes one chat of the held list; nothing when it isn't there. */
export function patchChat(chatId: string, fields: Partial<Chat> | ((chat: Chat) => Partial<Chat>)): void {
  patchChats((chat) => {
    if (chat.id !== chatId) return chat;
    return keepIdentity(chat, { ...chat, ...(typeof fields === "function" ? fields(chat) : fields) });
  });
}

export function removeChat(chatId: string): void {
  changeList((list) =>
    list.some((chat) => chat.id === chatId) ? list.filter((chat) => chat.id !== chatId) : list,
  );
}
