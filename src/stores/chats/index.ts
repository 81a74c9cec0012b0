export { showArrived } from "./arriving";
export { patchChat, patchChats, removeChat } from "./changing";
export { findDirectChat } from "./direct-chat";
export { drawnChats } from "./drawn";
export { hideSection } from "./hiding";
export { isFirstLoadOver, loadAhead, startChatData } from "./loading";
export { sortChats, toTimestamp } from "./merging";
export { applyChatMute, isChatMuted, MUTE_SPANS, muteStatusLabel } from "./muting";
export { unreadAtOpen } from "./reading";
export { acceptChange, awaitRefresh, onLatest, refreshChats, refreshSoon } from "./refreshing";
export { GROUP_RIGHTS, type GroupRight, groupRightsOf } from "./rights";
export {
  chatKindOf,
  chatList,
  findChat,
  isChatListKnown,
  type OpenChat,
  openChat,
  patchWall,
  pressedChat,
  savedChat,
  waitingMessages,
  wallState,
} from "./state";
export { isFeed, isGroup, peerOf, recordOf, titleOf } from "./titles";
export { acceptWall, fetchWall, loadSavedChat } from "./wall";
export { actionLine, lineOf, localisePreview, wordForContent } from "./words";
