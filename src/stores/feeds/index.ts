/**
 * The posts of channels and of the Wall, and what is being published. Screens read posts by their key and change them
 * only through a feed's `posts`; nothing here knows screens.
 */
export { feedOf } from "./feeds";
export { followFeed } from "./following";
export { linkPost, postLinks, takeLinkedPost } from "./linked";
export { publisher } from "./publishing/publisher";
export { handleWallBanError } from "./publishing/wall-ban";
export { passesContentFilter } from "./rules";
export type * from "./types";
