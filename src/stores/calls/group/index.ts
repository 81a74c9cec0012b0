export {
  GroupCall,
  type GroupCallMedia,
  type GroupCallOptions,
  type GroupState,
  type PeerStream,
} from "./GroupCall";
export type { AudioLevels } from "./levels";
export type { PeerMedia } from "./Participant";
