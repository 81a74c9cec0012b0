export { copyBroadcastLink, renewBroadcastLink, toggleBroadcast } from "./actions";
export { broadcastState } from "./Broadcast";
export type { ObsRosterEntry, ObsSignal, ObsVideo } from "./signals";
