import { coveredOf } from "@/platform/edges";
import { neighbourOf, rowAt } from "@/platform/reading";
import type { Stand } from "./choosing";

const NARROWEST_PX = 96;
/** A pet's head stays below whatever covers the feed above, its feet above what covers it below. */
const ROOM_ABOVE_PX = 4;
const ROOM_BELOW_PX = 16;
/** Free height that is enough in crowded groups: the head covers words, but the body can be tapped. */
const LOW_PX = 30;
/** Of half the pet's width. */
const EDGE_SHARE = 1.1;
const OBSTACLE_SHARE = 0.75;

/** A piece of a bubble's upper edge. All lengths in px, from the layer's corner. */
export interface PetPerch extends Stand {
  /** Its message. The element stays when the server gives the message another id. */
  row: Element;
  top: number;
  /** How far up nothing else is, at least: there the pet may be touched without taking a tap from anything. */
  free: number;
}

/** Who stands on which row, for all pets: no two on one. */
export const petPerches = new Map<Element, string>();

export interface Piece {
  left: number;
  right: number;
}

/** What is left of a line after pieces have been cut out. */
export const cutPieces = (line: Piece, cuts: readonly Piece[]): Piece[] =>
  cuts.reduce<Piece[]>(
    (pieces, cut) =>
      pieces
        .flatMap(({ left, right }) =>
          cut.right < left || cut.left > right
            ? [{ left, right }]
            : [
                { left, right: cut.left },
                { left: cut.right, right },
              ],
        )
        .filter(({ left, right }) => right >= left),
    [line],
  );

const widest = (pieces: readonly Piece[]): Piece | undefined =>
  pieces.reduce<Piece | undefined>(
    (best, piece) => (!best || piece.right - piece.left > best.right - best.left ? piece : best),
    undefined,
  );

/** What a row shows, each part for itself: the bubble, names, times, reactions, pictures of people. */
function partsOf(row: Element): Element[] {
  const bubble = row.querySelector("[data-bubble]");
  if (!bubble) return [row.firstElementChild ?? row];
  const column = bubble.parentElement!;
  const beside = [...(column.parentElement?.children ?? [])].filter((part) => part !== column);
  return [...column.children, ...beside];
}

/** Pets stay clear of buttons and links, but may cover a picture, even one that opens. */
const controlsOf = (row: Element): Element[] =>
  [...row.querySelectorAll("button, a, input")].filter(
    (control) => !control.querySelector("img, video, canvas"),
  );

const sizeOf = (part: Element) => part.getBoundingClientRect();

/** The part of the feed that one sees, on the screen. */
export function bandOf(scroller: Element): { top: number; bottom: number } {
  const { top, bottom } = scroller.getBoundingClientRect();
  const { above, below } = coveredOf(scroller);
  return { top: top + above, bottom: bottom - below };
}

/** The rows on screen, and the one above them. No others: measuring far rows makes the browser lay them out. */
function rowsIn(list: Element, { top, bottom }: { top: number; bottom: number }): Element[] {
  const rows: Element[] = [];
  let row: Element | null = rowAt(list, top) ?? null;
  row = (row && neighbourOf(row, false)) ?? row;
  while (row && sizeOf(row).top < bottom) {
    rows.push(row);
    row = neighbourOf(row, true);
  }
  return rows;
}

export const bubbleOf = (row: Element): Element | null => row.querySelector("[data-bubble].msg-bubble");

export interface Feed {
  scroller: HTMLElement;
  /** The rows' list. */
  list: HTMLElement;
  /** Lies over the list, and scrolls with it. */
  layer: HTMLElement;
}

export interface PetSize {
  height: number;
  halfWidth: number;
}

/**
 * Where a pet can stand among the rows on screen that other pets have left: on free pieces, or where there are none, with
 * its head or all of it on the words above.
 */
export function findPetPerches(
  { scroller, list, layer }: Feed,
  ownerId: string,
  size: PetSize,
  isLeft: (row: Element) => boolean = () => true,
): PetPerch[] {
  const band = bandOf(scroller);
  const corner = sizeOf(layer);
  const rows = rowsIn(list, band);
  /** `reach`: how far above an edge these parts still keep pets away. */
  const measure = (partsIn: (row: Element) => Element[], reach: number) =>
    rows.flatMap(partsIn).map((part) => ({ part, reach, rect: sizeOf(part) }));
  const bubbles = rows.flatMap((row) => {
    const bubble = isLeft(row) && bubbleOf(row);
    return bubble ? [{ row, bubble, rect: sizeOf(bubble) }] : [];
  });

  const standOn = (free: number, obstacles: ReturnType<typeof measure>): PetPerch[] =>
    bubbles.flatMap(({ row, bubble, rect }) => {
      const isSeen =
        rect.top - size.height >= band.top + ROOM_ABOVE_PX && rect.top <= band.bottom - ROOM_BELOW_PX;
      const margin = size.halfWidth * EDGE_SHARE;
      const span = { left: rect.left + margin, right: rect.right - margin };
      if (!isSeen || rect.width < NARROWEST_PX || span.right < span.left) return [];
      const cuts = obstacles
        .filter(
          ({ part, reach, rect: other }) =>
            !bubble.contains(part) &&
            other.width > 0 &&
            other.height > 0 &&
            other.bottom > rect.top - reach &&
            other.top < rect.top - 1,
        )
        .map(({ rect: { left, right } }) => ({
          left: left - size.halfWidth * OBSTACLE_SHARE,
          right: right + size.halfWidth * OBSTACLE_SHARE,
        }));
      const piece = widest(cutPieces(span, cuts));
      if (!piece) return [];
      return [
        {
          row,
          own: row.getAttribute("data-sender-id") === ownerId,
          top: rect.top - corner.top,
          left: piece.left - corner.left,
          right: piece.right - corner.left,
          free,
        },
      ];
    });

  const roomy = standOn(size.height, measure(partsOf, size.height));
  if (roomy.length > 0) return roomy;
  const controls = measure(controlsOf, size.height);
  const low = standOn(LOW_PX, [...controls, ...measure(partsOf, LOW_PX)]);
  return low.length > 0 ? low : standOn(0, controls);
}
