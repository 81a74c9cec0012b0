import { after, Cleanup, listen } from "@/platform/cleanup";
import { createSurface } from "@/platform/pictures";
import type { ImageThumb } from "./types";

const LONGER_SIDE = 240;
const JPEG_QUALITY = 0.6;
const FIRST_FRAME_TIMEOUT_MS = 4000;
const SEEK_TIMEOUT_MS = 1500;

/** Draws the source, made smaller where needed, and gives its JPEG as base64. */
function drawThumb(
  source: CanvasImageSource,
  width: number,
  height: number,
  longerSide: number,
): string | null {
  const scale = Math.min(1, longerSide / Math.max(width, height));
  const surface = createSurface(width * scale, height * scale);
  if (!surface) return null;
  const { canvas, pen } = surface;
  pen.drawImage(source, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/jpeg", JPEG_QUALITY).split(",")[1] || null;
}

/** A small preview of an image, or null when it can't be drawn. */
export async function imageThumb(url: string): Promise<ImageThumb | null> {
  try {
    const image = new Image();
    image.crossOrigin = "anonymous";
    image.src = url;
    await image.decode();
    const { naturalWidth: w, naturalHeight: h } = image;
    const th = drawThumb(image, w, h, LONGER_SIDE);
    return th ? { th, w, h } : null;
  } catch {
    return null;
  }
}

/** True when the event comes in time and no error before it. */
function happens(video: HTMLVideoElement, type: string, timeoutMs: number): Promise<boolean> {
  return new Promise((resolve) => {
    const cleanup = new Cleanup();
    const settle = (result: boolean) => {
      cleanup.run();
      resolve(result);
    };
    cleanup.add(listen(video, type, () => settle(true)));
    cleanup.add(listen(video, "error", () => settle(false)));
    cleanup.add(after(timeoutMs, () => settle(false)));
  });
}

/** An early frame of a video as a small JPEG, or null when it can't be drawn. */
export async function videoThumb(file: Blob, longerSide = LONGER_SIDE): Promise<string | null> {
  const url = URL.createObjectURL(file);
  const video = document.createElement("video");
  try {
    video.muted = true;
    video.playsInline = true;
    video.preload = "auto";
    video.src = url;
    if (!(await happens(video, "loadeddata", FIRST_FRAME_TIMEOUT_MS))) return null;
    // the very first frame is often black
    if (video.currentTime < 0.05) {
      const sought = happens(video, "seeked", SEEK_TIMEOUT_MS);
      video.currentTime = 0.1;
      await sought;
    }
    return drawThumb(video, video.videoWidth || 1, video.videoHeight || 1, longerSide);
  } catch {
    return null;
  } finally {
    video.removeAttribute("src");
    video.load();
    URL.revokeObjectURL(url);
  }
}
