/** Starting conversations: people and channels found, groups and channels made. */
export { startDirectChat } from "./direct-chat";
export { NewChatButton, type NewChatProps } from "./NewChatButton";
export { usePeopleSearch } from "./people-search";
export type { ChatStarter } from "./starter";
