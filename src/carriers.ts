/**
 * All that sends messages, posts and comments. A page that opened on another screen loads it when it finds unsent ones.
 */
export { outbox } from "@/stores/conversation";
export { publisher, repostToWall, sendComment } from "@/stores/feeds";
