/** Voices and music, computed sample by sample: nobody was recorded. */

export const RATE = 24_000;

/** @param {number} seed */
function dice(seed) {
  // The same seed repeats the same sequence, so a sound comes out alike on each run. The 11 keeps
  // seed 0 from starting at zero, where multiplying would never leave it. Results lie between 0
  // and 1 and don't reach either.
  let state = seed * 48_271 + 11;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

/** @param {Float32Array} samples */
function finish(samples, loudest = 0.8, echo = 0.18) {
  // The passes work in place and read samples they have already changed, so each echo is echoed
  // again, ever weaker. A delay of 31 ms is 744 samples.
  for (const [ms, share] of [
    [31, echo],
    [47, echo * 0.8],
    [71, echo * 0.6],
  ]) {
    const delay = Math.round((ms / 1000) * RATE);
    for (let i = delay; i < samples.length; i++) samples[i] += share * samples[i - delay];
  }
  // Measured after the echoes, since they add loudness. The floor of 0.001 avoids dividing by zero
  // in silence.
  const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0.001);
  const fade = Math.min(samples.length, Math.round(0.25 * RATE));
  for (let i = 0; i < samples.length; i++) {
    // A peak of 1.6 and a loudest of 0.8 halve everything; the last quarter second also fades out
    // in a straight line.
    samples[i] *= (loudest / peak) * Math.min(1, (samples.length - i) / fade);
  }
  return samples;
}

// --- voices

/** What a mouth does to a tone: its three resonances in Hz, and how loud it is. */
const SOUNDS = {
  a: [780, 1250, 2600, 1],
  o: [500, 900, 2500, 0.9],
  e: [480, 1850, 2600, 0.85],
  i: [300, 2250, 3000, 0.7],
  u: [330, 800, 2400, 0.75],
  m: [250, 1050, 2200, 0.3],
  n: [270, 1500, 2400, 0.3],
  l: [360, 1200, 2700, 0.45],
  r: [420, 1350, 1900, 0.45],
};
/**
 * A sound listed twice comes up twice as often: "a" has two chances in six.
 */
const VOWELS = ["a", "a", "o", "e", "i", "u"];
const CONSONANTS = ["m", "n", "l", "r", "", "s", "t", "t"];

/** @typedef {{ at: number, long: number, sound: string, pitch: number }} Piece */

/** A voice without words, but with sentences: it rises, falls, stresses and breathes. @returns {Piece[]} */
function speech(seconds, pitch, seed) {
  const random = dice(seed);
  const pieces = [];
  let at = 0.15;
  while (at < seconds - 1) {
    // A sentence has 4 to 11 syllables.
    const syllables = 4 + Math.floor(random() * 8);
    const stressed = Math.floor(random() * syllables);
    const isQuestion = random() < 0.25;
    for (let i = 0; i < syllables && at < seconds - 0.4; i++) {
      const along = i / syllables;
      // The tune sinks along the sentence, and a question lifts its last quarter. Syllable 7 of 8,
      // counted from 0, has along = 0.875 and so 0.91 of the pitch, or 1.25 in a question.
      const tune =
        1.14 - along * 0.26 + (i === stressed ? 0.16 : 0) + (isQuestion && along > 0.75 ? 0.34 : 0);
      const before = CONSONANTS[Math.floor(random() * CONSONANTS.length)];
      if (before) {
        pieces.push({ at, long: before === "s" ? 0.09 : 0.06, sound: before, pitch: pitch * tune });
        at += before === "s" ? 0.09 : 0.06;
      }
      // The last syllable is drawn out and the stressed one lengthened; if they are the same, both
      // factors apply.
      const long = (0.1 + random() * 0.07) * (i === syllables - 1 ? 1.7 : 1) * (i === stressed ? 1.3 : 1);
      const sound = VOWELS[Math.floor(random() * VOWELS.length)];
      pieces.push({ at, long, sound, pitch: pitch * tune * (0.97 + random() * 0.06) });
      at += long;
    }
    at += 0.28 + random() * 0.5;
  }
  return pieces;
}

/** @param {Piece[]} pieces */
function voice(seconds, pieces, { size = 1, vibrato = 0.006, seed = 3 } = {}) {
  const random = dice(seed);
  const samples = new Float32Array(Math.round(seconds * RATE));
  const mouth = [600, 1300, 2500, 0];
  // The last two outputs of each of the three resonators. They live on from piece to piece, so
  // that sounds flow into one another.
  const memory = [0, 0, 0].map(() => [0, 0]);
  let pitch = pieces[0]?.pitch ?? 150;
  let phase = 0;
  let flow = 0;
  let next = 0;
  for (let i = 0; i < samples.length; i++) {
    const time = i / RATE;
    // Only moves forward, so pieces must be sorted by time and must not overlap.
    while (next < pieces.length && time >= pieces[next].at + pieces[next].long) next++;
    const piece = pieces[next];
    const isOn = piece !== undefined && time >= piece.at;
    const target = isOn ? SOUNDS[piece.sound] : undefined;
    // The pitch glides: it covers 0.12% of the remaining way per sample, which makes most of a
    // step in about 35 ms.
    if (isOn) pitch += (piece.pitch - pitch) * 0.0012;
    // muscles take a moment
    for (let part = 0; part < 4; part++) {
      // Pauses, "s" and "t" have no entry in SOUNDS: the resonances stay where they were and the
      // loudness sinks to 0, leaving just the hiss. Size scales the resonances but not the
      // loudness.
      const wanted = target ? target[part] * (part < 3 ? size : 1) : part < 3 ? mouth[part] : 0;
      mouth[part] += (wanted - mouth[part]) * 0.0035;
    }
    phase = (phase + (pitch * (1 + vibrato * Math.sin(time * 34))) / RATE) % 1;
    // The throat is open for 62% of each cycle and shut for the rest. What sounds is the change of
    // this flow, with a little noise as breath.
    const opening = phase < 0.62 ? Math.sin((phase / 0.62) * Math.PI) ** 2 : 0;
    const source = opening - flow + (random() - 0.5) * 0.012;
    flow = opening;
    let sample = 0;
    for (let part = 0; part < 3; part++) {
      // Always below 1, so each resonance dies away instead of growing; higher ones are wider, 70,
      // 115 and 160 Hz.
      const width = Math.exp((-Math.PI * (70 + part * 45)) / RATE);
      const [last, older] = memory[part];
      const value =
        source + 2 * width * Math.cos((2 * Math.PI * mouth[part]) / RATE) * last - width * width * older;
      memory[part] = [value, last];
      sample += value * [1, 1.2, 0.9][part] * (1 - width);
    }
    let hiss = 0;
    if (isOn && piece.sound === "s")
      hiss = (random() - 0.5) * 0.05 * Math.sin(((time - piece.at) / piece.long) * Math.PI);
    // Of its 60 ms a "t" is closed for 45 and bursts in the last 15.
    if (isOn && piece.sound === "t" && time - piece.at > 0.045) hiss = (random() - 0.5) * 0.09;
    samples[i] = sample * mouth[3] + hiss;
  }
  return finish(samples);
}

/** Somebody talks. */
export const talk = (seconds, { pitch = 190, size = 1.08, seed = 1 } = {}) =>
  voice(seconds, speech(seconds, pitch, seed), { size, seed });

/**
 * 0 gives 440 Hz, 12 gives 880 and -12 gives 220.
 */
const hertz = (/** @type {number} */ steps) => 440 * 2 ** (steps / 12);

/** Somebody sings "la la": notes as [half-tones from the A above middle C, beats]. */
export function sing(notes, { beat = 0.42, size = 1.12 } = {}) {
  let at = 0.2;
  const pieces = notes.flatMap(([steps, beats], i) => {
    const start = at;
    at += beats * beat;
    const pitch = hertz(steps);
    // A beat of 0.4 seconds splits into 0.07 of "l", 0.29 of vowel and a gap of 0.04. Notes must
    // last longer than 0.11 seconds, or no vowel is left.
    return [
      { at: start, long: 0.07, sound: "l", pitch },
      { at: start + 0.07, long: beats * beat - 0.11, sound: i % 4 === 3 ? "o" : "a", pitch },
    ];
  });
  return voice(at + 0.6, pieces, { size, vibrato: 0.012 });
}

/** How loud it is in each frame, 0 to 1. */
export function loudness(samples, framesPerSecond) {
  const size = Math.round(RATE / framesPerSecond);
  const levels = [];
  for (let from = 0; from < samples.length; from += size) {
    const piece = samples.subarray(from, from + size);
    // The root of the mean square, divided by the piece's own length because the last one may be
    // shorter.
    levels.push(Math.sqrt(piece.reduce((sum, sample) => sum + sample * sample, 0) / piece.length));
  }
  const most = Math.max(...levels, 0.001);
  // Anything above about 77% of the loudest frame counts as 1.
  return levels.map((level) => Math.min(1, (level / most) * 1.3));
}

// --- music

/** Struck and plucked things: overtones as [ratio, share, seconds until they are faint]. */
const INSTRUMENTS = {
  box: [
    [1, 1, 0.9],
    [3, 0.25, 0.35],
    [5.4, 0.12, 0.12],
  ],
  string: [
    [1, 1, 0.7],
    [2, 0.5, 0.45],
    [3, 0.3, 0.3],
    [4, 0.16, 0.2],
    [5, 0.1, 0.14],
  ],
  bass: [
    [1, 1, 0.5],
    [2, 0.35, 0.25],
    [3, 0.1, 0.12],
  ],
  bell: [
    [1, 1, 1.6],
    [2.76, 0.35, 0.8],
    [5.4, 0.18, 0.3],
  ],
};

function strike(samples, at, steps, loud, instrument) {
  const from = Math.round(at * RATE);
  for (const [ratio, share, fade] of INSTRUMENTS[instrument]) {
    const pace = (2 * Math.PI * hertz(steps) * ratio) / RATE;
    // Skips overtones above roughly 9.9 kHz: past half the sample rate they would fold back as
    // wrong, lower tones.
    if (pace > 2.6) continue;
    // After five fades less than 1% is left, so the rest isn't computed. Notes are also cut at the
    // end of the track.
    const to = Math.min(samples.length, from + Math.round(fade * 5 * RATE));
    for (let i = from; i < to; i++) {
      const age = (i - from) / RATE;
      samples[i] +=
        loud * share * Math.min(1, age / 0.003) * Math.exp(-age / fade) * Math.sin(pace * (i - from));
    }
  }
}

function hold(samples, at, long, steps, loud) {
  const from = Math.round(at * RATE);
  const to = Math.min(samples.length, from + Math.round((long + 0.8) * RATE));
  // Three slightly different pitches drift against each other, which makes the chord shimmer. It
  // swells for 0.7 seconds and rings 0.8 past its length, overlapping the next one.
  for (const detune of [0.997, 1, 1.003]) {
    const pace = (2 * Math.PI * hertz(steps) * detune) / RATE;
    for (let i = from; i < to; i++) {
      const age = (i - from) / RATE;
      const swell = Math.min(1, age / 0.7) * Math.min(1, Math.max(0, (long + 0.8 - age) / 0.8));
      samples[i] += loud * swell * (Math.sin(pace * i) + 0.25 * Math.sin(pace * 2 * i));
    }
  }
}

function brush(samples, at, loud, fade, random) {
  const from = Math.round(at * RATE);
  let last = 0;
  for (let i = from; i < Math.min(samples.length, from + fade * 6 * RATE); i++) {
    const noise = random() - 0.5;
    // Subtracting the previous noise value takes away the low part and leaves a bright swish.
    samples[i] += loud * (noise - last) * Math.exp(-(i - from) / RATE / fade);
    last = noise;
  }
}

/**
 * A tune over chords, with an accompaniment that breaks them. Chords are half-tones from A; a melody holds
 * [half-tones or null for a rest, beats].
 */
export function compose({
  seconds,
  beat,
  chords,
  melody,
  lead,
  pattern,
  drums = false,
  pads = true,
  seed = 5,
}) {
  const samples = new Float32Array(Math.round(seconds * RATE));
  const random = dice(seed);
  const beats = pattern.length;
  // No bar or melody note starts in the last two seconds, which are left for notes to ring out.
  const end = seconds - 2;
  for (let bar = 0; bar * beats * beat < end; bar++) {
    const chord = chords[bar % chords.length];
    const start = bar * beats * beat;
    if (pads) for (const steps of chord) hold(samples, start, beats * beat, steps - 12, 0.035);
    strike(samples, start, chord[0] - 24, 0.4, "bass");
    pattern.forEach((tones, i) => {
      for (const tone of tones) {
        // Tones 0 to 2 pick a note of the chord and 3 to 5 the same an octave higher, so chords
        // need three notes. With [0, 4, 7] tone 4 gives 4 + 12 - 12 = 4. The random delay, under 8
        // ms, keeps it from sounding mechanical.
        strike(
          samples,
          start + i * beat + random() * 0.008,
          chord[tone % 3] + 12 * Math.floor(tone / 3) - 12,
          0.13 + random() * 0.04,
          "string",
        );
      }
      if (drums) brush(samples, start + i * beat, i % 2 ? 0.14 : 0.05, i % 2 ? 0.035 : 0.012, random);
    });
  }
  // The lead waits for two bars of accompaniment.
  let at = beats * beat * 2;
  for (let i = 0; at < end; i++) {
    const [steps, long] = melody[i % melody.length];
    // A rest strikes nothing, but its length still moves the time on.
    if (steps !== null) strike(samples, at + random() * 0.01, steps, 0.34 + random() * 0.08, lead);
    at += long * beat;
  }
  return finish(samples, 0.75, 0.22);
}
