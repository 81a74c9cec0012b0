/**
 * The scrolling column of a conversation: which rows are drawn, where the view stands, when older and newer pages are
 * asked for. It reads the list from the chat's `Conversation` and never changes it; what others want of the view they
 * ask through `FeedHandle`.
 */
export { Feed } from "./Feed";
