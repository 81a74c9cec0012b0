/*
 * Drives both editors in a real browser, since canvas, image decoding and layout are what is being
 * tested. Tests render an editor, press buttons by their accessible names and drag across the
 * canvas. They then look at the callbacks, and where a file comes out, its pixels are decoded and
 * compared. The callback mocks and the toast store are shared by the whole module, so they are
 * emptied after each test.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createSurface, encodeCanvas } from "@/platform/pictures";
import { toasts } from "@/platform/toast";
import { PhotoEditor } from ".";
import { GraffitiEditor } from "./GraffitiEditor";

const onDone = vi.fn<(file: File) => void>();
const onCancel = vi.fn();

// Sets the size anew each time, because the crop test leaves a different one behind.
beforeEach(() => page.viewport(900, 800));
// Unmounts first, then puts back the real toBlob, which two tests replace. Without the clearing,
// calls from an earlier test would break the checks for exactly one call.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  vi.clearAllMocks();
  toasts.set([]);
});

const button = (name: string) => screen.getByRole("button", { name }) as HTMLButtonElement;
const press = (name: string) => userEvent.click(button(name));

/** Across the middle of the surface, from a quarter of its width to three quarters. */
async function drawLine(): Promise<void> {
  const canvas = document.querySelector("canvas")!;
  // Measured at each call, as the canvas changes its size with the photo and the window.
  const { width, height } = canvas.getBoundingClientRect();
  const at = (share: number) => ({ x: width * share, y: height / 2 });
  await userEvent.dragAndDrop(canvas, canvas, { sourcePosition: at(0.25), targetPosition: at(0.75) });
}

/**
 * Decodes a result for comparison. Dividing a channel by 17 leaves one hex digit, which hides
 * small losses from JPEG: 250 and 255 both become "f".
 */
async function read(file: File) {
  const bitmap = await createImageBitmap(file);
  const { width, height } = bitmap;
  const { pen } = createSurface(width, height)!;
  pen.drawImage(bitmap, 0, 0);
  /** "#rgb" of the point at these shares of the sides. */
  const colourAt = (x: number, y: number) =>
    [...pen.getImageData(width * x, height * y, 1, 1).data]
      .slice(0, 3)
      .map((value) => Math.round(value / 17).toString(16))
      .join("");
  return { width, height, colourAt };
}

describe("the photo editor", () => {
  /** Green, its upper left quarter blue. */
  async function edit(width: number, height: number, type: "image/png" | "image/jpeg"): Promise<File> {
    const { canvas, pen } = createSurface(width, height)!;
    pen.fillStyle = "#0f0";
    pen.fillRect(0, 0, width, height);
    pen.fillStyle = "#00f";
    pen.fillRect(0, 0, width / 2, height / 2);
    const file = (await encodeCanvas(canvas, "photo.edit.png", type, 1))!;
    render(<PhotoEditor file={file} onCancel={onCancel} onDone={onDone} />);
    // The button is enabled once the photo has been decoded; before that there is nothing to draw
    // on.
    await waitFor(() => expect(button("Готово").disabled).toBe(false));
    return file;
  }
  const result = async () => {
    await press("Готово");
    await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
    return onDone.mock.calls[0]![0];
  };

  it("gives back the painted, turned and mirrored photo", async () => {
    await edit(4000, 2000, "image/jpeg");
    await press("#ffffff");
    await press("Толщина 16");
    await drawLine();
    await press("Повернуть");
    await press("Отразить");
    // Nothing is left to undo after the turn, yet the white line is still expected in the result:
    // it has become part of the picture.
    expect(button("Отменить штрих").disabled).toBe(true);
    const file = await result();
    const { width, height, colourAt } = await read(file);
    // The turn swaps the sides, and the longer one comes out as 2048, so 4000 by 2000 ends as 1024
    // by 2048. The extension follows the type, not the name that was given.
    expect([file.name, file.type, width, height]).toEqual(["photo.edit.jpg", "image/jpeg", 1024, 2048]);
    // the blue quarter went to the right and back to the left, the white line stands upright
    expect([colourAt(0.2, 0.2), colourAt(0.8, 0.2), colourAt(0.5, 0.5)]).toEqual(["00f", "0f0", "fff"]);
  });

  it("leaves an animation moving when nothing was changed", async () => {
    const pixel = "data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==";
    const file = new File([await (await fetch(pixel)).blob()], "joy.gif", { type: "image/gif" });
    render(<PhotoEditor file={file} onCancel={onCancel} onDone={onDone} />);
    await waitFor(() => expect(button("Готово").disabled).toBe(false));
    // The same object, not just equal content: an unchanged GIF is passed on without encoding.
    expect(await result()).toBe(file);
  });

  it("erases and undoes paint, never the photo", async () => {
    await edit(400, 300, "image/png");
    await press("Толщина 16");
    await drawLine();
    await press("Ластик");
    await drawLine();
    await press("#ffffff");
    await drawLine();
    await press("Отменить штрих");
    const file = await result();
    expect([file.name, file.type]).toEqual(["photo.edit.png", "image/png"]);
    // The point lies on the line, which runs from 0.25 to 0.75, and outside the blue quarter.
    // Green there means that the eraser took the first line, undo took the last, and the photo
    // beneath survived both.
    expect((await read(file)).colourAt(0.6, 0.5)).toBe("0f0");
  });

  it("cuts out the part in the frame, also when the window has changed meanwhile", async () => {
    await edit(800, 400, "image/png");
    await press("Кадр");
    await press("1:1");
    await page.viewport(500, 900);
    await press("Применить");
    const { width, height, colourAt } = await read(await result());
    // The square covers x 200 to 600 of the photo. Blue ended at x 400 and y 200, so it fills the
    // upper left quarter of the cut as well. The new window size must not shift this.
    expect([width, height]).toEqual([400, 400]);
    expect([colourAt(0.2, 0.2), colourAt(0.8, 0.2), colourAt(0.02, 0.98)]).toEqual(["00f", "0f0", "0f0"]);
  });

  it("leaves crop mode before itself", async () => {
    await edit(40, 40, "image/png");
    await press("Кадр");
    await userEvent.keyboard("{Escape}");
    // The first Escape only brings the normal tools back; the second one reaches onCancel.
    expect([button("Кадр").disabled, onCancel.mock.calls.length]).toEqual([false, 0]);
    await userEvent.keyboard("{Escape}");
    expect(onCancel).toHaveBeenCalledOnce();
  });

  it("sends no untouched photo in place of a painted one that can't be encoded", async () => {
    await edit(400, 300, "image/png");
    vi.spyOn(HTMLCanvasElement.prototype, "toBlob").mockImplementation((done) => done(null));
    await drawLine();
    await press("Готово");
    await waitFor(() => expect(toasts.get().map(({ text }) => text)).toEqual(["Не удалось сохранить"]));
    expect(onDone).not.toHaveBeenCalled();
    // With the stroke undone the photo counts as unedited, so the same encoding failure now closes
    // the editor instead of showing a second message.
    await press("Отменить штрих");
    await press("Готово");
    await waitFor(() => expect(onCancel).toHaveBeenCalledOnce());
    expect(onDone).not.toHaveBeenCalled();
  });

  it("gives nothing once it was cancelled", async () => {
    await edit(400, 300, "image/png");
    // Keeps the callback of toBlob, so the test decides when the encoding ends: here, after the
    // editor has been unmounted.
    let encoded: BlobCallback = () => {};
    vi.spyOn(HTMLCanvasElement.prototype, "toBlob").mockImplementation((done) => {
      encoded = done;
    });
    await drawLine();
    await press("Готово");
    cleanup();
    encoded(new Blob(["late"]));
    // Lets the waiting promises run first. Checked at once, onDone would be uncalled whatever the
    // editor did.
    await new Promise((resolve) => setTimeout(resolve));
    expect(onDone).not.toHaveBeenCalled();
  });

  it("closes on a file that is no picture", async () => {
    // The type follows from the name at most; the content can't be decoded, which leads to
    // onCancel.
    render(<PhotoEditor file={new File(["?"], "a.png")} onCancel={onCancel} onDone={onDone} />);
    await waitFor(() => expect(onCancel).toHaveBeenCalledOnce());
  });
});

describe("the graffiti editor", () => {
  it("gives what can be seen of the drawing, and asks before it throws one away", async () => {
    render(<GraffitiEditor busy={false} onCancel={onCancel} onDone={onDone} />);
    // On an empty surface there is nothing to finish, undo or clear.
    expect(["Готово", "Отменить", "Очистить"].map((name) => button(name).disabled)).toEqual([
      true,
      true,
      true,
    ]);
    await drawLine();
    await press("Отмена");
    // Found by its visible text, which picks the button in the question and not the icon button
    // that only carries a label. Declining keeps the drawing and the editor open.
    await userEvent.click(await screen.findByText("Отмена"));
    expect(onCancel).not.toHaveBeenCalled();

    await press("Готово");
    await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
    const image = onDone.mock.calls[0]![0];
    const { width, height } = await read(image);
    // The export is cut to the line plus a margin and scaled down to a longest side of 512, hence
    // wide and low.
    expect([image.type, width]).toEqual(["image/png", 512]);
    expect(height).toBeLessThan(70);

    await press("Ластик");
    await press("Толщина 42");
    await drawLine();
    await press("Готово");
    // The eraser is wider than the line and leaves no visible pixel. There are strokes, so the
    // button works, but the export finds nothing to cut out.
    await waitFor(() => expect(toasts.get().map(({ text }) => text)).toEqual(["Нарисуйте что-нибудь"]));
    await press("Очистить");
    // After clearing there is no drawing to lose, so this closes without a question.
    await press("Отмена");
    expect(onCancel).toHaveBeenCalledOnce();
  });
});
