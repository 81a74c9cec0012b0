export { type CameraOpenResult, openCameraStream } from "./camera";
export {
  channelsOf,
  isScreenAudioTransceiver,
  isScreenVideoTransceiver,
  sdpAcceptsVideo,
} from "./channels";
export { type MicOpenResult, micMissingText, openMicrophone, silentAudioStream } from "./microphone";
export { restartMicTrack } from "./restart-mic";
export {
  applyScreenAudioParams,
  applyScreenVideoParams,
  openScreenCapture,
  screenShareSupported,
} from "./screen";
