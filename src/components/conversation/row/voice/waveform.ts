import { useEffect, useState } from "react";

export const WAVEFORM_BARS = 40;
/** Longer ones aren't worth the download. */
const LONGEST_SECONDS = 180;
const QUIETEST = 0.0001;

/** Uneven, so that it looks like speech until the real one is known. */
export const PLACEHOLDER_WAVEFORM: readonly number[] = Array.from(
  { length: WAVEFORM_BARS },
  (_, bar) => 0.25 + ((bar * 37) % 16) / 24,
);

/** The loudest moment of each part, the loudest of all being 1. */
export function peaksOf(samples: Float32Array, bars: number): number[] {
  const block = Math.floor(samples.length / bars) || 1;
  const peaks: number[] = [];
  for (let bar = 0; bar < bars; bar++) {
    let peak = 0;
    const end = Math.min(samples.length, (bar + 1) * block);
    for (let at = bar * block; at < end; at++) {
      const level = Math.abs(samples[at]!);
      if (level > peak) peak = level;
    }
    peaks.push(peak);
  }
  const loudest = Math.max(...peaks, QUIETEST);
  return peaks.map((peak) => Math.min(1, peak / loudest));
}

type Decoder = Pick<BaseAudioContext, "decodeAudioData">;

/** Decodes a whole file, without anything that could be heard; old web views only know the form with callbacks. */
export function decodeAudio(bytes: ArrayBuffer): Promise<AudioBuffer> {
  const page = window as Window & { webkitOfflineAudioContext?: typeof OfflineAudioContext };
  const Context = window.OfflineAudioContext ?? page.webkitOfflineAudioContext;
  const decoder: Decoder = new Context(1, 1, 44_100);
  return new Promise((resolve, reject) => {
    decoder.decodeAudioData(bytes, resolve, reject)?.then(resolve, reject);
  });
}

/** By address, for as long as the page stands. */
const waveformCache = new Map<string, readonly number[]>();

/** How loud a recording is over its length; fails when it can't be had, and then a later call tries again. */
export async function fetchWaveform(url: string, bars = WAVEFORM_BARS): Promise<readonly number[]> {
  const kept = waveformCache.get(url);
  if (kept) return kept;
  const reply = await fetch(url);
  if (!reply.ok) throw new Error(`waveform fetch ${reply.status}`);
  const audio = await decodeAudio(await reply.arrayBuffer());
  const levels = peaksOf(audio.getChannelData(0), bars);
  waveformCache.set(url, levels);
  return levels;
}

/** The placeholder until the real one is there; an empty address asks for nothing. */
export function useWaveform(url: string, seconds: number): readonly number[] {
  const [, redraw] = useState<unknown>();
  useEffect(() => {
    if (!url || seconds > LONGEST_SECONDS || waveformCache.has(url)) return;
    let isWanted = true;
    fetchWaveform(url).then(
      (levels) => isWanted && redraw(levels),
      () => {}, // the placeholder stays
    );
    return () => {
      isWanted = false;
    };
  }, [url, seconds]);
  return waveformCache.get(url) ?? PLACEHOLDER_WAVEFORM;
}
