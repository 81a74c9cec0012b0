export { MiniPlayerBar } from "./MiniPlayerBar";
export { PlayerButton } from "./PlayerButton";
export { PlayerClock } from "./PlayerClock";
export { PlayerProgress } from "./PlayerProgress";
export { PlayerVolume } from "./PlayerVolume";
export { PlaySign } from "./PlaySign";
export { SeekBar } from "./SeekBar";
export { useSeeking } from "./useSeeking";
