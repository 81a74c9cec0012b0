import type { PlayerWidgetState } from "@/platform/host";

export const SILENCE: PlayerWidgetState = {
  hasTrack: false,
  title: "",
  artist: "",
  playing: false,
  live: false,
  time: 0,
  duration: 0,
};

/** Lays the client's message, whole or a part, over what is held. */
export function mergeState(held: PlayerWidgetState, message: unknown): PlayerWidgetState {
  const news = Object(message) as Record<string, unknown>;
  const known = Object.entries(held).map(([key, old]) => [
    key,
    typeof news[key] === typeof old ? news[key] : old,
  ]);
  return Object.fromEntries(known) as PlayerWidgetState;
}

/** What menus and buttons show: the same key needs no new ones. */
export const displayKey = ({ hasTrack, title, artist, playing, live }: PlayerWidgetState): string =>
  [hasTrack, title, artist, playing, live].join("|");
