/**
 * Finds the candidate pair that carries the media in a connection's statistics: by the transport's
 * own pointer, or else by the first nominated pair that succeeded.
 */
interface CandidatePair {
  type: string;
  nominated?: boolean;
  state?: string;
  currentRoundTripTime?: number;
  localCandidateId?: string;
  remoteCandidateId?: string;
}

/** The way that the media take. */
export function selectedPair(stats: RTCStatsReport): CandidatePair | undefined {
  const entries = [...stats.values()];
  const transport = entries.find(
    ({ type, selectedCandidatePairId }) => type === "transport" && selectedCandidatePairId,
  );
  // An id without an entry gives undefined; the search below isn't tried then.
  if (transport) return stats.get(transport.selectedCandidatePairId);
  return entries.find(
    ({ type, nominated, state }) => type === "candidate-pair" && nominated && state === "succeeded",
  );
}
