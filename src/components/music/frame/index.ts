/** What every view of the music page stands in: its header, its column, and the player's card below. */
export { MusicPage, type MusicPageProps } from "./MusicPage";
export { PlayerBar } from "./PlayerBar";
