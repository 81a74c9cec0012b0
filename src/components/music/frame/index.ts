/** What every view of the music page stands in: its header, its column, and the player's card below. */
export { MusicPage } from "./MusicPage";
export { PlayerBar } from "./PlayerBar";
