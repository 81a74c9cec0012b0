/** Everything that brings people's words to the server, for a page that opened elsewhere and found some left behind. */
export { outbox } from "@/stores/conversation";
export { publisher, repostToWall, sendComment } from "@/stores/feeds";
