/** The column with the user's chats. It stands on the first screen that a signed-in user sees, so it isn't lazy. */
export { ChatList, type ChatListProps } from "./ChatList";
export { LoadingRows } from "./EmptyList";
