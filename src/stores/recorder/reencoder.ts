import { Cleanup, every } from "@/platform/cleanup";
import { stopTracks } from "./capture";

const FRAMES_PER_SECOND = 24;
const UNKNOWN_PX = 360;

const even = (pixels: number) => Math.floor(pixels / 2) * 2;

/** The camera's picture on a canvas, which is recorded in its place: cameras may change meanwhile. */
export interface Reencoder {
  stream: MediaStream;
  /** Another camera; `isMirrored` turns its picture left to right. */
  setSource: (camera: MediaStream, isMirrored?: boolean) => void;
  stop: () => void;
}

/** Puts the video into the page, all but invisible: outside of it browsers don't decode. */
function hideInPage(video: HTMLVideoElement): void {
  video.muted = true;
  video.playsInline = true;
  video.style.cssText =
    "position:fixed;top:0;left:0;width:2px;height:2px;opacity:0.01;pointer-events:none;z-index:-1";
  document.body.append(video);
}

/** Fills the surface; what sticks out on one axis is cut off equally on both sides. */
function drawCovering(context: CanvasRenderingContext2D, video: HTMLVideoElement, isMirrored: boolean): void {
  const { width, height } = context.canvas;
  const { videoWidth, videoHeight } = video;
  const scale = Math.max(width / videoWidth, height / videoHeight);
  const [w, h] = [width / scale, height / scale];
  context.setTransform(isMirrored ? -1 : 1, 0, 0, 1, isMirrored ? width : 0, 0);
  context.drawImage(video, (videoWidth - w) / 2, (videoHeight - h) / 2, w, h, 0, 0, width, height);
}

/** Null where a drawing surface can't be recorded. */
export async function reencodeCameraStream(camera: MediaStream): Promise<Reencoder | null> {
  const surface = document.createElement("canvas");
  const context = surface.getContext("2d", { alpha: false });
  if (!context || typeof surface.captureStream !== "function") return null;

  const cleanup = new Cleanup();
  const video = document.createElement("video");
  hideInPage(video);
  cleanup.add(() => {
    video.srcObject = null;
    video.remove();
  });
  let isTurned = false;
  const setSource: Reencoder["setSource"] = (source, isMirrored = false) => {
    isTurned = isMirrored;
    video.srcObject = new MediaStream(source.getVideoTracks());
    video.play().catch(() => {});
  };
  setSource(camera);

  // fixed for the whole recording: a recorder stops when its picture changes size
  const { width, height } = camera.getVideoTracks()[0]?.getSettings() ?? {};
  surface.width = even(width || video.videoWidth || UNKNOWN_PX);
  surface.height = even(height || video.videoHeight || UNKNOWN_PX);
  cleanup.add(
    every(1000 / FRAMES_PER_SECOND, () => {
      if (video.videoWidth > 0 && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) {
        drawCovering(context, video, isTurned);
      }
    }),
  );
  const drawn = surface.captureStream(FRAMES_PER_SECOND);
  cleanup.add(() => stopTracks(drawn));
  return {
    stream: new MediaStream([...drawn.getVideoTracks(), ...camera.getAudioTracks()]),
    setSource,
    stop: () => cleanup.run(),
  };
}
