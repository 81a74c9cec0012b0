/** How good a call sounds, as people judge it. */
export interface CallQuality {
  /** 0: no link; 1 to 4 bars. */
  level: number;
  /** Round trip in ms. */
  rtt?: number;
  /** Lost packets in percent. */
  loss?: number;
  /** In ms. */
  jitter?: number;
  /** Judged by the way to the server alone. */
  approx?: true;
}

const BEST = 4.5;

/** From 1 (unusable) to 4.5, by delay and spread in ms and loss in percent: the telephone networks' own formula. */
export function estimateMos(rtt: number, jitter: number, loss: number): number {
  const delay = rtt / 2 + 2 * jitter + 10;
  const clearness = 93.2 - (delay < 160 ? delay / 40 : (delay - 120) / 10) - 2.5 * loss;
  if (clearness <= 0) return 1;
  const mos = 1 + 0.035 * clearness + 0.000007 * clearness * (clearness - 60) * (100 - clearness);
  return Math.min(BEST, mos);
}

export function mosLevel(mos: number): number {
  if (mos >= 4.1) return 4;
  if (mos >= 3.7) return 3;
  return mos >= 3.1 ? 2 : 1;
}

/** In phone apps the connection's figures stay with the system: the way to the server stands in for them. */
export function rttQuality(rtt: number | null, linkDown: boolean): CallQuality | null {
  if (linkDown) return { level: 0, approx: true };
  if (rtt === null) return null;
  const level = [150, 300, 700].filter((limit) => rtt < limit).length + 1;
  return { level, rtt: Math.round(rtt), approx: true };
}
