export { showArrived } from "./arriving";
export { patchChat, patchChats, removeChat } from "./changing";
export { isFirstLoadOver, startChatData } from "./loading";
export { sortChats, toTimestamp } from "./merging";
export { applyChatMute, isChatMuted, MUTE_SPANS, muteStatusLabel } from "./muting";
export { loadOwnProfile } from "./profile";
export { unreadAtOpen } from "./reading";
export { acceptChange, onLatest, refreshChats } from "./refreshing";
export {
  chatKindOf,
  chatList,
  findChat,
  isChatListKnown,
  type OpenChat,
  openChat,
  ownProfile,
  patchOwnProfile,
  patchWall,
  savedChat,
  wallState,
} from "./state";
export { fetchWall, loadSavedChat } from "./wall";
export { lineOf, wordForContent } from "./words";
