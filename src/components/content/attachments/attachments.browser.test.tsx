/*
 * Renders the attachments in a real browser with the app's styles and follows them from loading to
 * tap. The signing service is replaced through window.fetch: each request leaves its key in
 * `asked` and gets an address from `answers`, so a test can check both what is shown and how often
 * the service was asked. Both lists start anew before each test, but what the media module
 * remembers of addresses and shown pictures does not.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { playQueue, stopPlayer } from "@/stores/player";
import { AudioAttachment, FileAttachment, ImageAttachment, MessageAlbumGrid, VideoAttachment } from ".";

const DOT =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
/**
 * Looks like a picture's address but doesn't load as one, which sets off the image's error handler
 * without a network.
 */
const BROKEN = "data:image/png;base64,AAAA";

/** What the service signs, in its order; the last answer repeats. */
let answers: string[];
let asked: string[];

afterEach(cleanup);

beforeEach(() => {
  answers = [DOT];
  asked = [];
  vi.spyOn(window, "fetch").mockImplementation(async (address) => {
    asked.push(new URL(String(address)).searchParams.get("key")!);
    return Response.json({ url: answers.length > 1 ? answers.shift() : answers[0] });
  });
});

it("loads a picture near the screen only, keeps its place, and has it at once the next time", async () => {
  const scene = (
    <div style={{ height: 200, overflowY: "auto" }}>
      <ImageAttachment raw="s3://near" name="Кот.png" dims={{ w: 400, h: 300 }} />
      <div style={{ height: 3000 }} />
      <ImageAttachment raw="s3://far" />
    </div>
  );
  const { container } = render(scene);
  // Only the first picture has dims, and so an aspect ratio; the far one gets a fixed size. At 240
  // pixels wide, 400 by 300 makes a box 180 high, before the picture has come as well as after.
  const box = container.querySelector("[style*='aspect-ratio']")!;
  const before = box.getBoundingClientRect().height;
  expect(before).toBeGreaterThan(100);
  const picture = await screen.findByRole("img", { name: "Кот.png" });
  await waitFor(() => expect(picture.className).not.toContain("opacity-0"));
  expect(box.getBoundingClientRect().height).toBe(before);
  // The second picture lies 3000 pixels down in a scroller 200 high, so it must not have been
  // asked for.
  expect(asked).toEqual(["near"]);

  cleanup();
  render(scene);
  // Looked up without waiting: the remembered picture must be visible in its very first draw, with
  // no fade.
  expect(screen.getByRole("img", { name: "Кот.png" }).className).not.toMatch(/opacity-0|transition/);
});

it("asks for another address when a picture doesn't load, and then says that it can't be shown", async () => {
  answers = [BROKEN, DOT];
  const onError = vi.fn();
  // the signature that came with the record has run out
  const { rememberSignedUrls } = await import("@/server/media");
  // With these addresses known beforehand, the first try needs no request, and the service is
  // asked only when that try has failed.
  rememberSignedUrls({ "s3://expired": BROKEN, "s3://damaged": BROKEN });
  answers = [DOT];
  render(<ImageAttachment raw="s3://expired" name="a.png" onError={onError} />);
  await waitFor(() =>
    expect(screen.getByRole("img", { name: "a.png" }).className).not.toContain("opacity-0"),
  );
  expect(onError).not.toHaveBeenCalled();
  // Another address than the remembered one, but it fails too, so there is nothing left to recover
  // with.
  answers = [`${BROKEN}A`];
  render(<ImageAttachment raw="s3://damaged" name="b.png" onError={onError} />);
  await waitFor(() => expect(onError).toHaveBeenCalledOnce());
  // One request for each reference: a second failure doesn't ask again.
  expect(asked).toEqual(["expired", "damaged"]);
});

it("gives a tap an address that works now, and keeps the tap to itself", async () => {
  const onSave = vi.fn();
  const onRow = vi.fn();
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a message
    <div onClick={onRow}>
      <FileAttachment raw="s3://paper" name="Смета.pdf" onSave={onSave} />
      <AudioAttachment raw="s3://song" name="Утро.вчера.mp3" onSave={onSave} onPlay={onSave} />
    </div>,
  );
  fireEvent.click(screen.getByRole("button", { name: "Смета.pdf" }));
  await waitFor(() => expect(onSave).toHaveBeenCalledWith(DOT, "Смета.pdf"));
  expect(screen.getByText("Утро.вчера")).toBeTruthy();
  fireEvent.click(screen.getByRole("button", { name: "Играть" }));
  // The same mock serves as onPlay, so the second call comes from the song. It is expected at
  // once, as playing doesn't wait for an address here.
  expect(onSave).toHaveBeenCalledTimes(2);
  expect(onRow).not.toHaveBeenCalled();
});

it("pauses and resumes its file, wherever that was started", async () => {
  const onPlay = vi.fn();
  // The id differs from anything the attachment knows; only `raw` is the same, so the running file
  // has to be recognised by its reference.
  await playQueue([{ id: "in a playlist", raw: "s3://song", title: "Утро", source: "mine" }], 0);
  render(<AudioAttachment raw="s3://song" onSave={() => {}} onPlay={onPlay} />);
  // Either label will do: what matters is that the tap goes to the current file and not to onPlay.
  fireEvent.click(screen.getByRole("button", { name: /^(Играть|Пауза)$/ }));
  expect(onPlay).not.toHaveBeenCalled();
  // The player lives outside the component, so cleanup alone would leave it running.
  stopPlayer();
});

it("opens a video over the page; Escape and a tap beside it close it alone", async () => {
  const onRow = vi.fn();
  const onKey = vi.fn();
  window.addEventListener("keydown", onKey);
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a message
    <div onClick={onRow}>
      <VideoAttachment raw="s3://film" poster="s3://still" dims={{ w: 640, h: 360 }} />
    </div>,
  );
  const play = screen.getByRole<HTMLButtonElement>("button", { name: "Смотреть" });
  // The button is disabled until the video has an address, and a click before that would do
  // nothing.
  await waitFor(() => expect(play.disabled).toBe(false));
  for (const close of [
    () => fireEvent.keyDown(document.activeElement!, { key: "Escape" }),
    () => fireEvent.click(screen.getByRole("dialog")),
    () => fireEvent.click(screen.getByRole("button", { name: "Закрыть" })),
  ]) {
    fireEvent.click(play);
    // A tap on the video itself must not reach the layer, or the dialog would be gone before
    // `close` is tried.
    fireEvent.click((await screen.findByRole("dialog")).querySelector("video")!);
    close();
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  }
  expect(onRow).not.toHaveBeenCalled();
  // This listener sits on the window, the last stop of a bubbling key, so it stays silent only if
  // the layer stops Escape on the way.
  expect(onKey).not.toHaveBeenCalled();
  window.removeEventListener("keydown", onKey);
});

it("shows own uploads from the device, and says how far they are", async () => {
  const own = { name: "a.png", dims: null, poster: null, preview: null, pending: true, failed: false };
  const localMap = new Map([["s3://sent", DOT]]);
  const onOpen = vi.fn();
  render(
    <MessageAlbumGrid
      items={[
        { ...own, id: "1", raw: "s3://sent", progress: 40 },
        { ...own, id: "2", raw: "", progress: -1 },
      ]}
      localMap={localMap}
      onOpen={onOpen}
    />,
  );
  // Read without waiting, since a local address is there from the first draw; the empty `asked`
  // below confirms that the service had no part in it.
  expect(screen.getByRole<HTMLImageElement>("img", { name: "a.png" }).src).toBe(DOT);
  expect(screen.getByText("40%")).toBeTruthy();
  // A progress of -1 is shown as waiting and not as a percentage.
  expect(screen.getByText("ждёт")).toBeTruthy();
  expect(asked).toEqual([]);
  fireEvent.click(screen.getByRole("button", { name: "a.png" }));
  await waitFor(() => expect(onOpen).toHaveBeenCalledWith(DOT, "a.png", "1"));
});

it("gives way to a file where a video isn't one", async () => {
  answers = ["data:video/mp4;base64,AAAA"];
  render(<VideoAttachment raw="s3://no-film" instead={<p>film.mp4</p>} />);
  // The failure shows only once the address has come and been tried, so until then the preview
  // stands there.
  expect(screen.getByRole("button", { name: "Смотреть" })).toBeVisible();
  expect(await screen.findByText("film.mp4")).toBeVisible();
  // The replacement takes the place of the whole box, and the play button goes with it.
  expect(screen.queryByRole("button")).toBeNull();
});
