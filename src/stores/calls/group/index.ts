export { GroupCall, type GroupCallMedia, type GroupCallOptions, type PeerStream } from "./GroupCall";
export { GroupEngine } from "./GroupEngine";
export type { AudioLevels } from "./levels";
export type { PeerMedia } from "./Participant";
export type { GroupState } from "./rules";
