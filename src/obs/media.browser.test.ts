/*
 * Runs Media in a real browser with oscillators as voices, swapping the audio track inside one
 * stream.
 */
import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { Media } from "./Media";

it("sees somebody speak who comes back with another voice", async () => {
  await userEvent.click(document.body); // or no sound runs
  const context = new AudioContext();
  const makeVoice = (): MediaStreamTrack => {
    const sound = context.createOscillator();
    const output = context.createMediaStreamDestination();
    sound.connect(output);
    sound.start();
    return output.stream.getAudioTracks()[0]!;
  };
  const media = new Media(true, () => {});
  // tick runs inside the wait, since no frame loop calls it here; `stream` is declared further
  // down, but is read only once this function is called.
  const whenSpeaking = (isSpeaking: boolean) =>
    vi.waitFor(() => {
      media.tick();
      expect(media.isSpeaking(stream.id)).toBe(isSpeaking);
    });

  const voice = makeVoice();
  const stream = new MediaStream([voice]);
  media.attach(stream);
  await whenSpeaking(true);
  stream.removeTrack(voice);
  voice.stop();
  await whenSpeaking(false);
  stream.addTrack(makeVoice());
  // The same stream object with the same id, now holding another track, is handed over a second
  // time.
  media.attach(stream);
  await whenSpeaking(true);
  media.clear();
  expect([media.count, media.isSpeaking(stream.id)]).toEqual([0, false]);
  await context.close();
});
