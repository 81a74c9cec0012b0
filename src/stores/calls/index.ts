/**
 * Calls of two and of many. The first screens use only `startCall` and `hearCalls`, which keep a waiting line. All else
 * needs the engines, and is for the calls' host, whose code comes later.
 */
export { autotuneSupported, isAutotuneOn, onAutotuneChange } from "./autotune";
export {
  broadcastState,
  copyBroadcastLink,
  type ObsRosterEntry,
  type ObsSignal,
  type ObsVideo,
  renewBroadcastLink,
  toggleBroadcast,
} from "./broadcast";
export { micMissingText, screenShareSupported } from "./capture";
export type { AudioLevels, GroupCallMedia, PeerMedia, PeerStream } from "./group";
export type { CallMedia, CallState } from "./pair";
export { setCallPatience } from "./patience";
export { fetchCallPerson, fetchedPeople, findCallPerson } from "./people";
export type { CallQuality } from "./quality";
export {
  acceptCall,
  addPeople,
  canOpenCallChat,
  currentSession,
  flipCamera,
  foldCall,
  hangUp,
  layOutFilms,
  openCallChat,
  rejectCall,
  setCallVolume,
  setNoiseSuppression,
  toggleAutotune,
  toggleCamera,
  toggleMute,
  toggleScreen,
  toggleSpeaker,
} from "./session/actions";
export { runCalls } from "./session/running";
export {
  type CallPerson,
  type CallsState,
  callsState,
  isCallActive,
  isCallUp,
  isGroupCall,
  PEER_WITHOUT_VIDEO,
  useCalls,
} from "./session/state";
export type { IncomingCallInfo } from "./signals";
export { hearCalls, startCall } from "./waiting";
