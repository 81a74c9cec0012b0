export { LAUNCHED_KEY, readIncomingUrl } from "./incoming";
export { leavePage, returnTo } from "./leave";
export { type ChatRouteState, lendNavigator, navigate } from "./navigate";
export { safeNextPath, signInPath } from "./path";
export {
  channelShareText,
  playlistShareLink,
  profileShareText,
  shareBotAppLink,
  shareChannelLink,
  shareEmojiPackLink,
  sharePlaylistLink,
  sharePostLink,
  shareProfileLink,
  shareSoundPackLink,
  shareStationLink,
  shareStickerPackLink,
  shareText,
  soundPackLink,
  stationShareLink,
  stickerPackLink,
  themeShareLink,
} from "./sharing";
export { tellShared } from "./told";
