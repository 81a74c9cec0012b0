/** Where somebody stopped reading a feed: measuring it, keeping it, going back to it; and the view while it changes. */
export {
  captureFeedAnchor,
  type FeedAnchor,
  lastVisibleItemId,
  MESSAGE_ITEMS,
  POST_ITEMS,
  restoreFeedAnchor,
} from "./anchors";
export { neighbourOf, restFarBlocks, rowAt } from "./blocks";
export { EyeLevel } from "./eye-level";
export { distanceToEnd, elementAt, endOf, nearnessOf } from "./geometry";
export { glide } from "./gliding";
export { Growth, wantedNear } from "./growth";
export { OpenedBelow } from "./opened-below";
export { AFTER_FAILURE_MS, Paging } from "./paging";
export { readFeedPosition, writeFeedPosition } from "./positions";
