/** The chat page: part of the first download, since it is what people open first. */
export { ChatPage, type ChatPageProps } from "./ChatPage";
