import type { HoleProps } from "@/components/calls/stage";
import type { CallsState } from "@/stores/calls";

/** A film that the page plays, or one that the phone draws in a hole of the page. */
export interface Film {
  stream?: MediaStream;
  hole?: HoleProps;
  /** With room beside it: a screen must be read. */
  isWhole?: boolean;
  isMirrored?: boolean;
}

/** Of a call of two: the one that fills the room, and the small ones beside it. */
export interface Films {
  main: Film | null;
  previews: readonly Film[];
}

const PREVIEW_RADIUS = 12;

/** On phones the own camera fills the room until there is something else to see. */
function drawnFilms(peerId: string, isScreen: boolean, isPeer: boolean, isOwn: boolean): Films {
  const screen: Film | false = isScreen && { hole: { peerId: `${peerId}#screen`, fit: true } };
  const main = screen || (isPeer && { hole: { peerId } }) || (isOwn && { hole: {} }) || null;
  const previews: Film[] = [];
  if (isScreen && isPeer) previews.push({ hole: { peerId, r: PREVIEW_RADIUS, over: true } });
  if (isOwn && (isScreen || isPeer)) previews.push({ hole: { r: PREVIEW_RADIUS } });
  return { main, previews };
}

export function filmsOf({ media, peer, remoteStream }: CallsState["pair"]): Films {
  if (!media || !peer) return { main: null, previews: [] };
  if (media.native) return drawnFilms(peer.id, media.remoteScreenOn, media.remoteVideo, media.localOn);
  const remote: Film | null = media.remoteVideo && remoteStream ? { stream: remoteStream } : null;
  const screen: Film | null = media.remoteScreen && { stream: media.remoteScreen, isWhole: true };
  const own: Film | null = media.localVideo && { stream: media.localVideo, isMirrored: media.front };
  return { main: screen ?? remote, previews: [screen && remote, own].filter((film) => film !== null) };
}
