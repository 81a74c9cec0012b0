/** One picture on the stage: a person, or a screen that somebody shows. */
export interface StageTile {
  /** The person's; a screen's is its owner's with "#screen" behind it. */
  id: string;
  name: string;
  avatarUrl?: string | null;
  stream?: MediaStream | null;
  video: boolean;
  screen?: boolean;
  self?: boolean;
  mirrored?: boolean;
  muted?: boolean;
  connecting?: boolean;
}

/** A colour of one's own, from 0 to 359, for whoever shows no picture. */
export const tileHue = (id: string): number =>
  Array.from({ length: id.length }, (_, at) => id.charCodeAt(at)).reduce(
    (hue, code) => (hue * 31 + code) % 360,
    0,
  );

export interface StageChoice {
  mode: "grid" | "speaker";
  pinnedId: string | null;
  /** Screens that the user has made small: they don't become large by themselves again. */
  sentBack: ReadonlySet<string>;
  activeSpeaker: string | null;
}

/** The tile that stands large, if any. */
export function mainTile(
  tiles: readonly StageTile[],
  { mode, pinnedId, sentBack, activeSpeaker }: StageChoice,
): StageTile | null {
  if (tiles.length <= 1) return null;
  const pinned = tiles.find(({ id }) => id === pinnedId);
  const shown = tiles.find(({ id, screen }) => screen && !sentBack.has(id));
  if (pinned || shown) return pinned ?? shown ?? null;
  if (mode === "grid") return null;
  return tiles.find(({ id }) => id === activeSpeaker) ?? tiles.find(({ self }) => !self) ?? null;
}
