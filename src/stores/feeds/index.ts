/**
 * The posts of channels and of the Wall, and what is being published. Screens read posts by their key and change them
 * only through a feed's `posts`; nothing here knows screens.
 */
export { type CommentAttachment, commentDraftOf, giveUpComment, isBlank } from "./comments/drafts";
export {
  type PendingComment,
  pendingComments,
  removeComment,
  retryComment,
  sendComment,
  unlistedComments,
  watchOwnComments,
} from "./comments/sending";
export { feedOf, rereadWall } from "./feeds";
export { followFeed } from "./following";
export { linkPost, linkWallPost, takeLinkedPost, wallLinks } from "./linked";
export { publisher } from "./publishing/publisher";
export { joinTexts, type Written, writtenFor } from "./publishing/written";
export { repostToWall } from "./reposting";
export { feedPositionKey, passesContentFilter } from "./rules";
export type * from "./types";
