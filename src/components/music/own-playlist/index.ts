export { OwnPlaylistPage } from "./OwnPlaylistPage";
