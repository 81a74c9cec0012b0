/*
 * Runs video notes in a real browser, with a real film, through the message, the floating widget
 * and the player they share. A single video element is moved between boxes, so the tests ask which
 * box contains it and read its time, sound and source directly. Requests for an address are
 * answered by a replaced `fetch`, which makes it visible when the player has asked for a new one.
 * Playback takes real time, hence the many `waitFor` calls. The player outlives the React tree, so
 * each test has to be followed by an explicit stop.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { getPlayerState, playQueue, stopPlayer } from "@/stores/player";
import film from "../../../../service/sample/files/note-boris.webm?url";
import { FloatingVideoNoteHost, setVideoNoteRate, stopVideoNote, VideoNoteMessage } from ".";
import { followVideoNote, seekVideoNote, sharedNoteVideo } from "./player";

/**
 * The query makes many distinct addresses out of one film, so a test can tell from `src` which one
 * is in use.
 */
const address = (key: string) => new URL(`${film}?${key}`, location.href).href;
let signed: string[];

// browsers give no sound before the first tap
beforeAll(() => userEvent.click(document.body));

beforeEach(() => {
  signed = [];
  // Taken before the spy is set: a call to `window.fetch` inside the mock would come back to the
  // mock without end.
  const ask = window.fetch.bind(window);
  vi.spyOn(window, "fetch").mockImplementation(async (input, init) => {
    const key = new URL(String(input), location.href).searchParams.get("key");
    if (!key) return ask(input, init);
    signed.push(key);
    // The running number gives a repeated request for the same key a different address from the
    // one before.
    return Response.json({ url: address(`${key}-${signed.length}`) });
  });
});

// Unmounting alone doesn't stop a note, since its state lives in a store outside React. The rate
// is put back too, or the 1.5 of one test would carry over to the next.
afterEach(() => {
  cleanup();
  stopVideoNote();
  stopPlayer();
  setVideoNoteRate(1);
  vi.restoreAllMocks();
});

const video = sharedNoteVideo;
const isHosted = (box: Element) => box.contains(video());

/**
 * The floating host stands outside the scroller and stays mounted when `chat` is null, so a note
 * has somewhere to go. The tall empty block at the end leaves room to scroll the messages out of
 * sight.
 */
function Screens({ chat }: { chat: string[] | null }) {
  return (
    <>
      <FloatingVideoNoteHost />
      <div style={{ height: 500, width: 600, overflowY: "auto" }}>
        {chat?.map((key) => (
          <section key={key} aria-label={key}>
            <VideoNoteMessage id={key} url={`s3://${key}`} seconds={7} mirror />
          </section>
        ))}
        <div style={{ height: 2000 }} />
      </div>
    </>
  );
}

/**
 * A section with a label has the role "region", which keeps this apart from the widget, a button
 * outside every section.
 */
const noteOf = (key: string) => screen.getByRole("region", { name: key }).querySelector("[role=button]")!;
const tap = (element: Element) => fireEvent.click(element);

it("goes on playing from screen to screen, without a stop", async () => {
  const { rerender } = render(<Screens chat={["one"]} />);
  tap(noteOf("one"));
  await waitFor(() => expect(video().currentTime).toBeGreaterThan(0.1));
  expect(isHosted(noteOf("one"))).toBe(true);
  expect(noteOf("one").clientWidth).toBeGreaterThan(176);
  expect(video().muted).toBe(false);

  // Listens from here through scrolling, `inert` and the closing of the chat: even a short pause
  // during a move would be recorded, which a look at `paused` afterwards would miss.
  const onPause = vi.fn();
  video().addEventListener("pause", onPause);
  const scroller = noteOf("one").closest("section")!.parentElement!;
  scroller.scrollTop = 1500;
  // The message and the widget are buttons of the same name, so the widget is known by holding the
  // video while standing in no section.
  const widget = await waitFor(() => {
    const found = screen
      .getAllByRole("button", { name: "Видео-сообщение" })
      .find((button) => isHosted(button));
    expect(found?.closest("section")).toBeNull();
    return found!;
  });
  expect(screen.getByText("Играет в виджете")).toBeTruthy();
  scroller.scrollTop = 0;
  await waitFor(() => expect(isHosted(noteOf("one"))).toBe(true));
  // The note comes back at the small size of 176, though it was enlarged before it was scrolled
  // away.
  await waitFor(() => expect(noteOf("one").clientWidth).toBe(176));

  // the chat is left, but kept
  scroller.inert = true;
  await waitFor(() => expect(isHosted(noteOf("one"))).toBe(false));
  scroller.inert = false;
  await waitFor(() => expect(isHosted(noteOf("one"))).toBe(true));

  // the chat is closed
  rerender(<Screens chat={null} />);
  await waitFor(() => expect(video().closest("[role=button]")).toBeTruthy());
  // The widget found earlier went away when the note returned to its message; the one that holds
  // the video now is another element.
  expect(widget.isConnected).toBe(false);
  expect(video().paused).toBe(false);
  expect(onPause).not.toHaveBeenCalled();
  video().removeEventListener("pause", onPause);
  await userEvent.click(screen.getByRole("button", { name: "Видео-сообщение" }));
  expect(video().paused).toBe(true);
});

it("plays one at a time, and each from its beginning at the chosen rate", async () => {
  render(<Screens chat={["one", "two"]} />);
  setVideoNoteRate(1.5);
  tap(noteOf("one"));
  // Waits past 0.3 so that the check below means something: a position carried over from the first
  // note would fail it.
  await waitFor(() => expect(video().currentTime).toBeGreaterThan(0.3));
  tap(noteOf("two"));
  await waitFor(() => expect(isHosted(noteOf("two"))).toBe(true));
  expect(video().currentTime).toBeLessThan(0.3);
  expect(video().playbackRate).toBe(1.5);
  await waitFor(() => expect(video().readyState).toBeGreaterThan(2));
  // Far beyond the film's end: the browser limits the position to the duration, so the note ends
  // soon after.
  seekVideoNote(99);
  expect(video().currentTime).toBeGreaterThan(6);
  // at its end the message shows its own picture again
  await waitFor(() => expect(isHosted(noteOf("two"))).toBe(false));
});

it("finds another address when the one it plays from is gone, and ends when there is none", async () => {
  render(<Screens chat={["one"]} />);
  tap(noteOf("one"));
  await waitFor(() => expect(video().currentTime).toBeGreaterThan(0.2));
  const before = video().currentTime;
  // the window that held the file has closed
  followVideoNote("one", "s3://stored");
  // Loading fails here, and the reference given just before is what leads to a fresh address with
  // "stored" in it.
  video().src = "blob:gone";
  await waitFor(() => expect(video().src).toContain("stored"));
  // Playback resumes about where it broke off; the 0.3 seconds allow for a slightly earlier
  // position.
  await waitFor(() => expect(video().currentTime).toBeGreaterThanOrEqual(before - 0.3));
  await waitFor(() => expect(video().paused).toBe(false));
  // Now the reference is as dead as the address, so nothing is left to try: the source is removed
  // and the message gets its own picture back.
  followVideoNote("one", "blob:gone");
  video().src = "blob:gone";
  await waitFor(() => expect(video().hasAttribute("src")).toBe(false));
  expect(isHosted(noteOf("one"))).toBe(false);
});

it("is never heard beside a voice message or another video, whichever began first", async () => {
  render(<Screens chat={["one"]} />);
  const start = async () => {
    tap(noteOf("one"));
    await waitFor(() => expect(video().paused).toBe(false));
  };
  // not at its end, where it stops by itself
  const isPaused = () => video().paused && video().hasAttribute("src");
  await start();
  await playQueue([{ id: "1", raw: address("voice"), title: "Борис", source: "message", kind: "voice" }], 0);
  await waitFor(() => expect(getPlayerState().playing).toBe(true));
  expect(isPaused()).toBe(true);
  await start();
  await waitFor(() => expect(getPlayerState().playing).toBe(false));

  const other = document.createElement("video");
  document.body.append(other);
  // No film is needed, the event is enough. It doesn't bubble, so an ancestor can hear it only in
  // the capture phase, and for that the element must be in the page.
  other.dispatchEvent(new Event("play"));
  expect(isPaused()).toBe(true);
  other.remove();
});
