import type { StationPayload } from "@/server/api/records";

/** What one question told of the server's clock. */
export interface ClockSample {
  /** Ms between question and answer. */
  delay: number;
  /** Ms by which the server's clock is ahead of this device's. */
  offset: number;
}

const KEPT = 5;
/** Allowed difference between two samples: clocks give whole milliseconds, and drift a little. */
const ROUNDING_MS = 50;

export const sampleOf = (askedAt: number, answeredAt: number, serverNow: number): ClockSample => ({
  delay: answeredAt - askedAt,
  offset: serverNow - (askedAt + answeredAt) / 2,
});

/** Adds a sample. Older ones that contradict it are dropped: the device's clock has been set since. */
export const addSample = (samples: readonly ClockSample[], sample: ClockSample): ClockSample[] =>
  [
    ...samples.filter(
      ({ delay, offset }) => Math.abs(offset - sample.offset) <= (delay + sample.delay) / 2 + ROUNDING_MS,
    ),
    sample,
  ].slice(-KEPT);

/** The server's time by the sample with the quickest answer, which is the most exact. */
export function serverTime(samples: readonly ClockSample[], now: number): number {
  const [first, ...others] = samples;
  if (!first) return now;
  return now + others.reduce((best, sample) => (sample.delay < best.delay ? sample : best), first).offset;
}

/** Seconds into the item on air at this moment of the server's clock. */
export function livePosition({ now, station }: StationPayload, time: number): number {
  if (!now) return 0;
  return station.paused ? (now.position ?? 0) : (time - now.started_at) / 1000;
}

/** When the next item starts; undefined while the station is paused or doesn't tell. */
export function nextStart({ now, next, station }: StationPayload): number | undefined {
  if (!now || station.paused) return undefined;
  const { duration } = now.track;
  return next?.[0]?.started_at ?? (duration ? now.started_at + duration * 1000 : undefined);
}
