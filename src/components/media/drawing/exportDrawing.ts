import { createSurface, encodeCanvas } from "@/platform/pictures";

/** Free space around the drawing. */
const MARGIN = 16;
const LONGEST_SIDE = 512;

/** First and last row and column with anything to be seen; null on an empty canvas. */
function boundsOf({ data, width, height }: ImageData) {
  let [left, top, right, bottom] = [width, height, -1, -1];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3] === 0) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = y;
    }
  }
  return right < 0 ? null : { left, top, right, bottom };
}

/** The drawing as a PNG, cut to what can be seen of it; null when there is nothing. */
export async function exportDrawing(pen: CanvasRenderingContext2D): Promise<File | null> {
  const { width, height } = pen.canvas;
  const bounds = boundsOf(pen.getImageData(0, 0, width, height));
  if (!bounds) return null;
  const x = Math.max(0, bounds.left - MARGIN);
  const y = Math.max(0, bounds.top - MARGIN);
  const seenWidth = Math.min(width, bounds.right + 1 + MARGIN) - x;
  const seenHeight = Math.min(height, bounds.bottom + 1 + MARGIN) - y;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(seenWidth, seenHeight));
  const surface = createSurface(seenWidth * scale, seenHeight * scale);
  if (!surface) return null;
  const { canvas, pen: copy } = surface;
  copy.imageSmoothingQuality = "high";
  copy.drawImage(pen.canvas, x, y, seenWidth, seenHeight, 0, 0, canvas.width, canvas.height);
  return encodeCanvas(canvas, "graffiti.png", "image/png");
}
