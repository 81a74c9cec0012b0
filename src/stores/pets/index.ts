/** The pets that live in chats, and the own one. What they look like is known to `@/stores/pet-packs`. */
export { isPetsHidden, setPetsHidden, usePetsHidden } from "./hiding";
export {
  petsEnabled,
  removePet,
  setMyPet,
  upsertPet,
  useChatsWithPets,
  usePetOf,
  usePetsInChat,
} from "./in-chats";
export { readPetCache, writePetCache } from "./known";
