/** Where something is, in px; from which corner or middle, says whoever holds it. */
export interface Point {
  x: number;
  y: number;
}
