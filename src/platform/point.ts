/** Where something is, in px. What it is measured from is told where it is used. */
export interface Point {
  x: number;
  y: number;
}
