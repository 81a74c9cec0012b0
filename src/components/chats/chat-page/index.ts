/** The chat page: part of the first download, since it is what people open first. */
export { ChatPage } from "./ChatPage";
