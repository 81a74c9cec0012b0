/*
 * Checks the thumbnails with real browser decoding. Solid red pictures and a video recorded from a
 * red canvas go in, and each resulting JPEG is decoded again to compare its size and middle
 * colour. Sources that can't be decoded must give null and not an error.
 */
import { expect, test } from "vitest";
import { imageThumb, videoThumb } from "./thumbs";

function paint(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d")!;
  context.fillStyle = "red";
  context.fillRect(0, 0, width, height);
  return canvas;
}

/** Size and middle colour of a thumbnail. */
async function look(thumb: string) {
  const image = new Image();
  image.src = `data:image/jpeg;base64,${thumb}`;
  await image.decode();
  const context = paint(image.width, image.height).getContext("2d")!;
  context.drawImage(image, 0, 0);
  const [red = 0, green = 0] = context.getImageData(image.width / 2, image.height / 2, 1, 1).data;
  // JPEG is lossy, so the red is only approximate.
  return { width: image.width, height: image.height, isRed: red > 200 && green < 60 };
}

async function recordVideo(width: number, height: number): Promise<Blob> {
  const canvas = paint(width, height);
  const stream = canvas.captureStream(30);
  const recorder = new MediaRecorder(stream, { mimeType: "video/webm" });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  const stopped = new Promise((resolve) => (recorder.onstop = resolve));
  recorder.start();
  for (let frame = 0; frame < 15; frame++) {
    // A canvas stream gets a new frame only when something is drawn, so the same red is painted
    // again each time.
    canvas.getContext("2d")!.fillRect(0, 0, width, height);
    await new Promise(requestAnimationFrame);
  }
  recorder.stop();
  // The last data arrives before the stop event, so the parts are complete only after this.
  await stopped;
  for (const track of stream.getTracks()) track.stop();
  return new Blob(parts, { type: "video/webm" });
}

// The longer side shrinks to 240: 480 × 120 is halved, 100 × 50 is never enlarged, and 1 × 960
// keeps a width of one pixel though a quarter of it is less.
test.each([
  [480, 120, 240, 60],
  [100, 50, 100, 50],
  [1, 960, 1, 240],
])("a picture of %i × %i becomes one of %i × %i", async (w, h, width, height) => {
  const thumb = await imageThumb(paint(w, h).toDataURL());
  expect(thumb).toMatchObject({ w, h });
  expect(await look(thumb!.th)).toEqual({ width, height, isRed: true });
});

test("an early frame stands for a video", async () => {
  const video = await recordVideo(320, 160);
  expect(await look((await videoThumb(video))!)).toEqual({ width: 240, height: 120, isRed: true });
  // 64 / 320 is 0.2, so 160 becomes 32.
  expect(await look((await videoThumb(video, 64))!)).toEqual({ width: 64, height: 32, isRed: true });
});

test("what can't be drawn has no thumbnail", async () => {
  expect(await imageThumb("data:image/png;base64,AAAA")).toBeNull();
  expect(await videoThumb(new Blob(["no video"], { type: "video/mp4" }))).toBeNull();
});
