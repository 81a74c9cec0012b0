import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import { chatList } from "@/stores/chats";
import type { CallPerson } from "./session/state";

/** People in a call who are in none of the user's chats; kept as long as the client runs. */
export const fetchedPeople = createStore<ReadonlyMap<string, CallPerson>>(new Map());

export function findCallPerson(id: string): CallPerson | undefined {
  for (const { participants } of chatList.get()) {
    const person = participants?.find((each) => each.id === id);
    if (person) return { id, name: person.username, avatarUrl: person.avatar_url };
  }
  return fetchedPeople.get().get(id);
}

export async function fetchCallPerson(id: string): Promise<void> {
  const { username, avatar_url } = await api.getProfileById(id);
  fetchedPeople.set((known) => new Map(known).set(id, { id, name: username, avatarUrl: avatar_url }));
}
