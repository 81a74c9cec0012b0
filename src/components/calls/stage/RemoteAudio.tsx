import { useEffect, useRef, useState } from "react";
import { after } from "@/platform/cleanup";

const RETRY_MS = 300;
const MOST_TRIES = 10;

/** Plays sound louder than it comes. The audio element goes on muted: some browsers give no sound without. */
class Boost {
  readonly #context: AudioContext;
  readonly #gain: GainNode;

  constructor(stream: MediaStream) {
    this.#context = new AudioContext();
    this.#gain = this.#context.createGain();
    this.#context.createMediaStreamSource(stream).connect(this.#gain).connect(this.#context.destination);
  }

  set(volume: number): void {
    this.#gain.gain.value = volume;
    void this.#context.resume().catch(() => {});
  }

  close(): void {
    void this.#context.close().catch(() => {});
  }
}

const canBoost = (stream: MediaStream): boolean =>
  typeof AudioContext !== "undefined" && stream.getAudioTracks().length > 0;

/** Plays one voice, or the sound of a shared screen; the volume goes up to 2. */
export function RemoteAudio({ stream, volume }: { stream: MediaStream; volume: number }) {
  // outside the page: React would handle four time events a second for every voice
  const [audio] = useState(() => new Audio());
  const boost = useRef<Boost | null>(null);
  // a new camera track brings a new stream with the same voice: that must not cut a word
  const voice = stream.getAudioTracks()[0]?.id;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new voice needs a new source
  useEffect(() => {
    audio.srcObject = new MediaStream(stream.getAudioTracks());
    let undo = () => {};
    const play = (tries: number) =>
      void audio.play().catch(() => {
        if (tries < MOST_TRIES) undo = after(RETRY_MS, () => play(tries + 1));
      });
    play(1);
    return () => {
      undo();
      audio.srcObject = null;
      boost.current?.close();
      boost.current = null;
    };
  }, [audio, voice]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another voice has a graph of its own
  useEffect(() => {
    if (volume > 1 && !boost.current && canBoost(stream)) boost.current = new Boost(stream);
    const isBoosted = volume > 1 && boost.current !== null;
    boost.current?.set(isBoosted ? volume : 0);
    audio.muted = isBoosted;
    audio.volume = Math.max(0, Math.min(1, volume));
  }, [audio, volume, voice]);

  return null;
}
