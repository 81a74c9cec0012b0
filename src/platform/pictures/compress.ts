import { clearCrashBusy, setCrashBusy } from "@/platform/last-run";
import { appLog } from "@/platform/log";
import { createSurface, encodeCanvas } from "./encode";
import { withoutPlace } from "./place";

const LONGEST_SIDE = 1600;
const QUALITY = 0.82;

const kilobytes = ({ size }: Blob): number => Math.round(size / 1024);

/**
 * A photo as it is uploaded: a JPEG with sides of at most `longestSide`, or the file itself if that is no larger or
 * can't be drawn. The place where it was taken is removed. Never fails.
 */
export async function compressImage(
  file: File,
  longestSide = LONGEST_SIDE,
  quality = QUALITY,
): Promise<File> {
  if (!file.type.startsWith("image/")) return file;
  // an animation would become a still picture
  const smaller = file.type === "image/gif" ? null : await tryShrinking(file, longestSide, quality);
  if (smaller && smaller.size < file.size) return smaller;
  const silent = await withoutPlace(file).catch(() => null);
  // the file names a place: the redrawn photo goes out even if it is larger, since it carries no notes at all
  return silent ? (smaller ?? silent) : file;
}

async function tryShrinking(file: File, longestSide: number, quality: number): Promise<File | null> {
  setCrashBusy(`распаковка фото ${file.type} ${kilobytes(file)} КБ`); // not shown to users
  try {
    return await shrink(file, longestSide, quality);
  } catch {
    return null; // a format that this browser doesn't know
  } finally {
    clearCrashBusy();
  }
}

async function shrink(file: File, longestSide: number, quality: number): Promise<File | null> {
  const picture = await createImageBitmap(file);
  try {
    const { width, height } = picture;
    appLog.info(`photo ${width}x${height} ${kilobytes(file)}KB`);
    const scale = Math.min(1, longestSide / Math.max(width, height));
    const surface = createSurface(width * scale, height * scale);
    if (!surface) return null;
    const { canvas, pen } = surface;
    pen.imageSmoothingQuality = "high";
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return await encodeCanvas(canvas, file.name, "image/jpeg", quality);
  } finally {
    picture.close();
  }
}
