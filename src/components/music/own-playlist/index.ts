export { OwnPlaylistPage } from "./OwnPlaylistPage";
export { forgetChatsToSend } from "./targets";
