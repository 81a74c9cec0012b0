import { useEffect, useMemo } from "react";
import { afterPaint } from "@/platform/after-paint";
import { on } from "@/platform/events";
import { Refresher } from "@/platform/refresher";
import { createStore, useStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import type { Pet } from "@/server/api/records";
import { liveKinds } from "@/stores/live";

/** What is told of a pet: from the socket perhaps not all of it. */
type PetNews = Partial<Pet> & Pick<Pet, "id">;

const REFRESH_PERIOD_MS = 5 * 60_000;

/** The switch of the whole feature. */
export const petsEnabled = (): boolean => true;

/** The pets that are in a chat, by their ids. */
const petsHere = createStore<ReadonlyMap<string, Pet>>(new Map());
const chatsWithPets = createStore<ReadonlySet<string>>(new Set());

/** Keeps the set itself while the same chats have pets, so that their screens aren't drawn anew. */
petsHere.subscribe(() => {
  const next = new Set([...petsHere.get().values()].map(({ chat_id }) => String(chat_id)));
  chatsWithPets.set((current) =>
    next.size === current.size && [...next].every((id) => current.has(id)) ? current : next,
  );
});

/** One person's pet, in a chat or at home; undefined until the server has answered. */
const held = createStore<{ profileId: string; pet?: Pet | null }>({ profileId: "" });

/** Pets that changed while a refresh was under way: its answer may be older. */
const changed = new Set<string>();

function place(news: PetNews): void {
  const id = String(news.id);
  changed.add(id);
  petsHere.set((pets) => {
    const next = new Map(pets);
    // a pet that stays in its chat keeps its place among the others
    if (news.chat_id) next.set(id, { ...pets.get(id), ...news } as Pet);
    else next.delete(id);
    return next;
  });
}

/** Shows a pet's changes wherever it is drawn. */
export function upsertPet(news: PetNews): void {
  place(news);
  held.set((slot) => (slot.pet?.id === news.id ? { ...slot, pet: { ...slot.pet, ...news } } : slot));
}

/** The user's pet is new, or has become another one. */
export function setMyPet(pet: Pet): void {
  held.set(() => ({ profileId: pet.owner_id, pet }));
  upsertPet(pet);
}

/** The pet is no more. */
export function removePet(id: string): void {
  place({ id, chat_id: null });
  held.set((slot) => (slot.pet?.id === id ? { ...slot, pet: null } : slot));
}

async function askForHeld(profileId: string): Promise<void> {
  try {
    const pet = await api.getPetOf(profileId);
    if (held.get().profileId !== profileId) return;
    held.set({ profileId, pet });
    if (pet) upsertPet(pet);
  } catch {
    // the next screen that asks tries again
  }
}

/** Listens from the first question on, so that the answer can be kept for later screens. */
function listen(): void {
  if (isListening) return;
  isListening = true;
  // without a connection no event told of pets that moved
  on("velk:socket-open", () => {
    if (refreshedAt > 0) void refreshes.refresh();
    const { profileId, pet } = held.get();
    if (pet !== undefined) void askForHeld(profileId);
  });
  liveKinds.pet.hear(({ pet }) => pet?.id && upsertPet(pet as PetNews));
  liveKinds.petMoved.hear(({ pet, isGone }) => {
    if (!isGone) return upsertPet(pet);
    place({ id: pet.id, chat_id: null });
    const { profileId, pet: own } = held.get();
    // out of sight: sent home, or deleted on another device
    if (own?.id === pet.id) void askForHeld(profileId);
  });
}

let isListening = false;
let refreshedAt = 0;

const refreshes = new Refresher(async () => {
  changed.clear();
  try {
    const pets = await api.getPetsHere();
    refreshedAt = Date.now();
    const told = pets.filter(({ id, chat_id }) => chat_id && !changed.has(id));
    const newer = [...petsHere.get()].filter(([id]) => changed.has(id));
    petsHere.set(new Map([...told.map((pet) => [String(pet.id), pet] as const), ...newer]));
  } catch {
    // the next screen that asks tries again
  }
});

function refreshPetsHere(): void {
  if (Date.now() - refreshedAt >= REFRESH_PERIOD_MS) void refreshes.join();
}

function useFreshPets(): void {
  useEffect(
    () =>
      afterPaint(() => {
        listen();
        refreshPetsHere();
      }),
    [],
  );
}

/** The chats in which a pet walks. */
export function useChatsWithPets(): ReadonlySet<string> {
  useFreshPets();
  return useStore(chatsWithPets);
}

/** The pets in a chat, in the order in which they came. */
export function usePetsInChat(chatId: string): readonly Pet[] {
  useFreshPets();
  const pets = useStore(petsHere);
  return useMemo(() => [...pets.values()].filter(({ chat_id }) => chat_id === chatId), [pets, chatId]);
}

/** Somebody's pet; null while it isn't known, and when they have none. */
export function usePetOf(profileId: string): Pet | null {
  useFreshPets();
  useEffect(() => {
    const { profileId: known, pet } = held.get();
    if (!profileId || (known === profileId && pet !== undefined)) return;
    held.set({ profileId });
    void askForHeld(profileId);
  }, [profileId]);
  return useStore(held, (slot) => (slot.profileId === profileId && slot.pet) || null);
}
