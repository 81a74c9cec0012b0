export type PackKind = "sticker" | "emoji";

/** A pack of stickers or of custom emoji. */
export interface StickerPack {
  id: string;
  name: string;
  kind: PackKind;
  /** Older replies hold the id alone. */
  author?: { id: string; username?: string } | string | null;
  is_public?: boolean;
  /** Everybody who saved the pack may add to it. */
  open_add?: boolean;
  is_saved?: boolean;
  is_adult?: boolean;
  /** For adults, and this user hasn't asked for such packs: its content stays away. */
  adult_locked?: boolean;
  stickers_count?: number;
  /** A still picture. */
  cover?: string | null;
  /** The first few stickers' files. */
  preview?: string[];
  /** The user's own drawings; newest first. */
  is_graffiti?: boolean;
}

/** The user's list holds packs, or records that hold one. */
export type StickerPackEntry = StickerPack | { pack: StickerPack };

export interface Sticker {
  id: string;
  pack?: string;
  /** Ends in .tgs, .webm, .mp4, .mp4.jpg (a video's poster) or as a picture does. */
  file_url: string;
  file_name?: string;
  /** The emoji that it stands for. */
  emoji?: string | null;
  /** Typing this word offers the sticker. */
  keyword?: string | null;
  order?: number;
  /** A custom emoji that takes the colour of the text around it. */
  repaint?: boolean;
}

/** A set of another messenger on its way into a pack. */
export interface StickerImportJob {
  pack_id: string;
  name: string;
  kind: PackKind;
  done?: number;
  total?: number;
}

export interface StickerImportProgress {
  done?: number;
  total?: number;
  finished?: boolean;
  /** How many stickers couldn't be had. */
  failed?: number;
}
