export { isSameRecord, keepIdentity } from "./identity";
export { type ChatDataOptions, startChatData } from "./loading";
export { sortChats, toTimestamp } from "./merging";
export { applyChatMute, isChatMuted, MUTE_SPANS, muteStatusLabel } from "./muting";
export { loadOwnProfile } from "./profile";
export { unreadAtOpen } from "./reading";
export { acceptChange, mergeUnreadCounts, onLatest, refreshChats } from "./refreshing";
export {
  chatKindOf,
  chatList,
  findChat,
  isChatListKnown,
  type OpenChat,
  openChat,
  ownProfile,
  patchChat,
  patchChats,
  patchOwnProfile,
  patchWall,
  removeChat,
  savedChat,
  wallState,
} from "./state";
export { isFeed, isGroup, peerOf, recordOf, titleOf } from "./titles";
export { fetchWall, loadSavedChat } from "./wall";
