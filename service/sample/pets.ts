/*
 * Stores two pets with fixed ids and a short history of who cared for them. The direct room of
 * Boris and Anna has to exist beforehand, since it is looked up and not created; if it isn't
 * found, the puppy's chat_id is null, just like the frog's.
 */
import { findRoom } from "../chatting/rooms";
import type { Service } from "../context";
import { type KeptPet, petsOf } from "../pets";
import type { Login } from "./people";
import { ago, DAY_MS, HOUR_MS } from "./times";

/** Boris has brought a puppy along that nobody has named yet; Anna's frog stays at home. */
export function fillPets(service: Service, ids: Record<Login, string>): void {
  // Both pets share these times. The parameter type leaves out the id and the two times, so the
  // spread at the end adds the rest without replacing them.
  const add = (id: string, pet: Omit<KeptPet, "id" | "moved_at" | "created_at">) =>
    petsOf(service).put({ id, moved_at: ago(5 * HOUR_MS), created_at: ago(20 * DAY_MS), ...pet });
  add("sample-puppy", {
    owner: ids.boris,
    name: "",
    species: "dog",
    sex: "f",
    color: "",
    accessories: null,
    chat_id: findRoom(service, "direct", [ids.boris, ids.anna])?.id ?? null,
    cares: [
      { by: ids.lena, action: "feed", at: ago(6 * HOUR_MS) },
      { by: ids.mama, action: "pet", at: ago(5 * HOUR_MS) },
    ],
  });
  add("sample-frog", {
    owner: ids.anna,
    name: "Граф",
    species: "frog",
    sex: "m",
    color: "",
    accessories: ["crown"],
    chat_id: null,
    cares: [
      { by: ids.boris, action: "feed", at: ago(30 * HOUR_MS) },
      { by: ids.timur, action: "pet", at: ago(9 * HOUR_MS) },
    ],
  });
}
