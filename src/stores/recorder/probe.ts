/** Longest wait for a microphone that gives only silence. */
export const MIC_PROBE_MS = 4000;
const SAMPLES = 512;
const STEP_MS = 20;

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function waitForSound(context: AudioContext, stream: MediaStream, limit: number): Promise<number> {
  const start = performance.now();
  const elapsed = () => performance.now() - start;
  // without a tap behind it a browser may let this wait for ever
  if (context.state === "suspended") await Promise.race([context.resume().catch(() => {}), wait(limit)]);
  if (context.state !== "running") return -1;
  const analyser = context.createAnalyser();
  analyser.fftSize = SAMPLES;
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(SAMPLES);
  while (elapsed() < limit) {
    analyser.getFloatTimeDomainData(samples);
    if (samples.some((sample) => sample !== 0)) break;
    await wait(STEP_MS);
  }
  return Math.round(elapsed());
}

/**
 * Milliseconds until the microphone gives its first sound; wireless ones need a while, and the first words would be
 * lost. At least the limit when none came, -1 when nobody can tell.
 */
export async function probeMicrophone(stream: MediaStream, limit = MIC_PROBE_MS): Promise<number> {
  if (typeof AudioContext === "undefined" || stream.getAudioTracks().length === 0) return -1;
  let context: AudioContext | undefined;
  try {
    context = new AudioContext();
    return await waitForSound(context, stream, limit);
  } catch {
    return -1;
  } finally {
    context?.close().catch(() => {});
  }
}
