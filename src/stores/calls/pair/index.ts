export { type CallMedia, CallService, type CallServiceOptions, type DetachedCall } from "./CallService";
export type { CallState } from "./rules";
