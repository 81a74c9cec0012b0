import type { Message } from "@/server/api/records";

const IMAGES = [".jpg", ".jpeg", ".png", ".gif", ".webp", ".svg", ".bmp"];
const VIDEOS = [".mp4", ".mov", ".m4v", ".webm"];
const SOUNDS = [".mp3", ".wav", ".m4a", ".aac", ".ogg", ".oga", ".opus", ".flac", ".weba"];

type Text = string | null | undefined;

/** The name decides; only a file without one is known by its address. */
const endsWith = (
  endings: readonly string[],
  name: Text,
  url: Text,
  cut = (text: string) => text,
): boolean => {
  const text = cut((name || url || "").toLowerCase());
  return endings.some((ending) => text.endsWith(ending));
};

export const isImageFile = (name: Text, url?: Text): boolean => endsWith(IMAGES, name, url);
/** What is shown as a picture, and not only as a file to download. */
export const isPictureFile = ({ file_url, file_name, download_only }: Message): boolean =>
  Boolean(file_url) && !download_only && isImageFile(file_name, file_url);
export const isVideoFile = (name: Text, url?: Text): boolean => endsWith(VIDEOS, name, url);
/** Tracks may come with a signed address for a name. */
export const isAudioFile = (name: Text, url?: Text): boolean =>
  endsWith(SOUNDS, name, url, (text) => text.replace(/\?.*$/s, ""));
