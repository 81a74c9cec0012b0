/** Records voice messages and video notes, and knows how this device opens its microphone. */
export { type CameraFacing, cameraConstraints, openUserMedia, stopTracks } from "./capture";
export type { RecordingKind } from "./containers";
export {
  getMicSettings,
  micConstraints,
  micSettingsKey,
  onMicSettings,
  saveMicSettings,
} from "./microphone";
export { probeMicrophone } from "./probe";
export { MAX_VOICE_SECONDS, Recorder, type Recording } from "./Recorder";
export { reencodeCameraStream } from "./reencoder";
export { useRecorder } from "./useRecorder";
