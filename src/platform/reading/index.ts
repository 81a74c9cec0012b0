/** Where somebody stopped reading a feed: measuring it, keeping it, going back to it. */
export {
  captureFeedAnchor,
  type FeedAnchor,
  type FeedItemDescriptor,
  lastVisibleItemId,
  MESSAGE_ITEMS,
  POST_ITEMS,
  restoreFeedAnchor,
} from "./anchors";
export { readFeedPosition, writeFeedPosition } from "./positions";
