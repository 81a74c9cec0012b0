/*
 * Checks the plain functions behind attachments with tables of inputs and outcomes, and renders
 * nothing. The cases cover file kinds, picture boxes, album rows and ratios, upload marks and the
 * drag that closes a video. The drag cases chain three functions as one gesture would pass through
 * them.
 */
import { expect, it } from "vitest";
import { type MediaItem, uploadMark } from "./AlbumTile";
import { albumRowSizes, cellRatio } from "./album-layout";
import { fitMediaBox, mediaDims } from "./boxes";
import { followDrag, isThrownAway, mayDrag } from "./dragging";
import { isAudioFile, isImageFile, isVideoFile } from "./kinds";

it.each<[name: string | null, url: string, kinds: string]>([
  ["Кот.JPG", "", "image"],
  ["", "/media/1.jpg", "image"],
  [null, "/media/1.webm", "video"],
  ["без расширения", "/media/1.jpg", ""],
  ["a.jpg?size=2", "", ""],
  ["a.mp4?size=2", "", ""],
  ["a.mp3?size=2", "", "audio"],
  ["page.jpg.html", "", ""],
  ["", "", ""],
])("takes %s at %s for: %s", (name, url, kinds) => {
  // Each name runs through all three tests, so a row also fails when a second kind matches. An
  // empty `kinds` means that none may match.
  const found = { image: isImageFile, audio: isAudioFile, video: isVideoFile };
  const fitting = Object.entries(found).filter(([, test]) => test(name, url));
  expect(fitting.map(([kind]) => kind).join()).toBe(kinds);
});

it("fits a picture into its box and never enlarges it", () => {
  expect(fitMediaBox({ w: 100, h: 50 })).toEqual({ width: 100, height: 50 });
  // The width of 2000 shrinks to 240, a factor of 0.12, and the same factor turns 1000 into 120.
  expect(fitMediaBox({ w: 2000, h: 1000 })).toEqual({ width: 240, height: 120 });
  expect([mediaDims(0, 5), mediaDims(null, 5), mediaDims(-3, 5)]).toEqual([null, null, null]);
});

const item = (fields: Partial<MediaItem>): MediaItem => ({
  id: "",
  raw: "",
  name: null,
  dims: null,
  poster: null,
  preview: null,
  pending: false,
  progress: null,
  failed: false,
  ...fields,
});

it("lays an album out in rows without a single last one", () => {
  const rows = [1, 2, 4, 5, 6, 7, 8, 10].map((count) => albumRowSizes(count).join("+"));
  expect(rows).toEqual(["1", "2", "2+2", "2+3", "3+3", "2+2+3", "2+3+3", "2+2+3+3"]);
  const upright = item({ dims: { w: 3, h: 4 } });
  // Two upright pictures share the taller cell; one without known dimensions, or a third picture,
  // brings the square back.
  expect(cellRatio([upright, upright])).toBe("4 / 5");
  expect([cellRatio([upright, item({})]), cellRatio([upright, upright, upright])]).toEqual([
    "1 / 1",
    "1 / 1",
  ]);
});

it.each<[Partial<MediaItem>, string | null]>([
  [{ progress: 50 }, null],
  [{ pending: true }, null],
  [{ pending: true, progress: -1 }, "ждёт"],
  [{ pending: true, progress: -2 }, "сжатие"],
  [{ pending: true, progress: 0 }, "0%"],
  [{ pending: true, progress: 100 }, "…"],
  [{ pending: true, progress: 40, failed: true }, "✕"],
])("marks an upload %o with %s", (fields, mark) => {
  // The translator returns its input, so the marks are compared as source text.
  expect(uploadMark(item(fields), (text) => text)).toBe(mark);
});

it.each<[what: string, type: string, startY: number, distance: number, ms: number, isClosed: boolean]>([
  ["a slow short drag", "touch", 300, 100, 900, false],
  ["a quick one", "touch", 300, 100, 150, true],
  ["a long one", "pen", 300, 130, 2000, true],
  ["a flick of a few pixels", "touch", 300, 30, 10, false],
  ["one that begins on the controls", "touch", 790, 200, 150, false],
  ["a mouse", "mouse", 300, 200, 150, false],
])("closes the video by %s or not", (_what, pointerType, clientY, distance, elapsedMs, isClosed) => {
  const isDragged = mayDrag({ pointerType, clientY }, 800);
  // 100 px in 900 ms is about 0.11 px/ms and too slow, in 150 ms about 0.67 and enough; 130 px
  // closes at any speed.
  expect(isDragged && isThrownAway(followDrag(null, distance), elapsedMs)).toBe(isClosed);
});
