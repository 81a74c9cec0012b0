/**
 * Secret chats and chat requests in the window: the cards over the feed, the line in the composer's place, the dialogs
 * about keys. Opening and sealing messages belongs to `stores/conversation/secret`.
 */
export { AcceptCard } from "./AcceptCard";
export { secretOverlays } from "./overlays";
export { RequestCard, RequestLine } from "./request";
export { SecretLine } from "./SecretLine";
