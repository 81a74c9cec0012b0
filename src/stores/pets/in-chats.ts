import { useEffect } from "react";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";
import { liveKinds } from "@/stores/live";

/** A pet walks in one chat at a time, or is at home. */
interface Pet {
  id?: string;
  chat_id?: string | null;
}

const REFRESH_PERIOD_MS = 5 * 60_000;

/** The switch of the whole feature. */
export const petsEnabled = (): boolean => true;

/** Which chat each pet walks in, by the pet's id. */
const homes = new Map<string, string>();
const chatsWithPets = createStore<ReadonlySet<string>>(new Set());

/** The set keeps its identity while the same chats have pets, whoever comes and goes. */
function publish(): void {
  const next = new Set(homes.values());
  chatsWithPets.set((current) =>
    next.size === current.size && [...next].every((id) => current.has(id)) ? current : next,
  );
}

function place({ id, chat_id: chatId }: Pet): void {
  if (!id) return;
  if (chatId) homes.set(String(id), String(chatId));
  else homes.delete(String(id));
}

function follow(pet: Pet): void {
  place(pet);
  publish();
}

/** From the first screen that asks on: the answer is kept for the next ones. */
function listen(): void {
  if (isListening) return;
  isListening = true;
  liveKinds.pet.hear(({ pet }) => pet && follow(pet));
  liveKinds.petMoved.hear(({ id, chatId }) => follow({ id, chat_id: chatId }));
}

let isListening = false;
let isRefreshing = false;
let refreshedAt = Number.NEGATIVE_INFINITY;

async function refreshPetsHere(): Promise<void> {
  if (isRefreshing || Date.now() - refreshedAt < REFRESH_PERIOD_MS) return;
  isRefreshing = true;
  try {
    const pets = (await api.getPetsHere()) as Pet[];
    refreshedAt = Date.now();
    homes.clear();
    for (const pet of pets) place(pet);
    publish();
  } catch {
    // the next screen that asks tries again
  } finally {
    isRefreshing = false;
  }
}

/** The chats in which a pet walks. */
export function useChatsWithPets(): ReadonlySet<string> {
  useEffect(() => {
    listen();
    void refreshPetsHere();
  }, []);
  return useStore(chatsWithPets);
}
