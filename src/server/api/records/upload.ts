export interface UploadResult {
  file_url?: string;
  file_name?: string;
  file_size?: number;
  width?: number | null;
  height?: number | null;
  poster_url?: string | null;
  /** Two names of the same small picture. */
  file_preview?: string | null;
  preview?: string | null;
  playlist_track_id?: string;
  album_id?: string;
  /** The file has arrived, the server still works on it. */
  processing?: boolean;
}
