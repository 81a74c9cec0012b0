const MUSIC_NAME = /\.(mp3|m4a|aac|flac|wav|ogg|oga|opus|aiff?|alac|wma)$/i;

/** Some systems know no type for some of these names. */
export const isMusicFile = ({ type, name }: Pick<File, "type" | "name">): boolean =>
  type.startsWith("audio/") || MUSIC_NAME.test(name);

export const MOST_ATTEMPTS = 8;

/** How long to wait after so many attempts have failed. */
export const waitAfterMs = (attempts: number): number =>
  Math.min(60_000, 2000 * 2 ** Math.max(0, attempts - 1));

export const trackUploadPath = (playlistId: string): string =>
  playlistId ? `/playlists/${encodeURIComponent(playlistId)}/tracks/upload/` : "/playlists/tracks/upload/";
