export { OwnPlaylistPage } from "./OwnPlaylistPage";
export { forgetChatTargets } from "./targets";
