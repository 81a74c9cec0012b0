export { MiniPlayerBar } from "./MiniPlayerBar";
export { PlayerProgress, type PlayerProgressProps } from "./PlayerProgress";
