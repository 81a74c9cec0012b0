import { withoutExtension } from "@/platform/files";

const EXTENSIONS = { "image/jpeg": ".jpg", "image/png": ".png" };

type PictureType = keyof typeof EXTENSIONS;

/** The name with its last extension replaced, or with one if it had none. */
export const renameFile = (name: string, extension: string): string => withoutExtension(name) + extension;

/** A drawing surface of whole pixels; null when the device can't give one. */
export function createSurface(
  width: number,
  height: number,
): { canvas: HTMLCanvasElement; pen: CanvasRenderingContext2D } | null {
  const canvas = document.createElement("canvas");
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  const pen = canvas.getContext("2d");
  return pen && { canvas, pen };
}

/** A JPEG knows no transparency: what is clear would turn black, and dark letters on it couldn't be read. */
function layWhiteBelow(canvas: HTMLCanvasElement): void {
  const pen = canvas.getContext("2d");
  if (!pen) return;
  pen.globalCompositeOperation = "destination-over";
  pen.fillStyle = "#fff";
  pen.fillRect(0, 0, canvas.width, canvas.height);
}

/** The surface as a file named after `name`; null when there is no room for it or nothing comes of it. */
export async function encodeCanvas(
  canvas: HTMLCanvasElement,
  name: string,
  type: PictureType,
  quality?: number,
): Promise<File | null> {
  if (type === "image/jpeg") layWhiteBelow(canvas);
  const image = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  return image && new File([image], renameFile(name, EXTENSIONS[type]), { type });
}
