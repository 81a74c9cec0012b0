/*
 * Pins down the kit's pure helpers, which take plain values and return their result at once, so
 * nothing is rendered. Most checks are tables whose rows hold the input first and the expected
 * result after it, so a new case is a new row.
 */
import { describe, expect, it } from "vitest";
import { avatarLook } from "./avatar-shapes";
import { splitQuestion } from "./ConfirmDialog";
import { classes } from "./classes";
import { animatedFallbackUrl, isAnimatedMedia, videoFromPoster } from "./media";
import { placeAtPointer } from "./place-at-pointer";

it.each([
  ["42", "cross", "#299248"],
  ["abc", "diamond", "#bc1c15"],
  ["", "square", "#f2f2f2"],
  [null, "square", "#f2f2f2"],
])("draws %j as the same %s in %s on every device", (id, shape, color) => {
  // The look follows from the id alone; a missing id and an empty one share the same look.
  expect(avatarLook(id)).toEqual({ shape, color });
});

describe("animated pictures", () => {
  it.each([
    ["/media/a.mp4.jpg", "/media/a.mp4"],
    ["https://x.test/a.MP4.JPG?sig=1", "https://x.test/a.MP4"],
    ["/media/a.jpg", null],
    ["/media/a.mp4.jpg.png", null],
    ["/media/a.mp4", null],
  ])("finds the video of the poster %s", (poster, video) => {
    expect(videoFromPoster(poster)).toBe(video);
  });

  it("keeps the query of the picture that stands in for a video", () => {
    expect(animatedFallbackUrl("/a.mp4?sig=1")).toBe("/a.mp4.webp?sig=1");
    expect(animatedFallbackUrl("/a.mp4")).toBe("/a.mp4.webp");
  });

  // An empty type leaves the ending of the name to decide, in capitals too. With the type
  // "image/png", a "gif" in the name counts for nothing.
  it.each([
    [{ type: "image/gif", name: "a" }, true],
    [{ type: "video/quicktime", name: "a" }, true],
    [{ type: "", name: "clip.MKV" }, true],
    [{ type: "image/png", name: "gif.png" }, false],
  ])("tells whether %j moves", (file, isAnimated) => {
    expect(isAnimatedMedia(file)).toBe(isAnimated);
  });
});

// A later utility displaces earlier ones that set the same thing under the same prefix, and the
// rest keep their order. "h-12" alone leaves "size-10" standing, since that still sets the width;
// with "w-12" beside it, "size-10" goes.
it.each([
  ["p-4 px-2", "p-6", "p-6"],
  ["p-4", "px-2", "p-4 px-2"],
  ["size-10 rounded-avatar", "h-12 w-12", "rounded-avatar h-12 w-12"],
  ["size-10", "h-12", "size-10 h-12"],
  ["text-row text-foreground", "text-muted-foreground", "text-row text-muted-foreground"],
  ["text-row", "text-center text-title", "text-center text-title"],
  ["bg-card hover:bg-surface-3", "bg-primary", "hover:bg-surface-3 bg-primary"],
  ["wide:max-w-[420px]", "max-w-none wide:max-w-[440px]", "max-w-none wide:max-w-[440px]"],
  ["rounded-card rounded-b-none", "rounded-pill", "rounded-pill"],
  ["data-[state=open]:bg-card", "data-[state=open]:bg-primary", "data-[state=open]:bg-primary"],
  ["border border-border", "border-destructive", "border border-destructive"],
  ["flex flex-col", "hidden wide:flex", "flex-col hidden wide:flex"],
  ["dialog-panel", "dialog-panel", "dialog-panel dialog-panel"],
])("joins %j and %j", (own, given, joined) => {
  expect(classes(own, false, undefined, given)).toBe(joined);
});

// A question mark inside quotes does not end the question, and a statement in front of the
// question stays with it.
it.each([
  ["Удалить чат?", "Удалить чат?", ""],
  ["Удалить «Утро»? Музыка останется.", "Удалить «Утро»?", "Музыка останется."],
  ["Удалить «Кто? Где?» навсегда", "Удалить «Кто? Где?» навсегда", ""],
  ["Сейчас в эфире «А». Поставить «Б»?", "Сейчас в эфире «А». Поставить «Б»?", ""],
])("sets the question of %j apart", (text, question, rest) => {
  expect(splitQuestion(text)).toEqual([question, rest]);
});

it("moves a menu at the window's edge inside", () => {
  const window = { width: 1000, height: 800 };
  const needed = { width: 216, height: 142 };
  expect(placeAtPointer({ x: 300, y: 300 }, window, needed)).toEqual({ left: 300, top: 300 });
  // 990 + 216 passes 1000, so left becomes 1000 - 216 = 784; likewise top becomes 800 - 142 = 658.
  expect(placeAtPointer({ x: 990, y: 790 }, window, needed)).toEqual({ left: 784, top: 658 });
  // At the left and upper edges the menu keeps a distance of 8, so both 0 and 2 become 8.
  expect(placeAtPointer({ x: 0, y: 2 }, window, needed)).toEqual({ left: 8, top: 8 });
});
