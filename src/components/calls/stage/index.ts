export { CallQualityBars } from "./CallQualityBars";
export { CallStage, type StageMode } from "./CallStage";
export { FilmHole, type HoleProps, VideoHoles } from "./FilmHole";
export { RemoteAudio } from "./RemoteAudio";
export { StreamVideo } from "./StreamVideo";
export type { StageTile } from "./tiles";
export { VolumeKey, VolumeSlider } from "./Volume";
