/** What of a call goes to a page. */
import { mediaUrl } from "@/server/http";
import type { ObsRosterEntry, ObsVideo } from "./signals";

/** Somebody in the call, with whatever they give. */
export interface ObsSource {
  id: string;
  name: string;
  avatarUrl?: string | null;
  self?: boolean;
  /** The voice. */
  track?: MediaStreamTrack | null;
  video?: MediaStreamTrack | null;
  videoOn?: boolean;
  screen?: MediaStreamTrack | null;
  screenAudio?: MediaStreamTrack | null;
}

/** What a page has asked for. */
export interface ObsWishes {
  /** The one person that it shows. */
  want: string | null;
  video: ObsVideo | null;
  audio: boolean;
  screenAudio: boolean;
}

export interface WantedSender {
  /** The same for as long as the person is in the call, whatever track they give. */
  key: string;
  /** The media stream that the page finds it in. */
  streamKey: string;
  kind: "voice" | "camera" | "screen" | "screen-audio";
  track: MediaStreamTrack;
}

const live = (track?: MediaStreamTrack | null): MediaStreamTrack | null =>
  track?.readyState === "live" ? track : null;

const screenKey = (id: string): string => `${id}#screen`;

/** Whom the page shows: everybody, or the one it asked for, while they give anything. */
export const sourcesFor = (sources: readonly ObsSource[], { want }: ObsWishes): ObsSource[] =>
  sources.filter(
    ({ id, track, video, screen }) =>
      (want === null || id === want) && [track, video, screen].some((each) => live(each)),
  );

export function wantedSenders(sources: readonly ObsSource[], wishes: ObsWishes): WantedSender[] {
  return sources.flatMap((source) => {
    const { id } = source;
    const screens = screenKey(id);
    const voice = wishes.audio && live(source.track);
    const camera = wishes.video === "cam" && live(source.video);
    const screen = wishes.video === "screen" && live(source.screen);
    const sound = screen && wishes.screenAudio && live(source.screenAudio);
    const senders: WantedSender[] = [];
    if (voice) senders.push({ key: id, streamKey: id, kind: "voice", track: voice });
    if (camera) senders.push({ key: `${id}#cam`, streamKey: id, kind: "camera", track: camera });
    if (screen) senders.push({ key: screens, streamKey: screens, kind: "screen", track: screen });
    if (sound)
      senders.push({ key: `${screens}-audio`, streamKey: screens, kind: "screen-audio", track: sound });
    return senders;
  });
}

/** `streamId` gives the name of the media stream with this key. */
export const rosterOf = (
  sources: readonly ObsSource[],
  streamId: (key: string) => string,
): ObsRosterEntry[] =>
  sources.map(({ id, name, avatarUrl, self = false, video, videoOn, screen }) => ({
    id,
    name,
    avatar: mediaUrl(avatarUrl) || null,
    stream: streamId(id),
    self,
    video: Boolean(videoOn && live(video)),
    screen: live(screen) ? streamId(screenKey(id)) : null,
  }));
