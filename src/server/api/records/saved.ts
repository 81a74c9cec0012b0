/** A picture that somebody keeps in the profile. */
export interface SavedImage {
  id: string;
  file_url: string;
  file_name?: string;
  /** How many people raised vibe on it. */
  vibes?: number;
  /** The caller did. */
  vibed?: boolean;
}

export interface SavedImagesReply {
  /** Of all, also where only some were asked for. */
  count?: number;
  /** Newest first. */
  items: SavedImage[];
}
