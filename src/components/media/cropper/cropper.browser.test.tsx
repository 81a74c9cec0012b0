/*
 * Runs the cropper in a real browser, since layout, pointer input and canvas pixels decide the
 * result. Pictures are drawn on a canvas, encoded to files and given to the component; the tests
 * then press its buttons, decode what it hands over and look at single pixels. The last test
 * checks the arithmetic of Framing alone, without rendering.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createSurface, encodeCanvas } from "@/platform/pictures";
import { ImageCropper } from ".";
import { Framing } from "./framing";

afterEach(cleanup);

/** Left half red, right half blue. */
async function drawHalves(width: number, height: number): Promise<File> {
  const { canvas, pen } = createSurface(width, height)!;
  // The index places the halves: 0 starts at the left edge, 1 at half the width.
  for (const [at, colour] of ["#f00", "#00f"].entries()) {
    pen.fillStyle = colour;
    pen.fillRect((at * width) / 2, 0, width / 2, height);
  }
  return (await encodeCanvas(canvas, "cover.art.png", "image/png"))!;
}

/**
 * Reads one pixel at middle height for each share of the width. Red and blue are only compared, as
 * JPEG doesn't keep exact values.
 */
async function coloursOf(file: File, ...shares: number[]): Promise<string[]> {
  const bitmap = await createImageBitmap(file);
  const { pen } = createSurface(bitmap.width, bitmap.height)!;
  pen.drawImage(bitmap, 0, 0);
  return shares.map((share) => {
    const [red = 0, , blue = 0] = pen.getImageData(bitmap.width * share, bitmap.height / 2, 1, 1).data;
    return red > blue ? "red" : "blue";
  });
}

it("cuts out what stands in the frame, at the wanted size", async () => {
  await page.viewport(900, 700);
  const onDone = vi.fn<(file: File) => void>();
  const file = await drawHalves(800, 200);
  render(<ImageCropper file={file} aspect={1} outWidth={512} onCancel={() => {}} onDone={onDone} />);
  const done = await screen.findByRole("button", { name: "Готово" });
  await waitFor(() => expect(done).toHaveProperty("disabled", false));
  const picture = document.querySelector<HTMLElement>("[role=dialog] img")!;
  const frame = picture.parentElement!;
  // An aspect below 2 allows 320 pixels, and the window leaves more than that free: 700 - 190 =
  // 510.
  expect([frame.clientWidth, frame.clientHeight]).toEqual([320, 320]);

  await userEvent.click(done);
  // This first cut is the centred one: columns 300 to 500 of 800, with the change of colour at 400
  // in its middle.
  await waitFor(() => expect(onDone).toHaveBeenCalledTimes(1));
  // dragged to the right as far as it goes, the picture shows its left end
  await userEvent.dragAndDrop(frame, frame, {
    sourcePosition: { x: 20, y: 160 },
    targetPosition: { x: 310, y: 160 },
  });
  // One drag moves 290 pixels, but the picture starts at -480. The first brings it to -190, the
  // second would reach 100 and is held at 0.
  await userEvent.dragAndDrop(frame, frame, {
    sourcePosition: { x: 20, y: 160 },
    targetPosition: { x: 310, y: 160 },
  });
  // Zooming about the middle of the frame takes x from 0 to -160. At 3.2 screen pixels for each of
  // the picture's, the cut spans columns 50 to 150, all of them red.
  fireEvent.change(screen.getByLabelText("Масштаб"), { target: { value: "2" } });
  await userEvent.click(done);
  await waitFor(() => expect(onDone).toHaveBeenCalledTimes(2));

  const [middle, left] = onDone.mock.calls.map(([cropped]) => cropped);
  const bitmap = await createImageBitmap(middle!);
  expect([middle!.name, middle!.type, bitmap.width, bitmap.height]).toEqual([
    "cover.art.jpg",
    "image/jpeg",
    512,
    512,
  ]);
  expect(await coloursOf(middle!, 0.1, 0.9)).toEqual(["red", "blue"]);
  expect(await coloursOf(left!, 0.1, 0.9)).toEqual(["red", "red"]);
});

it.each([
  ["keeps a see-through picture see-through where that is wanted", 400, true, "image/png", "clear"],
  ["keeps a photo small there", 200, true, "image/jpeg", "black"],
  ["puts white behind a see-through picture elsewhere", 400, false, "image/jpeg", "white"],
])("%s", async (_, height, keepsTransparency, type, ground) => {
  // Only the top 200 rows are painted black. A height of 400 leaves the lower half transparent, a
  // height of 200 leaves nothing transparent.
  const { canvas, pen } = createSurface(333, height)!;
  pen.fillRect(0, 0, 333, 200);
  const file = (await encodeCanvas(canvas, "a.png", "image/png"))!;
  const onDone = vi.fn<(file: File) => void>();
  render(
    <ImageCropper
      file={file}
      aspect={1}
      outWidth={64}
      keepsTransparency={keepsTransparency}
      onCancel={() => {}}
      onDone={onDone}
    />,
  );
  const done = await screen.findByRole("button", { name: "Готово" });
  await waitFor(() => expect(done).toHaveProperty("disabled", false));
  await userEvent.click(done);
  await waitFor(() => expect(onDone.mock.calls[0]?.[0].type).toBe(type));
  const { pen: result } = createSurface(64, 64)!;
  result.drawImage(await createImageBitmap(onDone.mock.calls[0]![0]), 0, 0);
  // A point near the bottom: in the tall picture it falls at about row 346, below the black.
  const [red = 0, , , alpha] = result.getImageData(32, 60, 1, 1).data;
  expect(alpha === 0 ? "clear" : red > 200 ? "white" : "black").toBe(ground);
});

it("never shows a gap, whatever is asked for", () => {
  // The scale is 0.3, the larger of 300/1000 and 100/2000, so at zoom 1 the picture is 300 by 600:
  // x can only be 0, and y runs from -500 to 0.
  const framing = new Framing({ width: 300, height: 100 }, { width: 1000, height: 2000 });
  const start = framing.centre(1);
  expect(start).toEqual({ scale: 1, x: 0, y: -250 });
  expect(framing.keep({ ...start, x: 50, y: -9999 })).toEqual({ scale: 1, x: 0, y: -500 });
  // 9 is limited to 4. The focus keeps its place: 100 - 100 * 4 = -300 and 50 - 300 * 4 = -1150.
  const near = framing.zoom(start, { x: 100, y: 50 }, 9);
  expect(near).toEqual({ scale: 4, x: -300, y: -1150 });
  expect(framing.zoom(near, { x: 0, y: 0 }, 0.2)).toEqual({ scale: 1, x: 0, y: -287.5 });
  expect(framing.regionOf(start).map(Math.round)).toEqual([-0, 833, 1000, 333]);
});
