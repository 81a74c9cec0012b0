/*
 * Makes a pet's sounds from noise and oscillators, without audio files, and has the device buzz
 * along. A touch picks a sound's name, the cooldown lets it through or drops it, and then the buzz
 * starts and the synth schedules its nodes ahead on the audio clock. The length that the synth
 * returns tells when the hold on the audio context can be released. The time of the last sound and
 * the running buzz are shared by all pets, so a new sound is measured against the last one,
 * whichever pet made it.
 */
import { after, every } from "@/platform/cleanup";
import { haptic, phonePlugin, vibrate } from "@/platform/host";
import { getAudioContext, holdContext } from "@/stores/notify";
import type { PetPack, PetSound } from "./records";

/** Where an exponential ramp begins and ends. */
const SILENCE = 0.0001;

interface Envelope {
  at: number;
  peak: number;
  rise: number;
  /** How long the peak is held, counted from the start. */
  holdUntil?: number;
  seconds: number;
}

/**
 * Times inside an envelope count from `at`, and must run rise ≤ holdUntil < seconds for the ramps
 * to follow one another. The ends are near zero, not zero, because an exponential ramp can't reach
 * it.
 */
function shape(context: AudioContext, { at, peak, rise, holdUntil = rise, seconds }: Envelope): GainNode {
  const envelope = context.createGain();
  envelope.gain.setValueAtTime(SILENCE, at);
  envelope.gain.exponentialRampToValueAtTime(peak, at + rise);
  // without this point the fall would begin at the end of the rise, not after the hold
  envelope.gain.setValueAtTime(peak, at + holdUntil);
  envelope.gain.exponentialRampToValueAtTime(SILENCE, at + seconds);
  envelope.connect(context.destination);
  return envelope;
}

function noise(context: AudioContext, seconds: number, levelAt = (_share: number) => 1): AudioBuffer {
  const buffer = context.createBuffer(1, Math.ceil(context.sampleRate * seconds), context.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let at = 0; at < samples.length; at++) {
    // `levelAt` gets the share of the buffer already passed, from 0 to just under 1: `1 - share`
    // lets a click die away.
    samples[at] = (Math.random() * 2 - 1) * levelAt(at / samples.length);
  }
  return buffer;
}

function filter(
  context: AudioContext,
  type: BiquadFilterType,
  frequency: number,
  q?: number,
): BiquadFilterNode {
  const node = context.createBiquadFilter();
  node.type = type;
  node.frequency.value = frequency;
  if (q !== undefined) node.Q.value = q;
  return node;
}

/**
 * A source node can be started only once, so each burst gets its own, though several may share a
 * buffer.
 */
function playNoise(context: AudioContext, buffer: AudioBuffer, to: AudioNode, at: number, until: number) {
  const source = context.createBufferSource();
  source.buffer = buffer;
  source.connect(to);
  source.start(at);
  source.stop(until);
}

/** A stage whose gain trembles: what makes a purr and a croak of a plain sound. */
function tremble(
  context: AudioContext,
  { hertz, gain, depth, at, until }: Record<"hertz" | "gain" | "depth" | "at" | "until", number>,
): GainNode {
  const stage = context.createGain();
  stage.gain.value = gain;
  const wave = context.createOscillator();
  wave.frequency.value = hertz;
  const reach = context.createGain();
  reach.gain.value = depth;
  // The wave is added to the stage's own gain, which swings by `depth` either way: 0.55 and 0.45
  // give 0.1 to 1.
  wave.connect(reach).connect(stage.gain);
  wave.start(at);
  wave.stop(until);
  return stage;
}

function synthChatter(context: AudioContext, start: number): number {
  const [clicks, seconds] = [11, 0.018];
  for (let click = 0; click < clicks; click++) {
    const at = start + 0.075 * click + Math.random() * 0.02;
    const level = context.createGain();
    // The first two and the last two clicks are softer, at 0.6 of the level, so the row swells and
    // fades.
    const isOuter = click < 2 || click >= clicks - 2;
    level.gain.value = 0.16 * (0.7 + Math.random() * 0.3) * (isOuter ? 0.6 : 1);
    const band = filter(context, "bandpass", 1800 + Math.random() * 600, 4);
    band.connect(level).connect(context.destination);
    playNoise(
      context,
      noise(context, seconds, (share) => 1 - share),
      band,
      at,
      at + seconds,
    );
  }
  // The last click starts by 0.77 s at the latest and ends before 0.79, within this length.
  return 0.9;
}

function synthPurr(context: AudioContext, at: number): number {
  const seconds = 1.6;
  const envelope = shape(context, { at, peak: 0.22, rise: 0.18, holdUntil: 1.15, seconds });
  const stage = tremble(context, { hertz: 26, gain: 0.5, depth: 0.5, at, until: at + seconds });
  const low = filter(context, "lowpass", 340);
  low.connect(stage).connect(envelope);
  playNoise(context, noise(context, seconds), low, at, at + seconds);
  return seconds;
}

function synthCroak(context: AudioContext, start: number): number {
  const seconds = 0.17;
  for (const chirp of [0, 1]) {
    const at = start + 0.26 * chirp;
    // The sources run 0.02 s beyond the envelope's 0.17, so they are cut off in near silence; the
    // second chirp's stop at 0.26 + 0.19 = 0.45, the length returned.
    const until = at + 0.19;
    const envelope = shape(context, { at, peak: 0.2, rise: 0.015, holdUntil: 0.0935, seconds });
    const band = filter(context, "bandpass", 700, 2.5);
    const stage = tremble(context, { hertz: 38, gain: 0.55, depth: 0.45, at, until });
    const voice = context.createOscillator();
    voice.type = "sawtooth";
    voice.frequency.setValueAtTime(210 - 15 * chirp, at);
    voice.frequency.exponentialRampToValueAtTime(150 - 10 * chirp, at + seconds);
    voice.connect(stage).connect(band).connect(envelope);
    voice.start(at);
    voice.stop(until);
  }
  return 0.45;
}

function synthPant(context: AudioContext, start: number): number {
  const breath = noise(context, 0.2);
  const burst = (at: number, seconds: number, hertz: number, peak: number) => {
    const envelope = shape(context, { at, peak, rise: 0.3 * seconds, seconds });
    const band = filter(context, "bandpass", hertz, 0.9);
    band.connect(envelope);
    playNoise(context, breath, band, at, at + seconds);
  };
  for (let turn = 0; turn < 4; turn++) {
    const at = start + 0.3 * turn + Math.random() * 0.015;
    burst(at, 0.15, 1400 + Math.random() * 200, 0.18);
    burst(at + 0.17, 0.1, 2400, 0.081);
  }
  return 1.25;
}

interface Synth {
  /** Within this time after any pet's sound this one is dropped. */
  cooldownMs: number;
  buzz: [durationMs: number, stepMs: number];
  /** Gives how long it sounds, seconds. */
  play: (context: AudioContext, at: number) => number;
}

const SYNTHS: Record<PetSound, Synth> = {
  "synth:chatter": { cooldownMs: 1100, buzz: [700, 70], play: synthChatter },
  "synth:purr": { cooldownMs: 1400, buzz: [1300, 95], play: synthPurr },
  "synth:croak": { cooldownMs: 700, buzz: [450, 75], play: synthCroak },
  "synth:pant": { cooldownMs: 1300, buzz: [1200, 150], play: synthPant },
};

const TICK_MS = 12;
let stopBuzzing = () => {};

/** A row of light ticks: what a purring animal feels like. */
export function petBuzz(durationMs: number, stepMs = 95): void {
  // Ends a row that still runs, so that two don't overlap.
  stopBuzzing();
  if (!phonePlugin("Haptics")) {
    const ticks = Math.round(durationMs / stepMs);
    vibrate(Array.from({ length: ticks }, () => [TICK_MS, stepMs - TICK_MS]).flat());
    return;
  }
  const endsAt = Date.now() + durationMs;
  stopBuzzing = every(stepMs, () => {
    if (Date.now() > endsAt) stopBuzzing();
    else haptic("light");
  });
}

let soundedAt = Number.NEGATIVE_INFINITY;

function playPetSound(name: PetSound): void {
  const { cooldownMs, buzz, play } = SYNTHS[name];
  const now = performance.now();
  // The new sound's own cooldown counts, not that of the one before. A dropped sound leaves
  // `soundedAt` alone, so quick taps don't put the next one off.
  if (now - soundedAt < cooldownMs) return;
  soundedAt = now;
  petBuzz(...buzz);
  const context = getAudioContext();
  if (!context) return;
  const release = holdContext();
  // called right in the tap's handler: later the browser refuses
  context.resume().catch(() => {});
  try {
    // The synth gives seconds, the timer takes milliseconds; if scheduling throws, the hold is
    // released at once instead.
    after(1000 * play(context, context.currentTime), release);
  } catch {
    release();
  }
}

/** What one hears and feels when one touches a pet; `pack` may still be on its way. */
export function playPetTapSound(pack: Pick<PetPack, "sounds"> | null): void {
  haptic("light", TICK_MS);
  // Without a manifest it purrs; a manifest that names no sound, or one not in `SYNTHS`, leaves
  // only the buzz.
  const name = pack ? (pack.sounds?.tap ?? pack.sounds?.purr) : "synth:purr";
  if (name && Object.hasOwn(SYNTHS, name)) playPetSound(name);
  else petBuzz(500);
}
