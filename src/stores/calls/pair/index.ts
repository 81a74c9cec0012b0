export { type CallMedia, CallService, type CallServiceOptions, type DetachedCall } from "./CallService";
export { PairEngine, type RunningCall } from "./PairEngine";
export type { CallState } from "./rules";
