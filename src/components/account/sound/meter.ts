import { Cleanup, listen } from "@/platform/cleanup";
import type { MicSettings } from "@/platform/events";
import { micConstraints, openUserMedia, stopTracks } from "@/stores/recorder";

const SAMPLES = 1024;
/** A sample without sound. */
const SILENCE = 128;
/** What is left of a level after a frame: the bar falls slower than the voice. */
const FALL = 0.9;

/** The loudest of the samples, from 0 to 1. */
const peakOf = (samples: Uint8Array): number =>
  samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample - SILENCE)), 0) / SILENCE;

/** In per cent of the bar; the root lets quiet voices be seen, too. */
const barWidth = (level: number): number => Math.min(100, Math.round(Math.sqrt(level) * 100));

interface MeterOptions {
  settings: MicSettings;
  /** The microphone is played back. */
  isHeard: boolean;
  onWidth: (percent: number) => void;
  /** The system has let the page have the microphone. */
  onOpen: () => void;
  onRefused: () => void;
  /** The microphone was unplugged, or taken away. */
  onGone: () => void;
}

/** Shows how loud the microphone is, until undone. Call it in a tap: else a browser keeps the sound off. */
export function runMeter({ settings, isHeard, ...on }: MeterOptions): () => void {
  const running = new Cleanup();
  let isWanted = true;
  // not the context that the client's other sounds share: this one is closed with the meter
  const context = new AudioContext();
  running.add(() => void context.close().catch(() => {}));
  running.add(() => {
    isWanted = false;
    on.onWidth(0);
  });

  const measure = (stream: MediaStream) => {
    running.add(() => stopTracks(stream));
    for (const track of stream.getAudioTracks()) running.add(listen(track, "ended", on.onGone));
    const source = context.createMediaStreamSource(stream);
    const analyser = context.createAnalyser();
    analyser.fftSize = SAMPLES;
    source.connect(analyser);
    if (isHeard) source.connect(context.destination);
    const samples = new Uint8Array(SAMPLES);
    let level = 0;
    let frame = 0;
    const draw = () => {
      analyser.getByteTimeDomainData(samples);
      level = Math.max(peakOf(samples), level * FALL);
      on.onWidth(barWidth(level));
      frame = requestAnimationFrame(draw);
    };
    draw();
    running.add(() => cancelAnimationFrame(frame));
  };

  openUserMedia({ audio: micConstraints(settings), video: false }).then(
    (stream) => {
      // the question for access may have stayed open for longer than the meter
      if (!isWanted) return stopTracks(stream);
      measure(stream);
      on.onOpen();
    },
    () => isWanted && on.onRefused(),
  );
  return () => running.run();
}
