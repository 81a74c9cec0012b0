/*
 * Drives a real `RecordPress` without any component, calling its pointer methods as the buttons
 * would. Only `getUserMedia` is replaced: it waits for `allow` and then returns a generated tone,
 * so a test can act before, during or after the microphone opens. What the press does to its chat
 * is collected in `sent` and `shaken`, and its messages are read from the toasts. Timers are real,
 * so holds and waits must exceed the delays in `RecordPress`.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { raise } from "@/platform/events";
import { toasts } from "@/platform/toast";
import { type RecordMode, RecordPress } from "./RecordPress";

/** Opens the microphone when the test lets it. */
let allow: () => void;
let opened: MediaStream[];
let sent: string[];
let shaken: boolean[];
let press: RecordPress;
let leave: () => void;

// browsers give no sound before the first tap
beforeAll(() => userEvent.click(document.body));

beforeEach(() => {
  opened = [];
  sent = [];
  shaken = [];
  // A fresh promise for each test. Until `allow` is called, a started recording stays in
  // "starting".
  const permission = new Promise<void>((resolve) => {
    allow = resolve;
  });
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementation(async () => {
    await permission;
    const context = new AudioContext();
    const output = context.createMediaStreamDestination();
    const tone = context.createOscillator();
    tone.connect(output);
    tone.start();
    opened.push(output.stream);
    return output.stream;
  });
  press = new RecordPress();
  leave = press.attend({
    chatId: "c",
    // Held recordings get a suffix, so one comparison checks kind, number and whether they were
    // really sent.
    send: ({ kind }, isHeld) => sent.push(isHeld ? `${kind}, held back` : kind),
    onRov: (on) => shaken.push(on),
  });
});
afterEach(() => {
  // Some tests have left already. The second call finds no chat, so `#finish` returns at once and
  // nothing is sent twice.
  leave();
  toasts.set([]);
  vi.restoreAllMocks();
});

const said = () => toasts.get().map(({ text }) => text);
/**
 * A track is "live" until it is stopped, so this tells whether a microphone handed out is still
 * open.
 */
const isLit = () =>
  opened.some((stream) => stream.getTracks().some(({ readyState }) => readyState === "live"));
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * A hold counts after 220 ms: 300 is long enough to start something.
 */
async function hold(mode: RecordMode, ms: number): Promise<void> {
  press.onRecordPointerDown({ clientX: 100, clientY: 100 }, mode, true);
  await wait(ms);
  press.onRecordPointerUp();
}

/**
 * Both calls run in one go, so the hold timer is cleared before it can fire. Only the main button
 * passes `holdOnly` as false and may open the panel.
 */
function tap(mode: RecordMode, isMain = false): void {
  press.onRecordPointerDown({ clientX: 100, clientY: 100 }, mode, !isMain);
  press.onRecordPointerUp();
}

it("does little at a tap", async () => {
  tap("audio");
  expect(said()).toEqual(["Удерживайте кнопку"]);
  tap("rov");
  await vi.waitFor(() => expect(shaken).toEqual([true, false]));
  tap("audio", true);
  expect(press.state.get().panelOpen).toBe(true);
  expect(navigator.mediaDevices.getUserMedia).not.toHaveBeenCalled();
});

it("isn't closed by the way back while it films", async () => {
  tap("audio", true);
  press.lockRecording("video");
  press.leaveRecordPanel();
  expect(press.state.get()).toMatchObject({ recordMode: "video", panelOpen: true, panelClosing: false });
  // The microphone isn't allowed yet, so this only notes the wish to stop. After `allow` the
  // recorder starts, is stopped as cancelled, and `#end` begins to close the panel, which takes
  // another 250 ms; hence two waits.
  press.finishLockedRecording(true);
  allow();
  await vi.waitFor(() => expect(press.state.get().recordState).toBe("idle"));
  await vi.waitFor(() => expect(press.state.get().panelOpen).toBe(false));
});

it("shakes for as long as one holds, and stops with the chat", async () => {
  await hold("rov", 300);
  expect(shaken).toEqual([true, false]);
  press.onRecordPointerDown({ clientX: 0, clientY: 0 }, "rov", true);
  await wait(300);
  // Left in the middle of the shaking: the undo itself must send the closing `false`, as no finger
  // is lifted.
  leave();
  expect(shaken).toEqual([true, false, true, false]);
});

it("never records without a finger because the one before was just thrown away", async () => {
  allow();
  press.onRecordPointerDown({ clientX: 100, clientY: 100 }, "audio", true);
  await vi.waitFor(() => expect(press.recorder.state.get().recording).toBe(true));
  press.onRecordPointerUp(true);
  // Comes down while the cancelled recorder is still stopping, so the press is refused and its
  // release finds nothing held. Had it been accepted, 300 ms would be enough to start a recording.
  await hold("audio", 300);
  await wait(300); // as long as the next one would need to begin
  expect([isLit(), press.recorder.state.get().recording, sent]).toEqual([false, false, []]);
});

it("ends a recording whose finger was lifted before it began", async () => {
  await hold("audio", 300);
  expect(press.state.get().recordState).toBe("finishing");
  allow();
  await vi.waitFor(() => expect(press.state.get().recordState).toBe("idle"));
  // too short to be heard, or sent: never lost without a word
  expect(sent.length + said().length).toBe(1);
  expect(isLit()).toBe(false);
});

it("throws away what begins after the chat was left", async () => {
  press.lockRecording();
  leave();
  allow();
  // Wait for the stream first: before it exists, `isLit` is false anyway and the next check would
  // prove nothing.
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  await vi.waitFor(() => expect(isLit()).toBe(false));
  // No toast either, because `#startRecording` returns as soon as it sees that the chat has
  // changed.
  expect([sent, said()]).toEqual([[], []]);
  expect(press.state.get()).toMatchObject({ locked: false, recordState: "idle" });
});

it("gives way to a call, and keeps what was said so far", async () => {
  allow();
  press.onRecordPointerDown({ clientX: 100, clientY: 100 }, "audio", true);
  await vi.waitFor(() => expect(press.recorder.state.get().seconds).toBeGreaterThan(0));
  raise("velk:call-taken");
  // `#breakOff` has forgotten the finger, so lifting it sends nothing. Leaving then finds
  // "finishing" or a finished take and doesn't keep it a second time.
  press.onRecordPointerUp();
  leave(); // the call opens its own chat
  await vi.waitFor(() => expect(sent).toEqual(["audio, held back"]));
  expect(isLit()).toBe(false);
});

it("keeps what was said so far when one looks at another chat", async () => {
  allow();
  press.lockRecording();
  await vi.waitFor(() => expect(press.recorder.state.get().seconds).toBeGreaterThan(0));
  leave();
  // The state is reset at once, while the take arrives later: `#finish` took hold of the chat
  // before the undo cleared it.
  expect(press.state.get()).toMatchObject({ locked: false, recordState: "idle" });
  await vi.waitFor(() => expect(sent).toEqual(["audio, held back"]));
  expect(isLit()).toBe(false);
});

it("doesn't send half a sentence when the microphone is unplugged", async () => {
  allow();
  press.lockRecording();
  await vi.waitFor(() => expect(press.recorder.state.get().seconds).toBeGreaterThan(0));
  for (const track of opened[0]!.getTracks()) track.stop();
  await vi.waitFor(() => expect(sent).toEqual(["audio, held back"]));
  expect(press.state.get()).toMatchObject({ locked: false, recordState: "idle" });
});

it("takes no lifted finger for a tap when the microphone was refused", async () => {
  vi.mocked(navigator.mediaDevices.getUserMedia).mockRejectedValue(new DOMException("", "NotAllowedError"));
  // `holdOnly` is false as on the main button, where a release taken for a tap would open the
  // panel.
  press.onRecordPointerDown({ clientX: 100, clientY: 100 }, "audio", false);
  await vi.waitFor(() => expect(said()).toEqual(["Нет доступа к микрофону"]));
  press.onRecordPointerUp();
  expect(press.state.get()).toMatchObject({ pressed: false, panelOpen: false });
});
