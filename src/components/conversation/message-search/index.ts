/** Finding messages by their text, in all chats or in one. */
export { ChatSearchScreen, type ChatSearchScreenProps } from "./ChatSearch";
export { searchDateLabel } from "./date-label";
export { HighlightedText } from "./HighlightedText";
export { setPendingSearchJump, takePendingSearchJump } from "./jump";
export { MessageSearchHits } from "./MessageSearchHits";
export { type MessageSearch, useMessageSearch } from "./useMessageSearch";
