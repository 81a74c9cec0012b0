// Placeholder until the pets are built: the door's names and types stand.
export const petsEnabled = (): boolean => true;
/** The chats in which a pet walks. */
export const useChatsWithPets = (): ReadonlySet<string> => new Set();
