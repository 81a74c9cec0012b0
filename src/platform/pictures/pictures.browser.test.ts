/*
 * Draws pictures on canvases, sends them through compressImage and decodes or reads what comes
 * back to check its size, colours and bytes. The sources are made here, so a test knows what they
 * hold. The last two tests cover file names and pictures that fail to load.
 */
import { expect, it, vi } from "vitest";
import { readStored } from "@/platform/storage";
import { compressImage, createSurface, encodeCanvas, hideBrokenPictures, renameFile } from ".";

type Paint = (pen: CanvasRenderingContext2D, width: number, height: number) => void;

/** Every pixel another colour: the larger picture is the larger file. */
const noise: Paint = (pen, width, height) => {
  const pixels = pen.createImageData(width, height);
  new Uint32Array(pixels.data.buffer).forEach((_, at, all) => {
    // Index 1 gives 0xff9e3779: the high byte is the opacity where numbers are stored small end
    // first, so each pixel is opaque.
    all[at] = (Math.imul(at, 2654435769) >>> 8) | 0xff000000;
  });
  pen.putImageData(pixels, 0, 0);
};

/**
 * PNG keeps transparency, so any white laid below a picture comes from compressImage.
 */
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

// The longer side sets the scale: 1600 / 1800 makes 500 into 444.4, rounded to 444. The last case
// is below the limit and only changes its format.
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
    // Noise on the left half makes the PNG larger than its JPEG; otherwise the file itself would
    // come back, still transparent.
    noise(pen, 200, 400);
    pen.clearRect(200, 0, 200, 400);
  });
  const smaller = await compressImage(file);
  expect(smaller.type).toBe("image/jpeg");
  // The pixel lies in the cleared half. On black its smallest channel would be 0; the room up to
  // 255 is for the losses of JPEG.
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
  // The same object must come back, not a copy. The GIF holds PNG bytes, since its type alone
  // decides.
  for (const file of files) expect(await compressImage(file)).toBe(file);
});

/** As a phone writes it: 59° 56′ north, in numbers and in words. */
function placeNotes(): Uint8Array<ArrayBuffer> {
  const block = new DataView(new ArrayBuffer(80));
  // DataView writes the large end first, which fits the block's start, 0x4d4d. A long number takes
  // two shorts, the high one first.
  const put = (at: number, ...shorts: number[]) =>
    shorts.forEach((value, index) => void block.setUint16(at + 2 * index, value));
  put(0, 0x4d4d, 42, 0, 8, 1); // one entry, which names the list of coordinates
  // The value 26 leads to the second list. Its entry has three values of 8 bytes, 24 in all, so
  // they lie outside of it, from 48 on.
  put(10, 0x8825, 4, 0, 1, 0, 26);
  put(26, 1, 2, 5, 0, 3, 0, 48); // the latitude: three fractions further down
  put(48, 0, 59, 0, 1, 0, 56, 0, 1, 0, 0, 0, 1);
  const words = new TextEncoder().encode('Exif\0\0<x exif:GPSLatitude="59,56N" photoshop:City="Тверь"/>');
  return new Uint8Array([...words, ...new Uint8Array(block.buffer)]);
}

it("never tells where a photo was taken, whether it gets smaller or not", async () => {
  const notes = placeNotes();
  const { canvas } = createSurface(40, 40)!;
  const photo = (await encodeCanvas(canvas, "a.jpg", "image/jpeg", 0.1))!;
  const [start, rest] = [photo.slice(0, 2), photo.slice(2)];
  // The length counts its own two bytes but not the marker: 144 bytes of notes give 146, which
  // fits the low byte.
  const marker = new Uint8Array([0xff, 0xe1, 0, notes.length + 2]);
  const files = [
    new File([start, marker, notes, rest], "small.jpg", { type: "image/jpeg" }),
    new File(["?", notes], "IMG_1.HEIC", { type: "image/heic" }),
  ];
  for (const file of files) {
    const sent = await compressImage(file);
    const bytes = new Uint8Array(await sent.arrayBuffer());
    const text = new TextDecoder().decode(bytes);
    expect(text, file.name).not.toMatch(/59,56N|Тверь/);
    // The degrees as a number; the digits in the words are the bytes 53 and 57. The photo must
    // hold no such byte by itself.
    expect(bytes.includes(59), file.name).toBe(false);
  }
});

it("names a picture after its new format", () => {
  const names = ["photo.edit.png", "photo", ".png"].map((name) => renameFile(name, ".jpg"));
  expect(names).toEqual(["photo.edit.jpg", "photo.jpg", ".jpg"]);
});

it("shows nothing of a nameless picture that doesn't load, until it does", async () => {
  const stop = hideBrokenPictures();
  const missing = "data:image/png,";
  const [tile, photo] = ["", "Ромашки"].map((alt) => Object.assign(new Image(), { alt, src: missing }));
  // Errors are heard at the document, so both pictures must be in it before theirs arrive.
  document.body.append(tile!, photo!);
  const looks = () => [tile!, photo!].map((picture) => getComputedStyle(picture).visibility);
  await vi.waitFor(() => expect(looks()).toEqual(["hidden", "visible"]));
  tile!.src = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>";
  await vi.waitFor(() => expect(looks()).toEqual(["visible", "visible"]));
  tile!.remove();
  photo!.remove();
  stop();
});
