/*
 * Runs the recorder in a browser whose camera and microphone are replaced by a painted canvas and
 * an oscillator. The fake getUserMedia notes each request in `asked`, waits for `permission`, and
 * keeps the stream it hands out in `opened`, so a test can tell afterwards whether a track was
 * left running. Finished files are loaded into a video element to see that they play. The tests go
 * through the hook, but for the last one, which holds a Recorder directly.
 */
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { isBusy } from "@/platform/log";
import { Recorder, useRecorder } from ".";

/** Every device that was opened; its light is on while a track lives. */
let opened: MediaStream[];
let asked: MediaStreamConstraints[];
/**
 * The fake getUserMedia waits for this before it opens anything, so a pending promise stands for a
 * question the user hasn't answered yet.
 */
let permission: Promise<void>;
let timers: Array<ReturnType<typeof setInterval>>;

const isLit = () =>
  opened.some((stream) => stream.getTracks().some(({ readyState }) => readyState === "live"));

/** A camera that sees a moving stripe, and a microphone that hears a tone. */
function openDevice({ audio, video }: MediaStreamConstraints, cameraId: string): MediaStream {
  const stream = new MediaStream();
  if (audio) {
    const context = new AudioContext();
    const tone = context.createOscillator();
    const output = context.createMediaStreamDestination();
    tone.connect(output);
    tone.start();
    stream.addTrack(output.stream.getAudioTracks()[0]!);
  }
  if (video) {
    // The width is odd because the reencoder rounds down to even pixels: 321 becomes 320, which
    // the finished film must show.
    const canvas = Object.assign(document.createElement("canvas"), { width: 321, height: 240 });
    const context = canvas.getContext("2d")!;
    let step = 0;
    timers.push(
      setInterval(() => {
        context.fillStyle = `hsl(${step * 20} 80% 50%)`;
        // The stripe moves 7 pixels every 30 ms and starts over at 300. A canvas stream gives new
        // frames only when something is painted, so a still picture would leave little to record.
        context.fillRect((step++ * 7) % 300, 0, 60, 240);
      }, 30),
    );
    const track = canvas.captureStream(24).getVideoTracks()[0]!;
    // Gives the track the id of the camera that was asked for, and the size from which the
    // reencoder sets its surface.
    track.getSettings = () => ({ width: 321, height: 240, deviceId: cameraId });
    stream.addTrack(track);
  }
  opened.push(stream);
  return stream;
}

// browsers give no sound before the first tap
beforeAll(() => userEvent.click(document.body));

beforeEach(() => {
  opened = [];
  asked = [];
  timers = [];
  permission = Promise.resolve();
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementation(async (request = {}) => {
    asked.push(request);
    await permission;
    const { deviceId } = (request.video || {}) as { deviceId?: { exact: string } };
    // A request that names no exact id gets "first", whichever way the camera should face.
    return openDevice(request, deviceId?.exact ?? "first");
  });
  vi.spyOn(navigator.mediaDevices, "enumerateDevices").mockResolvedValue(
    ["first", "second"].map((deviceId) => ({ kind: "videoinput", deviceId }) as MediaDeviceInfo),
  );
});

afterEach(() => {
  for (const timer of timers) clearInterval(timer);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Real time passes inside act, so state that the recorder changes meanwhile reaches the rendered
 * hook.
 */
const wait = (ms: number) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));

/** What a player says of the file. */
async function inspect(file: File) {
  const video = document.createElement("video");
  video.src = URL.createObjectURL(file);
  // A file the browser can't read rejects here and fails the test. The object URL is revoked only
  // after the metadata has come, since the element still loads from it until then.
  await new Promise((resolve, reject) => {
    video.onloadedmetadata = resolve;
    video.onerror = () => reject(video.error);
  });
  URL.revokeObjectURL(video.src);
  return { width: video.videoWidth, height: video.videoHeight };
}

it("films a note over a change of cameras, and leaves no light on", async () => {
  const { result } = renderHook(() => useRecorder());
  expect(await act(() => result.current.start("video"))).toBe(true);
  expect(result.current).toMatchObject({ recording: true, facing: "user" });
  expect(isBusy()).toBe(true);
  // The cameras are listed through a promise, so this is waited for instead of expected at once.
  await vi.waitFor(() => expect(result.current.canSwitch).toBe(true));
  await wait(400);
  // both cameras of a computer answer to "environment": the other one is found by its id
  expect(await act(() => result.current.switchCamera())).toBe("environment");
  expect(asked.at(-1)).toMatchObject({ video: { deviceId: { exact: "second" } } });
  expect(result.current.stream).toBe(opened.at(-1));
  await wait(400);
  const recording = await act(() => result.current.stop());
  // The film still counts as mirrored, though it began with the "user" camera and ended with the
  // other one.
  expect(recording).toMatchObject({ kind: "video", mirror: true });
  expect(recording!.seconds).toBeGreaterThanOrEqual(1);
  expect(recording!.file.name).toMatch(/^video\.(mp4|webm)$/);
  expect(await inspect(recording!.file)).toEqual({ width: 320, height: 240 });
  expect(isLit()).toBe(false);
  expect(isBusy()).toBe(false);
  expect(result.current).toMatchObject({ recording: false, stream: null, canSwitch: false });
});

it("ends by itself at the longest length, also when the button is let go in that moment", async () => {
  // Only Date is faked: the recorder's timers and the media run on in real time, while 90 seconds
  // pass in a single jump.
  vi.useFakeTimers({ toFake: ["Date"] });
  const { result } = renderHook(() => useRecorder());
  const onDone = vi.fn();
  await act(() => result.current.start("audio", "user", onDone));
  await wait(300);
  vi.setSystemTime(Date.now() + 90_000);
  await vi.waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]![0]).toMatchObject({ seconds: 90, kind: "audio" });

  // The second round reads the first call again, so the one from before must be gone.
  onDone.mockClear();
  await act(() => result.current.start("audio", "user", onDone));
  await wait(300);
  const stop = vi.spyOn(MediaRecorder.prototype, "stop");
  vi.setSystemTime(Date.now() + 90_000);
  // The spy still calls the real method. Polling every millisecond brings the release below as
  // close as possible to the recorder's own stop, before its result has been handed over.
  await vi.waitFor(() => expect(stop).toHaveBeenCalled(), { interval: 1 });
  const released = await act(() => result.current.stop());
  // exactly one of them learns the result
  expect([released, onDone.mock.calls[0]?.[0]].filter(Boolean)).toHaveLength(1);
});

it("gives nothing when cancelled, too short, or idle", async () => {
  const { result } = renderHook(() => useRecorder());
  expect(await result.current.stop()).toBeNull();
  await act(() => result.current.start());
  await wait(500);
  // After 500 ms it is the cancelling that gives null; the next recording is stopped at once and
  // is null for being too short.
  expect(await act(() => result.current.stop(true))).toBeNull();
  await act(() => result.current.start());
  expect(await act(() => result.current.stop())).toBeNull();
  expect(isLit()).toBe(false);
});

it("drops what its screen leaves behind, also while the permission is still being asked", async () => {
  let allow = () => {};
  permission = new Promise((resolve) => {
    allow = resolve;
  });
  const onDone = vi.fn();
  const waiting = renderHook(() => useRecorder());
  const starting = waiting.result.current.start("video", "user", onDone);
  // The screen goes while start() still waits. The device is opened only after allow(), so the
  // recorder receives a live stream that nobody wants any more and must stop it itself.
  waiting.unmount();
  allow();
  expect(await starting).toBe(false);
  expect(isLit()).toBe(false);

  const running = renderHook(() => useRecorder());
  await act(() => running.result.current.start("audio", "user", onDone));
  await wait(400);
  running.unmount();
  // Checked without a wait: the light must be out as soon as the screen is gone. The pause after
  // it leaves time for a late onDone, which must not come.
  expect(isLit()).toBe(false);
  await wait(200);
  expect(onDone).not.toHaveBeenCalled();
  expect(isBusy()).toBe(false);
});

it("waits for a busy device, and takes a refusal at its word", async () => {
  const { result } = renderHook(() => useRecorder());
  const ask = vi.mocked(navigator.mediaDevices.getUserMedia);
  // Only the first request fails; the next one falls through to the fake device, so `true` means
  // that the recorder asked again.
  ask.mockRejectedValueOnce(new DOMException("", "NotReadableError"));
  expect(await act(() => result.current.start())).toBe(true);
  await act(() => result.current.stop(true));
  // Forgets the counted calls but keeps the fake device, so that a second request after the
  // refusal would show in the count.
  ask.mockClear();
  ask.mockRejectedValueOnce(new DOMException("", "NotAllowedError"));
  expect(await act(() => result.current.start())).toBe(false);
  expect(ask).toHaveBeenCalledOnce();
});

it("tells what there is of a voice message while it goes on", async () => {
  // Intervals are faked and setTimeout is not: wait() lets real sound gather, while five seconds
  // of intervals pass at once.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const recorder = new Recorder();
  await recorder.start("audio");
  const grownBeyond = (size: number) =>
    vi.waitFor(() => expect(recorder.soFar.get().recording?.file.size).toBeGreaterThan(size));
  await wait(500);
  vi.advanceTimersByTime(5000);
  await grownBeyond(100);
  // the page may be about to end
  for (const target of [document, window]) {
    await wait(300);
    // Measured just before the event, so that the growth has to come after it.
    const { size } = recorder.soFar.get().recording!.file;
    target.dispatchEvent(new Event(target === document ? "visibilitychange" : "beforeunload"));
    await grownBeyond(size);
  }
  const part = recorder.soFar.get().recording!;
  // An unfinished recording must already load as a file of its own.
  await inspect(part.file);
  await wait(300);
  const whole = await recorder.stop();
  expect(whole!.file.size).toBeGreaterThan(part.file.size);
  await inspect(whole!.file);
  expect(recorder.soFar.get().recording).toBeNull();
});
