import { channelsOf } from "../capture";
import type { MediaLink } from "../link/MediaLink";
import type { Participant } from "./Participant";

/** How loud everybody is, from 0 to 1. */
export interface AudioLevels {
  peers: Record<string, number>;
  local: number;
}

interface Entry {
  type: string;
  kind?: string;
  mid?: string;
  trackIdentifier?: string;
  audioLevel?: number;
}

const loudest = (entries: readonly Entry[]): number =>
  Math.max(0, ...entries.map(({ audioLevel }) => audioLevel ?? 0));

/** The voice alone: a film that somebody shows with its sound doesn't speak. */
export async function readLevels(
  participants: readonly Participant<MediaLink>[],
  voice: MediaStreamTrack | null,
): Promise<AudioLevels> {
  const levels: AudioLevels = { peers: {}, local: 0 };
  await Promise.all(
    participants.map(async ({ id, link: { pc } }) => {
      const stats = await pc.getStats().catch(() => null);
      if (!stats) return;
      const entries = [...stats.values()] as Entry[];
      const mid = channelsOf(pc, "audio")[0]?.mid;
      const heard = entries.filter(
        (entry) => entry.type === "inbound-rtp" && entry.kind === "audio" && entry.mid === mid,
      );
      levels.peers[id] = loudest(heard);
      if (!voice?.enabled) return;
      const own = entries.filter(
        ({ type, trackIdentifier }) => type === "media-source" && trackIdentifier === voice.id,
      );
      levels.local = Math.max(levels.local, loudest(own));
    }),
  );
  return levels;
}
