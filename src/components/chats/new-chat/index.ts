/** Starting conversations: people and channels found, groups and channels made. */
export { startDirectChat } from "./direct-chat";
export { NewChatButton } from "./NewChatButton";
export { usePeopleSearch } from "./people-search";
