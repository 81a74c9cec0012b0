import { createSurface, encodeCanvas } from "@/platform/pictures";
import { StrokeList } from "./StrokeList";

/** Larger photos are worked on, and sent, at this length. */
const LONGEST_SIDE = 2048;
const QUALITY = 0.9;

interface Region {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Paint = (pen: CanvasRenderingContext2D) => void;

function makeSurface(width: number, height: number): CanvasRenderingContext2D {
  const surface = createSurface(width, height);
  if (!surface) throw new Error("No drawing surface");
  return surface.pen;
}

/** A photo being edited: the picture, and over it the strokes since the last change of the picture itself. */
export class EditedPhoto {
  #picture: CanvasRenderingContext2D;
  strokes: StrokeList;
  #isChanged = false;

  constructor(bitmap: ImageBitmap) {
    const scale = Math.min(1, LONGEST_SIDE / Math.max(bitmap.width, bitmap.height));
    const pen = makeSurface(bitmap.width * scale, bitmap.height * scale);
    pen.imageSmoothingQuality = "high";
    pen.drawImage(bitmap, 0, 0, pen.canvas.width, pen.canvas.height);
    this.#picture = pen;
    this.strokes = new StrokeList(makeSurface(this.width, this.height));
  }

  get width(): number {
    return this.#picture.canvas.width;
  }
  get height(): number {
    return this.#picture.canvas.height;
  }
  get isEdited(): boolean {
    return this.#isChanged || this.strokes.count > 0 || this.strokes.isDrawing;
  }

  paintOn(pen: CanvasRenderingContext2D): void {
    const { width, height } = pen.canvas;
    pen.clearRect(0, 0, width, height);
    pen.drawImage(this.#picture.canvas, 0, 0, width, height);
    pen.drawImage(this.strokes.pen.canvas, 0, 0, width, height);
  }

  /** A quarter turn clockwise. */
  rotate(): void {
    const { width, height } = this;
    this.#replace(height, width, (pen) => {
      pen.translate(height, 0);
      pen.rotate(Math.PI / 2);
    });
  }

  mirror(): void {
    const { width, height } = this;
    this.#replace(width, height, (pen) => {
      pen.translate(width, 0);
      pen.scale(-1, 1);
    });
  }

  crop({ x, y, width, height }: Region): void {
    this.#replace(Math.max(1, Math.round(width)), Math.max(1, Math.round(height)), (pen) =>
      pen.translate(-Math.round(x), -Math.round(y)),
    );
  }

  /** Null when it can't be encoded; the strokes can be undone then as before. */
  async encode({ name, type }: File): Promise<File | null> {
    const whole = makeSurface(this.width, this.height);
    this.paintOn(whole);
    const { canvas } = whole;
    return type === "image/png"
      ? encodeCanvas(canvas, name, "image/png")
      : encodeCanvas(canvas, name, "image/jpeg", QUALITY);
  }

  /** The strokes become part of the picture: they can't be undone or erased any more. */
  #merge(): void {
    if (!this.isEdited) return;
    this.#isChanged = true;
    this.#picture.drawImage(this.strokes.pen.canvas, 0, 0);
    this.strokes.clear();
  }

  #replace(width: number, height: number, place: Paint): void {
    this.#merge();
    const pen = makeSurface(width, height);
    place(pen);
    pen.drawImage(this.#picture.canvas, 0, 0);
    pen.resetTransform();
    this.#picture = pen;
    this.#isChanged = true;
    this.strokes = new StrokeList(makeSurface(width, height));
  }
}
