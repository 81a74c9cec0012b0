/** Finding messages by their text, in all chats or in one. */
export { ChatSearchScreen } from "./ChatSearch";
export { searchDateLabel } from "./date-label";
export { HighlightedText } from "./HighlightedText";
export { setPendingSearchJump, takePendingSearchJump } from "./jump";
export { MessageSearchHits } from "./MessageSearchHits";
export { useMessageSearch } from "./useMessageSearch";
