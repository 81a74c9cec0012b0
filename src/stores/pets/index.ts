export { petsEnabled, useChatsWithPets } from "./in-chats";
