import { expect, it } from "vitest";
import { readStored } from "@/platform/storage";
import { compressImage, createSurface, encodeCanvas, renameFile } from ".";

type Paint = (pen: CanvasRenderingContext2D, width: number, height: number) => void;

/** Every pixel another colour: the larger picture is the larger file. */
const noise: Paint = (pen, width, height) => {
  const pixels = pen.createImageData(width, height);
  new Uint32Array(pixels.data.buffer).forEach((_, at, all) => {
    all[at] = (Math.imul(at, 2654435769) >>> 8) | 0xff000000;
  });
  pen.putImageData(pixels, 0, 0);
};

async function draw(width: number, height: number, name: string, paint: Paint): Promise<File> {
  const { canvas, pen } = createSurface(width, height)!;
  paint(pen, width, height);
  return (await encodeCanvas(canvas, name, "image/png"))!;
}

async function pixelOf(file: File, x: number, y: number): Promise<number[]> {
  const { pen } = createSurface(x + 1, y + 1)!;
  pen.drawImage(await createImageBitmap(file), 0, 0);
  return [...pen.getImageData(x, y, 1, 1).data];
}

it.each([
  [2000, 1500, 1600, 1200],
  [500, 1800, 444, 1600],
  [300, 200, 300, 200],
])("brings %i × %i to %i × %i", async (width, height, newWidth, newHeight) => {
  const file = await draw(width, height, "IMG.2026.png", noise);
  const smaller = await compressImage(file);
  const { width: w, height: h } = await createImageBitmap(smaller);
  expect([smaller.name, smaller.type, w, h]).toEqual(["IMG.2026.jpg", "image/jpeg", newWidth, newHeight]);
  expect(smaller.size).toBeLessThan(file.size);
  expect(readStored("velk:busy")).toBeNull();
});

it("puts what was transparent on white", async () => {
  const file = await draw(400, 400, "scan.png", (pen) => {
    noise(pen, 200, 400);
    pen.clearRect(200, 0, 200, 400);
  });
  const smaller = await compressImage(file);
  expect(smaller.type).toBe("image/jpeg");
  expect(Math.min(...(await pixelOf(smaller, 320, 200)))).toBeGreaterThan(250);
});

it("leaves alone what would grow, what moves, what can't be read and what is no picture", async () => {
  const plain = await draw(40, 40, "plain.png", (pen) => pen.fillRect(0, 0, 40, 40));
  const files = [
    plain,
    new File([plain], "moving.gif", { type: "image/gif" }),
    new File(["?"], "IMG_1.HEIC", { type: "image/heic" }),
    new File(["text"], "a.txt", { type: "text/plain" }),
  ];
  for (const file of files) expect(await compressImage(file)).toBe(file);
});

it("names a picture after its new format", () => {
  const names = ["photo.edit.png", "photo", ".png"].map((name) => renameFile(name, ".jpg"));
  expect(names).toEqual(["photo.edit.jpg", "photo.jpg", ".jpg"]);
});
