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
  audioLevel?: number;
}

const loudest = (entries: readonly Entry[]): number =>
  Math.max(0, ...entries.map(({ audioLevel }) => audioLevel ?? 0));

/** Statistics of one channel: a whole connection has ten times as many, and this runs four times a second. */
async function readEntries(channel?: RTCRtpReceiver | RTCRtpSender): Promise<Entry[]> {
  const stats = await channel?.getStats().catch(() => null);
  return stats ? [...stats.values()] : [];
}

/** The voice alone: a film that somebody shows with its sound doesn't speak. */
export async function readLevels(
  participants: readonly Participant<MediaLink>[],
  voice: MediaStreamTrack | null,
): Promise<AudioLevels> {
  const voices = participants.map(({ id, link: { pc } }) => ({ id, channel: channelsOf(pc, "audio")[0] }));
  const levels = voices.map(async ({ id, channel }): Promise<[string, number]> => {
    const entries = await readEntries(channel?.receiver);
    return [id, loudest(entries.filter(({ type }) => type === "inbound-rtp"))];
  });
  // everybody gets the same voice: one sender's level is enough
  const sender = voice?.enabled
    ? voices.find(({ channel }) => channel?.sender.track === voice)?.channel?.sender
    : undefined;
  const own = readEntries(sender);
  return {
    peers: Object.fromEntries(await Promise.all(levels)),
    local: loudest((await own).filter(({ type }) => type === "media-source")),
  };
}
