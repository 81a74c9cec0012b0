export { type CallMedia, CallService, type CallServiceOptions, type DetachedCall } from "./CallService";
export { PairEngine, type PairOptions, type RunningCall } from "./PairEngine";
export type { CallState } from "./rules";
