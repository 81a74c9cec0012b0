/*
 * Runs the sticker components in a real browser, with their real players, against a fetch that
 * makes up the .tgs files. A test puts special answers into files by name; any other name gets the
 * red square. The names asked for gather in fetched, and shows tells whether a sticker has
 * something painted. Both records are emptied before each test, and the page and fetch are put
 * back after it.
 */
import "@/styles/index.css";
import { DotLottie } from "@lottiefiles/dotlottie-web";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { on } from "@/platform/events";
import { createSurface } from "@/platform/pictures";
import { storeImage } from "@/server/cache";
import { CustomEmoji, StickerView } from ".";

/**
 * Lottie's form for a property that doesn't move: a is 0 and k holds the value itself.
 */
const still = (k: unknown) => ({ a: 0, k });
/** A red square that grows, a third of a second long. */
const SQUARE = {
  v: "5.5.2",
  fr: 60,
  ip: 0,
  op: 20,
  w: 100,
  h: 100,
  layers: [
    {
      ty: 4,
      ip: 0,
      op: 20,
      st: 0,
      ks: { p: still([50, 50]), a: still([0, 0]), s: still([100, 100]), r: still(0), o: still(100) },
      shapes: [
        {
          ty: "gr",
          it: [
            {
              ty: "rc",
              p: still([0, 0]),
              s: {
                a: 1,
                k: [
                  { t: 0, s: [60, 60], o: { x: 0, y: 0 }, i: { x: 1, y: 1 } },
                  { t: 19, s: [90, 90] },
                ],
              },
              r: still(0),
            },
            { ty: "fl", c: still([1, 0, 0, 1]), o: still(100) },
            {
              ty: "tr",
              p: still([0, 0]),
              a: still([0, 0]),
              s: still([100, 100]),
              r: still(0),
              o: still(100),
            },
          ],
        },
      ],
    },
  ],
};

/**
 * A .tgs file is Lottie JSON under gzip, so this makes one from any text.
 */
const pack = (text: string) =>
  new Response(new Blob([text]).stream().pipeThrough(new CompressionStream("gzip")));
/**
 * Holds functions, not responses, because the body of a response can be read only once.
 */
let files: Record<string, () => Response>;
let fetched: string[];

beforeEach(() => {
  fetched = [];
  files = {};
  // Kept from before the stub, so that requests for anything but .tgs still go through.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (input: string | URL | Request, options?: RequestInit) => {
    const url = String(input instanceof Request ? input.url : input);
    const name = /\/([^/]+\.tgs)$/.exec(url)?.[1];
    if (!name) return fetch(input, options);
    fetched.push(name);
    // The name goes into the animation, so no two of these files have the same text.
    return files[name]?.() ?? pack(JSON.stringify({ ...SQUARE, nm: name }));
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/** A player's canvas that has something on it, or the picture that stands in for it. */
const shows = (element: Element): boolean => {
  // The square covers the middle in every frame, so a red value above 200 there means that a frame
  // is drawn. Without a canvas the value counts as 0 and only the background picture can pass.
  const canvas = element.querySelector("canvas");
  const pixel = canvas?.getContext("2d")?.getImageData(canvas.width / 2, canvas.height / 2, 1, 1).data;
  return (pixel?.[0] ?? 0) > 200 || (element as HTMLElement).style.backgroundImage !== "";
};

it("plays what is in view, in turns, and leaves none of it blank", async () => {
  await page.viewport(1280, 800);
  render(
    <div data-testid="area" style={{ height: 400, width: 640, overflow: "auto", display: "flow-root" }}>
      {Array.from({ length: 400 }, (_, i) => (
        <StickerView key={i} url={`/media/${i}.tgs`} alt={String(i)} className="float-left size-16" />
      ))}
    </div>,
  );
  const all = screen.getAllByRole("img");
  // in view either way: a row holds nine beside a scroll bar, else ten
  const inView = all.slice(0, 63);
  await waitFor(() => expect(inView.every(shows)).toBe(true));
  // Number 100 lies at least 640 px down, well below the visible 400.
  expect(fetched).not.toContain("100.tgs");
  // Looks at sixty frames one by one, since a blank while players change hands might last for just
  // one.
  for (let frame = 0; frame < 60; frame++) {
    await new Promise(requestAnimationFrame);
    expect(inView.filter((sticker) => !shows(sticker))).toEqual([]);
    // Counts the stickers with a playing canvas; one placed absolutely is left out. With 63 in
    // view and at most 41 playing, the others must be showing a picture.
    const players = all.filter((sticker) => sticker.querySelector("canvas:not([style*=absolute])"));
    expect(players.length).toBeLessThanOrEqual(41); // one more draws its picture
  }

  // the last ones in view get a turn as well
  await waitFor(() => expect(inView[60]?.querySelector("canvas")).toBeTruthy());

  // Some 31 rows down, which puts all of the first 63 out of view. They must give up their
  // canvases, and be painted again after the way back.
  screen.getByTestId("area").scrollTop = 2000;
  await waitFor(() => expect(inView.some((sticker) => sticker.querySelector("canvas"))).toBe(false));
  screen.getByTestId("area").scrollTop = 0;
  await waitFor(() => expect(inView.every(shows)).toBe(true));
});

it("plays once and stays on its last frame", async () => {
  render(<StickerView url="/media/once.tgs" alt="раз" loop={false} className="size-16" />);
  const sticker = screen.getByRole("img");
  await waitFor(() => expect(sticker.querySelector("canvas")).toBeTruthy());
  await waitFor(() => {
    // After the last frame the canvas goes and a background picture of it stays.
    expect(sticker.querySelector("canvas")).toBeNull();
    expect(sticker.style.backgroundImage).not.toBe("");
  });

  render(
    <CustomEmoji url="/media/colour.tgs" alt="🙂" repaint loop={false} className="inline-block size-8" />,
  );
  // The first sticker is still in the page, so this one is found by its name.
  const emoji = screen.getByRole("img", { name: "🙂" });
  await waitFor(() => expect(emoji.querySelector("path")).toBeTruthy());
  // Twenty frames at 60 a second take 333 ms, so the animation is over by then. A repainted emoji
  // has to keep its shapes, because a picture couldn't follow the text's colour.
  await new Promise((resolve) => setTimeout(resolve, 600)); // it is a third of a second long
  expect(emoji.querySelector("path")).toBeTruthy();
});

it("lets one that holds up the whole page stand still", async () => {
  // how long a heavy file takes depends on the machine
  const { setFrame } = DotLottie.prototype;
  const setFrameSlowly = vi.spyOn(DotLottie.prototype, "setFrame").mockImplementation(function (
    this: DotLottie,
    frame,
  ) {
    const startedAt = performance.now();
    // Blocks the page on purpose: a timer would let other work go on and nothing would seem slow.
    while (performance.now() < startedAt + 110);
    setFrame.call(this, frame);
  });
  render(<StickerView url="/media/square.tgs" alt="квадрат" className="size-16" />);
  const sticker = screen.getByRole("img");
  await waitFor(() => expect(sticker.querySelector("canvas")).toBeTruthy());
  await waitFor(() => expect(sticker.querySelector("canvas")).toBeNull());
  expect(shows(sticker)).toBe(true);
  // The prototype is shared by all players, and afterEach puts back only globals.
  setFrameSlowly.mockRestore();
});

it("shows a film strip for what can't be played, and asks anew the next time", async () => {
  // 64 MiB of spaces pack into a small file that unpacks to far more. The bytes are read out once,
  // so that each answer can be built from them anew.
  const bomb = await pack(" ".repeat(64 * 1024 ** 2)).arrayBuffer();
  files["bomb.tgs"] = () => new Response(bomb);
  files["text.tgs"] = () => pack("hello");
  files["plain.tgs"] = () => new Response("hello");
  files["gone.tgs"] = () => new Response("", { status: 404 });
  // An empty picture has a short data URL, yet unpacks to 17.64 million pixels.
  const huge = Object.assign(document.createElement("canvas"), { width: 4200, height: 4200 }).toDataURL();
  files["huge.tgs"] = () => pack(JSON.stringify({ ...SQUARE, assets: [{ id: "sky", p: huge }] }));
  for (const name of Object.keys(files)) {
    const { unmount } = render(<StickerView url={`/media/${name}`} alt={name} className="size-16" />);
    await screen.findByText("🎞");
    // Without this the next findByText could meet the strip of the file before.
    unmount();
  }
  // a file that was refused isn't loaded again
  fetched = [];
  const { unmount } = render(<StickerView url="/media/bomb.tgs" alt="бомба" className="size-16" />);
  await screen.findByText("🎞");
  expect(fetched).toEqual([]);
  unmount();
  // The name now falls back to the red square. A missing file is asked for again, unlike one whose
  // content was refused.
  delete files["gone.tgs"];
  render(<StickerView url="/media/gone.tgs" alt="снова" className="size-16" />);
  await waitFor(() => expect(shows(screen.getByRole("img"))).toBe(true));
});

it("draws a custom emoji in its text's colour, and opens its pack without pressing what lies under it", async () => {
  const press = vi.fn();
  const opened: string[] = [];
  const stop = on("velk:navigate", (path) => opened.push(path));
  render(
    // biome-ignore lint/a11y: stands for the message around it
    <div onClick={press} style={{ color: "rgb(0, 128, 0)" }}>
      <CustomEmoji url="/media/a.tgs" alt="🙂" repaint pack="p1" className="inline-block size-8" />
      <CustomEmoji url="/media/b.tgs" alt="😀" className="inline-block size-8" />
    </div>,
  );
  const emoji = screen.getByRole("img", { name: "🙂" });
  await waitFor(() => {
    // The file paints its square red, so green can only come from the text. Paths within defs are
    // not drawn themselves.
    const path = emoji.querySelector("path[fill]:not(defs path)");
    expect(path && getComputedStyle(path).fill).toBe("rgb(0, 128, 0)");
  });
  await userEvent.click(emoji);
  // The pack opened once and the element around it heard nothing.
  expect([opened, press.mock.calls.length]).toEqual([["/stp/p1"], 0]);
  await userEvent.click(screen.getByRole("img", { name: "😀" }));
  // Without a pack the emoji has no click handler, so the press reaches the element around it.
  expect([opened.length, press.mock.calls.length]).toEqual([1, 1]);
  stop();
});

it("shows the still of an earlier run before anything is unpacked", async () => {
  // The key of a stored still holds its width in device pixels, so a 64 px sticker on a screen of
  // ratio 2 is kept under 128.
  const width = Math.round(64 * (window.devicePixelRatio || 1));
  const url = `${location.origin}/media/earlier.tgs`;
  const { canvas, pen } = createSurface(width, width)!;
  pen.fillRect(0, 0, width, width);
  // What is stored is the text of a data URL, not the bytes of the picture.
  await storeImage(`still ${width} ${url}`, new Blob([canvas.toDataURL("image/png")]));
  // This body never yields anything and never ends, so the picture can only come from the store.
  files["earlier.tgs"] = () => new Response(new ReadableStream());
  render(<StickerView url={url} alt="раньше" className="size-16" />);
  await waitFor(() => expect(screen.getByRole("img").style.backgroundImage).toContain("data:image/png"));
});
