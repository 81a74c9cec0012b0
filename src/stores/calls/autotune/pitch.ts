/** Finds the pitch of a voice: YIN on a thinned copy of the sound, which costs a sixteenth of the work. */

const LOWEST_HZ = 75;
const HIGHEST_HZ = 900;
/** Cut off before thinning, or high sounds would come back as low ones. */
const FILTER_HZ = 2400;
const RING = 4096;
const QUIET = 0.006;
const CLEAR = 0.15;
const DOUBTFUL = 0.25;

/** Nearest whole number, halves upwards. */
const round = (value: number): number => Math.floor(value + 0.5);

/** A second-order low-pass, as the Audio EQ Cookbook gives it. */
class LowPass {
  readonly #b0: number;
  readonly #b1: number;
  readonly #a1: number;
  readonly #a2: number;
  #x1 = 0;
  #x2 = 0;
  #y1 = 0;
  #y2 = 0;

  constructor(sampleRate: number) {
    const w = (2 * Math.PI * FILTER_HZ) / sampleRate;
    const alpha = Math.sin(w) * Math.SQRT1_2;
    const a0 = 1 + alpha;
    this.#b1 = (1 - Math.cos(w)) / a0;
    this.#b0 = this.#b1 / 2;
    this.#a1 = (-2 * Math.cos(w)) / a0;
    this.#a2 = (1 - alpha) / a0;
  }

  pass(x: number): number {
    const y = this.#b0 * (x + this.#x2) + this.#b1 * this.#x1 - this.#a1 * this.#y1 - this.#a2 * this.#y2;
    this.#x2 = this.#x1;
    this.#x1 = x;
    this.#y2 = this.#y1;
    this.#y1 = y;
    return y;
  }
}

export class PitchFinder {
  /** Samples that a low voice needs for one period. */
  readonly longestPeriod: number;
  readonly #factor: number;
  readonly #rate: number;
  readonly #shortestLag: number;
  readonly #longestLag: number;
  readonly #window: number;
  readonly #filters: readonly [LowPass, LowPass];
  readonly #ring = new Float32Array(RING);
  readonly #heard: Float32Array;
  readonly #differences: Float32Array;
  #phase = 0;
  #count = 0;
  /** How long ago the middle of the last analysed stretch was, in samples. */
  age = 0;

  constructor(sampleRate: number) {
    this.longestPeriod = Math.ceil(sampleRate / LOWEST_HZ);
    this.#factor = Math.max(1, round(sampleRate / 12_000));
    this.#rate = sampleRate / this.#factor;
    this.#shortestLag = Math.floor(this.#rate / HIGHEST_HZ);
    this.#longestLag = Math.ceil(this.#rate / LOWEST_HZ);
    this.#window = Math.max(this.#longestLag + 8, round(0.02 * this.#rate));
    this.#filters = [new LowPass(sampleRate), new LowPass(sampleRate)];
    this.#heard = new Float32Array(this.#window + this.#longestLag + 1);
    this.#differences = new Float32Array(this.#longestLag + 2);
  }

  hear(sample: number): void {
    const filtered = this.#filters[1].pass(this.#filters[0].pass(sample));
    if (this.#phase === 0) {
      this.#ring[this.#count % RING] = filtered;
      this.#count += 1;
    }
    this.#phase = (this.#phase + 1) % this.#factor;
  }

  /** The pitch of the latest samples in Hz; 0 without a voice. */
  find(): number {
    const lag = this.#findLag();
    this.age = ((this.#window + (lag || this.#longestLag)) / 2) * this.#factor;
    return lag && this.#rate / lag;
  }

  #findLag(): number {
    const window = this.#window;
    const longest = this.#longestLag;
    const heard = this.#heard;
    const length = window + longest;
    for (let i = 0; i < length; i++) {
      const at = this.#count - length + i;
      heard[i] = at < 0 ? 0 : this.#ring[at % RING]!;
    }
    let energy = 0;
    for (let i = longest; i < length; i++) energy += heard[i]! * heard[i]!;
    if (Math.sqrt(energy / window) < QUIET) return 0;

    const d = this.#differences;
    d[0] = 1;
    let sum = 0;
    for (let lag = 1; lag <= longest; lag++) {
      let difference = 0;
      for (let i = longest; i < length; i++) {
        const step = heard[i]! - heard[i - lag]!;
        difference += step * step;
      }
      sum += difference;
      d[lag] = sum === 0 ? 1 : (difference * lag) / sum;
    }
    const lag = this.#deepest();
    return lag && this.#refine(lag);
  }

  /** The first lag at which the sound clearly repeats itself, else the likeliest; 0 when none is likely. */
  #deepest(): number {
    const d = this.#differences;
    const end = this.#longestLag;
    let best = this.#shortestLag;
    for (let lag = this.#shortestLag; lag < end; lag++) {
      if (d[lag]! < CLEAR) {
        let bottom = lag;
        while (bottom + 1 < end && d[bottom + 1]! < d[bottom]!) bottom += 1;
        return bottom;
      }
      if (d[lag]! < d[best]!) best = lag;
    }
    return d[best]! > DOUBTFUL ? 0 : best;
  }

  /** Between two samples: the bottom of a parabola through the neighbours. */
  #refine(lag: number): number {
    if (lag <= 1 || lag >= this.#longestLag) return lag;
    const left = this.#differences[lag - 1]!;
    const right = this.#differences[lag + 1]!;
    const curvature = left - 2 * this.#differences[lag]! + right;
    return curvature > 1e-9 ? lag + (left - right) / (2 * curvature) : lag;
  }
}
