/** Runs on the platform's audio thread, as a module of its own. */
import { Autotune } from "./Autotune";

declare const sampleRate: number;
declare class AudioWorkletProcessor {}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void;

class VelkAutotune extends AudioWorkletProcessor {
  readonly #autotune = new Autotune(sampleRate);

  process([input]: Float32Array[][], [output]: Float32Array[][]): boolean {
    const [first, ...others] = output ?? [];
    if (first) this.#autotune.process(input?.[0] ?? null, first);
    for (const channel of others) channel.set(first!);
    return true;
  }
}

registerProcessor("velk-autotune", VelkAutotune);
