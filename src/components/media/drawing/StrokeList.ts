import type { Point } from "@/platform/point";
import { drawStroke, type Stroke } from "./strokes";

/** The strokes on one surface, in the order in which they were drawn; one finger draws at a time. */
export class StrokeList {
  #strokes: Stroke[] = [];
  #current: { stroke: Stroke; pointer: number } | null = null;

  constructor(readonly pen: CanvasRenderingContext2D) {}

  get isDrawing(): boolean {
    return this.#current !== null;
  }

  /** Of the finished ones. */
  get count(): number {
    return this.#strokes.length - (this.#current ? 1 : 0);
  }

  begin(pointer: number, look: Omit<Stroke, "points">, point: Point): void {
    if (this.#current) return;
    const stroke = { ...look, points: [point] };
    this.#current = { stroke, pointer };
    this.#strokes.push(stroke);
    drawStroke(this.pen, stroke);
  }

  /** False for a finger that doesn't draw. */
  extend(pointer: number, points: readonly Point[]): boolean {
    if (this.#current?.pointer !== pointer) return false;
    const { stroke } = this.#current;
    const from = stroke.points.length;
    stroke.points.push(...points);
    drawStroke(this.pen, stroke, from);
    return true;
  }

  /** Ends the running stroke. Needed before any other change: it would stay painted, but not in the list. */
  end(pointer = this.#current?.pointer): void {
    if (this.#current?.pointer === pointer) this.#current = null;
  }

  undo(): void {
    this.end();
    this.#strokes.pop();
    this.#redraw();
  }

  clear(): void {
    this.end();
    this.#strokes = [];
    this.#redraw();
  }

  #redraw(): void {
    const { width, height } = this.pen.canvas;
    this.pen.clearRect(0, 0, width, height);
    for (const stroke of this.#strokes) drawStroke(this.pen, stroke);
  }
}
