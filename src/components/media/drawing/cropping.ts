import { limit } from "@/platform/pictures";
import type { Point } from "@/platform/point";

interface Size {
  width: number;
  height: number;
}
export interface Rectangle extends Point, Size {}

/** The dragged corner by its edges, or the whole rectangle. */
export type Grip = { isRight: boolean; isBottom: boolean } | "whole";

const CORNER_REACH = 28;
const SHORTEST_SIDE = 48;

const CORNERS = [
  { isRight: false, isBottom: false },
  { isRight: true, isBottom: false },
  { isRight: false, isBottom: true },
  { isRight: true, isBottom: true },
];

/** What a press takes hold of; nothing outside. */
export function gripAt({ x, y, width, height }: Rectangle, point: Point): Grip | null {
  const corner = CORNERS.find(
    ({ isRight, isBottom }) =>
      Math.abs(point.x - (isRight ? x + width : x)) <= CORNER_REACH &&
      Math.abs(point.y - (isBottom ? y + height : y)) <= CORNER_REACH,
  );
  if (corner) return corner;
  const isInside = point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height;
  return isInside ? "whole" : null;
}

/** The largest rectangle of this ratio in the middle of the picture; without a ratio all of it. */
export function largestIn({ width, height }: Size, ratio: number | null): Rectangle {
  const wide = ratio ? Math.min(width, height * ratio) : width;
  const high = ratio ? wide / ratio : height;
  return { x: (width - wide) / 2, y: (height - high) / 2, width: wide, height: high };
}

/** The rectangle after a drag of its grip by so much, kept inside the picture. */
export function dragCrop(
  start: Rectangle,
  grip: Grip,
  by: Point,
  picture: Size,
  ratio: number | null,
): Rectangle {
  const { x, y, width, height } = start;
  if (grip === "whole") {
    return {
      ...start,
      x: limit(x + by.x, 0, Math.max(0, picture.width - width)),
      y: limit(y + by.y, 0, Math.max(0, picture.height - height)),
    };
  }
  // the opposite corner stays where it is
  const fixed = { x: grip.isRight ? x : x + width, y: grip.isBottom ? y : y + height };
  const room = {
    width: grip.isRight ? picture.width - fixed.x : fixed.x,
    height: grip.isBottom ? picture.height - fixed.y : fixed.y,
  };
  const wanted = {
    width: width + (grip.isRight ? by.x : -by.x),
    height: height + (grip.isBottom ? by.y : -by.y),
  };
  const size = ratio ? fitRatio(wanted.width, room, ratio) : fitFree(wanted, room);
  return {
    x: grip.isRight ? fixed.x : fixed.x - size.width,
    y: grip.isBottom ? fixed.y : fixed.y - size.height,
    ...size,
  };
}

/** Where there is less room than the shortest side, the room decides. */
const fitSide = (wanted: number, shortest: number, room: number): number =>
  Math.min(room, Math.max(shortest, wanted));

const fitFree = (wanted: Size, room: Size): Size => ({
  width: fitSide(wanted.width, SHORTEST_SIDE, room.width),
  height: fitSide(wanted.height, SHORTEST_SIDE, room.height),
});

function fitRatio(wantedWidth: number, room: Size, ratio: number): Size {
  const width = fitSide(
    wantedWidth,
    SHORTEST_SIDE * Math.max(1, ratio),
    Math.min(room.width, room.height * ratio),
  );
  return { width, height: width / ratio };
}
