export { MiniPlayerBar } from "./MiniPlayerBar";
export { PlayerProgress, type PlayerProgressProps } from "./PlayerProgress";
export { useSeeking } from "./useSeeking";
