import { useEffect } from "react";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";
import { type SocketMessage, subscribeSocket } from "@/server/socket";

/** A pet walks in one chat at a time, or is at home. */
interface Pet {
  id: string;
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

function place(pet: Pet | null | undefined): void {
  if (!pet?.id) return;
  if (pet.chat_id) homes.set(String(pet.id), String(pet.chat_id));
  else homes.delete(String(pet.id));
}

function onFrame({ type, data }: SocketMessage): void {
  const event = data as { type?: string; pet?: Pet; gone?: boolean } | null | undefined;
  if (type !== "notification" || !event?.pet) return;
  if (event.type !== "pet" && event.type !== "pet_moved") return;
  const isGone = event.type === "pet_moved" && event.gone === true;
  place(isGone ? { ...event.pet, chat_id: null } : event.pet);
  publish();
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
    if (!isListening) subscribeSocket(onFrame);
    isListening = true;
    void refreshPetsHere();
  }, []);
  return useStore(chatsWithPets);
}
