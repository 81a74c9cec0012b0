import { readFileSync } from "node:fs";
import type { Pet, PetCareAction, PetMood, PetSex, PetSpecies } from "@/server/api/records";
import { faceOf, nameOf } from "./chatting/people";
import { memberIds, type Room, rightsIn, rooms } from "./chatting/rooms";
import type { Service } from "./context";
import type { Collection } from "./store";

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;
/** Three meals within a day are too many. */
const TOO_MANY_MEALS = 3;
const USUAL_PET_LIMIT = 3;

interface Care {
  by: string;
  action: PetCareAction;
  at: string;
}

/** A pet as the service keeps it; each reader gets a record of their own. */
export interface KeptPet {
  id: string;
  owner: string;
  name: string;
  species: PetSpecies;
  sex: PetSex;
  color: string;
  accessories: string[] | null;
  chat_id: string | null;
  /** When it came where it is. */
  moved_at: string;
  created_at: string;
  /** The oldest first; those of the last days, and the newest of each kind. */
  cares: Care[];
}

export const petsOf = (service: Service): Collection<KeptPet> => service.store.collection<KeptPet>("pets");

export const petOf = (service: Service, owner: string): KeptPet | undefined =>
  petsOf(service).find((pet) => pet.owner === owner);

export const petsIn = (service: Service, chatId: string): KeptPet[] =>
  petsOf(service)
    .filter((pet) => pet.chat_id === chatId)
    .sort((a, b) => a.moved_at.localeCompare(b.moved_at));

export const SPECIES: readonly PetSpecies[] = ["cat", "kitty", "rabbit", "bunny", "dog", "frog"];

/** What can be chosen of a species. */
interface Choices {
  sexes: string[];
  coats: Record<string, unknown>;
  accessories: Record<string, unknown>;
}

const choices = new Map<PetSpecies, Choices>();

/** The same file that clients draw from. */
export function choicesOf(species: PetSpecies): Choices {
  const known = choices.get(species);
  if (known) return known;
  const file = new URL(`../public/pets/${species}/manifest.json`, import.meta.url);
  const read = JSON.parse(readFileSync(file, "utf8")) as Choices;
  choices.set(species, read);
  return read;
}

const sinceLast = (pet: KeptPet, now: number, action?: PetCareAction): number => {
  const last = pet.cares.findLast((care) => !action || care.action === action);
  return now - Date.parse(last?.at ?? pet.created_at);
};

/** The moods are checked in order; the first that fits is the pet's. */
export function moodOf(pet: KeptPet, now = Date.now()): PetMood {
  const meals = pet.cares.filter(({ action, at }) => action === "feed" && now - Date.parse(at) < DAY_MS);
  if (meals.length >= TOO_MANY_MEALS) return "overfed";
  const alone = sinceLast(pet, now);
  if (alone >= 5 * DAY_MS) return "sick";
  if (alone >= 4 * DAY_MS) return "sad";
  if (sinceLast(pet, now, "pet") >= 3 * DAY_MS) return "lonely";
  if (sinceLast(pet, now, "feed") >= 2 * DAY_MS) return "hungry";
  if (alone >= DAY_MS) return "bored";
  return alone < DAY_MS / 2 ? "happy" : "content";
}

/** When this person may care for the pet again; null for now. */
export function nextCareOf(pet: KeptPet, userId: string, now = Date.now()): string | null {
  const last = pet.cares.findLast(({ by }) => by === userId);
  const next = last ? Date.parse(last.at) + DAY_MS : 0;
  return next > now ? new Date(next).toISOString() : null;
}

/** What a chat is called in the eyes of one of its members. */
function titleFor(service: Service, room: Room, userId: string): string {
  if (room.kind === "saved") return "Избранное";
  if (room.name) return room.name;
  const peer = memberIds(room).find((id) => id !== userId);
  return (peer && nameOf(service, peer)) || "Чат";
}

/** The pet as this person sees it: only who is in its chat learns where it is. */
export function petFor(service: Service, pet: KeptPet, userId: string): Pet {
  const now = Date.now();
  const room = pet.chat_id ? rooms(service).get(pet.chat_id) : undefined;
  const isSeen = room !== undefined && Object.hasOwn(room.members, userId);
  const next_care_at = nextCareOf(pet, userId, now);
  const { id, name, species, sex, color, accessories, owner } = pet;
  return {
    id,
    name,
    species,
    sex,
    color,
    accessories,
    mood: moodOf(pet, now),
    level: Math.max(0, Math.round(100 - sinceLast(pet, now) / HOUR_MS)),
    can_care: next_care_at === null,
    next_care_at,
    today: pet.cares
      .filter(({ at }) => now - Date.parse(at) < DAY_MS)
      .map(({ by, at }) => ({ who: faceOf(service, by), at })),
    chat: isSeen ? { title: titleFor(service, room, userId) } : null,
    chat_id: isSeen ? room.id : null,
    owner_id: owner,
    owner: { username: nameOf(service, owner) },
  };
}

const membersOf = (service: Service, chatId: string | null): string[] => {
  const room = chatId ? rooms(service).get(chatId) : undefined;
  return room ? memberIds(room) : [];
};

/** Tells everybody who sees the pet, or saw it in the chat where it was, how it is now. */
function tellMoved(service: Service, pet: KeptPet, before: Iterable<string> = [], isDeleted = false): void {
  const here = new Set([...membersOf(service, pet.chat_id), pet.owner]);
  for (const userId of new Set([...before, ...here])) {
    const gone = isDeleted || !here.has(userId);
    service.push([userId], { type: "pet_moved", pet: petFor(service, pet, userId), ...(gone && { gone }) });
  }
}

/** Changes a pet for everybody who sees it. */
export function changePet(service: Service, pet: KeptPet, changes: Partial<KeptPet>): KeptPet {
  const before = membersOf(service, pet.chat_id);
  const hasMoved = changes.chat_id !== undefined && changes.chat_id !== pet.chat_id;
  const changed = petsOf(service).put({
    ...pet,
    ...changes,
    ...(hasMoved && { moved_at: service.now() }),
  });
  tellMoved(service, changed, before);
  return changed;
}

export function deletePet(service: Service, pet: KeptPet): void {
  const before = membersOf(service, pet.chat_id);
  petsOf(service).remove(pet.id);
  tellMoved(service, { ...pet, chat_id: null }, before, true);
}

/** Somebody else did something to the pet, or its chat had no more room: its owner hears of it. */
export function tellOwner(
  service: Service,
  pet: KeptPet,
  { by, room, ...event }: { action: PetCareAction | "home"; by?: string; reason?: "admin"; room?: Room },
): void {
  if (by === pet.owner) return;
  service.push([pet.owner], {
    type: "pet",
    pet: petFor(service, pet, pet.owner),
    by: by ? { id: by, username: nameOf(service, by) } : null,
    ...event,
    ...(room && { chat: { name: titleFor(service, room, pet.owner) } }),
  });
}

export const petLimitOf = (room: Room): number =>
  room.kind === "group" ? (room.pet_limit ?? USUAL_PET_LIMIT) : Number.POSITIVE_INFINITY;

/** When a group has less room for pets, the last that came go first. */
export function keepPetLimit(service: Service, room: Room): void {
  for (const pet of petsIn(service, room.id).slice(petLimitOf(room))) {
    tellOwner(service, changePet(service, pet, { chat_id: null }), { action: "home", room });
  }
}

/** Its owner, or whoever looks after the group. */
export const maySendHome = (service: Service, pet: KeptPet, userId: string): boolean => {
  const room = pet.chat_id ? rooms(service).get(pet.chat_id) : undefined;
  return pet.owner === userId || (room !== undefined && rightsIn(room, userId).includes("info"));
};
