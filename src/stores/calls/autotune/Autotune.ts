import { PitchFinder } from "./pitch";

/** A power of two: places are taken modulo. */
const RING = 16_384;
/** One block of the platform's audio thread. */
const HOP = 128;
const HISTORY = 64;
const PATIENCE = 4 * HOP;
/** How far the voice may leave its note before it gets another. */
const HOLD_SEMITONES = 0.65;
const MOST_SHIFT = 1.06;
const LEAST_SHIFT = 0.94;
const LEAST_WEIGHT = 0.25;
const FAR_PAST = -1e9;

const round = (value: number): number => Math.floor(value + 0.5);
const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

/**
 * Pulls a voice to whole notes. Pieces of one period each are laid anew at the wanted distance, which keeps the voice's
 * colour; where nobody sings they come out as they went in. Allocates nothing while it runs: a garbage collection would
 * be heard.
 */
export class Autotune {
  readonly #pitch: PitchFinder;
  readonly #delay: number;
  readonly #unvoicedPeriod: number;
  readonly #phrasePause: number;
  readonly #input = new Float32Array(RING);
  readonly #output = new Float32Array(RING);
  readonly #weights = new Float32Array(RING);
  readonly #foundHz = new Float32Array(HISTORY);
  readonly #foundAt = new Float64Array(HISTORY);
  #found = 0;
  #received = 0;
  #sinceFound = 0;
  /** Where the next piece is laid, and where it is taken from. */
  #layAt: number;
  #takeAt = 0;
  /** In semitones; null between two phrases. */
  #note: number | null = null;
  #voicedAt = FAR_PAST;

  constructor(private readonly sampleRate: number) {
    this.#pitch = new PitchFinder(sampleRate);
    const { longestPeriod } = this.#pitch;
    this.#delay = Math.ceil(2.5 * longestPeriod) + 256;
    this.#unvoicedPeriod = round(sampleRate / 200);
    this.#phrasePause = 0.015 * sampleRate;
    this.#layAt = longestPeriod;
  }

  /** Takes a block of the voice (null: silence) and gives as much of what it has become. */
  process(input: Float32Array | null, output: Float32Array): void {
    const { length } = output;
    const start = this.#received;
    for (let i = 0; i < length; i++) {
      const sample = input?.[i] ?? 0;
      this.#input[(start + i) % RING] = sample;
      this.#pitch.hear(sample);
    }
    this.#received += length;
    this.#sinceFound += length;
    if (this.#sinceFound >= HOP) this.#find();
    this.#lay();
    this.#give(start - this.#delay, output);
  }

  #find(): void {
    this.#sinceFound = 0;
    const at = this.#found % HISTORY;
    this.#foundHz[at] = this.#pitch.find();
    this.#foundAt[at] = this.#received - this.#pitch.age;
    this.#found += 1;
  }

  #hzOf = (index: number): number => this.#foundHz[index % HISTORY]!;

  /** The pitch at a time, without the odd slip of an octave; 0 without a voice. */
  #hzAt(time: number): number {
    const first = Math.max(0, this.#found - HISTORY);
    const last = this.#found - 1;
    let nearest = first;
    let distance = Number.POSITIVE_INFINITY;
    for (let index = first; index <= last; index++) {
      const away = Math.abs(this.#foundAt[index % HISTORY]! - time);
      if (away >= distance) continue;
      distance = away;
      nearest = index;
    }
    if (distance > PATIENCE) return 0;
    const own = this.#hzOf(nearest);
    const before = nearest > first ? this.#hzOf(nearest - 1) : own;
    const behind = nearest < last ? this.#hzOf(nearest + 1) : own;
    return Math.max(Math.min(own, before), Math.min(Math.max(own, before), behind));
  }

  #lay(): void {
    while (this.#found > 0 && this.#layAt <= this.#foundAt[(this.#found - 1) % HISTORY]!) {
      const hz = this.#hzAt(this.#layAt);
      const period = hz
        ? clamp(round(this.sampleRate / hz), 16, this.#pitch.longestPeriod)
        : this.#unvoicedPeriod;
      if (this.#layAt + 1.5 * period > this.#received) return;
      const ratio = this.#shiftTo(hz);
      while (this.#takeAt < this.#layAt - period / 2) this.#takeAt += period;
      this.#add(round(this.#takeAt), round(this.#layAt), period);
      this.#layAt += period / ratio;
    }
  }

  /** How much faster the voice has to swing to be on its note. */
  #shiftTo(hz: number): number {
    if (hz === 0) {
      if (this.#layAt - this.#voicedAt > this.#phrasePause) this.#note = null;
      return 1;
    }
    this.#voicedAt = this.#layAt;
    const semitone = 69 + 12 * Math.log2(hz / 440);
    if (this.#note === null || Math.abs(semitone - this.#note) > HOLD_SEMITONES) this.#note = round(semitone);
    return clamp((440 * 2 ** ((this.#note - 69) / 12)) / hz, LEAST_SHIFT, MOST_SHIFT);
  }

  #add(from: number, to: number, period: number): void {
    for (let j = -period; j <= period; j++) {
      const weight = 0.5 * (1 + Math.cos((Math.PI * j) / period));
      const source = from + j;
      const target = (to + j + RING) % RING;
      const sample = source < 0 ? 0 : this.#input[source % RING]!;
      this.#output[target] = this.#output[target]! + weight * sample;
      this.#weights[target] = this.#weights[target]! + weight;
    }
  }

  #give(start: number, output: Float32Array): void {
    for (let i = 0; i < output.length; i++) {
      const time = start + i;
      if (time < 0) {
        output[i] = 0;
        continue;
      }
      const at = time % RING;
      output[i] = this.#output[at]! / Math.max(this.#weights[at]!, LEAST_WEIGHT);
      this.#output[at] = 0;
      this.#weights[at] = 0;
    }
  }
}
