/*
 * Drives the viewer in a real browser, since the expectations rest on measured layout, key presses
 * and decoded images. `Viewer` stands in for a caller that owns the index, and the pictures are
 * drawn on the spot as data URLs, so nothing is fetched from a server.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createSurface } from "@/platform/pictures";
import { ImageViewer, type ViewerItem } from ".";

/**
 * Shared by the tests, so their calls are wiped after each one; otherwise `toHaveBeenCalledOnce`
 * would count earlier tests as well.
 */
const onClose = vi.fn();
const onForward = vi.fn();

// The sizes expected below are worked out from this window of 1000 by 600.
beforeEach(() => page.viewport(1000, 600));
afterEach(() => {
  cleanup();
  vi.clearAllMocks();
});

function draw(width: number, height: number): string {
  const { canvas, pen } = createSurface(width, height)!;
  pen.fillStyle = "#4a8";
  pen.fillRect(0, 0, width, height);
  return canvas.toDataURL();
}

function Viewer({ sizes }: { sizes: Array<[number, number]> }) {
  // Drawn once, in the state's initialiser: `raw` is part of the key of a picture's element, so it
  // has to stay the same from render to render.
  const [items] = useState<ViewerItem[]>(() =>
    sizes.map((size, at) => ({ raw: draw(...size), name: `${at + 1}.png`, messageId: String(at) })),
  );
  const [index, setIndex] = useState(0);
  return (
    <ImageViewer
      items={items}
      index={index}
      onIndex={setIndex}
      onClose={onClose}
      actions={[{ label: "Переслать", icon: null, onClick: onForward }]}
    />
  );
}
const button = (name: string) => screen.findByRole("button", { name });

it("turns by buttons and keys, and shows every picture whole", async () => {
  render(
    <Viewer
      sizes={[
        [300, 200],
        [700, 2000],
        [3000, 500],
      ]}
    />,
  );
  await userEvent.click(await button("Следующая"));
  const tall = (await screen.findByAltText("2.png")) as HTMLImageElement;
  // Before the file is loaded, the element doesn't have its final size to measure.
  await waitFor(() => expect(tall.complete).toBe(true));
  // The height decides: 600 / 2000 = 0.3, and 700 * 0.3 = 210. That is wide enough not to be
  // enlarged as a strip.
  expect([tall.offsetWidth, tall.offsetHeight]).toEqual([210, 600]);
  // One press more than there are pictures left: the first goes from 2 to 3, the second must
  // change nothing.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}");
  const wide = await screen.findByAltText("3.png");
  // The width decides here: 1000 / 3000 is a third, and 500 / 3 = 166.67, hence the rounding.
  expect([wide.offsetWidth, Math.round(wide.offsetHeight)]).toEqual([1000, 167]);
  expect(screen.getByText("3 из 3")).toBeTruthy();
  expect(screen.queryByRole("button", { name: "Следующая" })).toBeNull();
});

it("opens the menu with a tap on the picture, and closes what lies on top first", async () => {
  render(<Viewer sizes={[[400, 300]]} />);
  const picture = await screen.findByAltText("1.png");
  await userEvent.click(picture);
  await button("Переслать");
  await userEvent.keyboard("{Escape}");
  expect(screen.queryByRole("button", { name: "Переслать" })).toBeNull();
  expect(onClose).not.toHaveBeenCalled();

  await userEvent.click(picture);
  await userEvent.click(await button("Переслать"));
  expect(onForward).toHaveBeenCalledOnce();
  // The picture is 400 wide in the middle of 1000, so it begins at 300, and -100 lands at 200,
  // beside it.
  await userEvent.click(picture, { position: { x: -100, y: 10 }, force: true });
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

it("is closed by its button, which no gesture takes away", async () => {
  render(<Viewer sizes={[[400, 300]]} />);
  await userEvent.click(await button("Закрыть"));
  expect(onClose).toHaveBeenCalledOnce();
});

it("says that it loads, and nothing across that, while a picture can't be had", async () => {
  // An address without any image data, so that loading ends in an error and the element is taken
  // out again.
  const items = [{ raw: "data:image/png,", name: "1.png", messageId: "1" }];
  render(<ImageViewer items={items} index={0} onIndex={vi.fn()} onClose={onClose} actions={[]} />);
  await screen.findByAltText("1.png");
  await waitFor(() => expect(screen.queryByAltText("1.png")).toBeNull());
  screen.getByText("Загрузка…");
});
