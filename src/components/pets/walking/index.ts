/** The pets that live on the messages of a chat, and the way to call one's own there. */
export { ChatPetsLayer } from "./ChatPetsLayer";
export { petAmongOthers, togglePetInChat } from "./calling";
