/** Runs on the platform's audio thread, as a module of its own. */
import { Autotune } from "./Autotune";

declare const sampleRate: number;
declare class AudioWorkletProcessor {}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void;

class VelkAutotune extends AudioWorkletProcessor {
  readonly #autotune = new Autotune(sampleRate);

  /** Runs hundreds of times a second: allocates nothing, since a garbage collection would be heard. */
  process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
    const channels = outputs[0];
    const first = channels?.[0];
    if (!first) return true;
    this.#autotune.process(inputs[0]?.[0] ?? null, first);
    for (let at = 1; at < channels.length; at++) channels[at]!.set(first);
    return true;
  }
}

registerProcessor("velk-autotune", VelkAutotune);
