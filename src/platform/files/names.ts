import { cutText } from "@/platform/text";

const NAME_LENGTH = 120;

/** Characters that reverse the direction of writing. */
const TURNING = /[\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** A file's name without characters that reverse it: they can make "gpj.exe" look like "exe.jpg". */
export const readableFileName = (name: string): string => name.replace(TURNING, "");

/** "song.mp3" gives "song". */
export const withoutExtension = (name: string): string => name.replace(/\.[^.]*$/, "");

function splitFileName(name: string): [stem: string, extension: string] {
  const extension = /\.[^.]{1,8}$/.exec(name)?.[0] ?? "";
  return [name.slice(0, name.length - extension.length), extension];
}

/** A name that every file system takes. A long one keeps its extension: without it nothing would open the file. */
export function safeFileName(name: string): string {
  const safe = (readableFileName(name).replace(/^\.+$/, "") || "file").replace(/[/\\:*?"<>|]+/g, "_");
  const [stem, extension] = splitFileName(safe);
  return cutText(stem, NAME_LENGTH - extension.length) + extension;
}

/** "photo.jpg" and 2 give "photo (2).jpg". */
export function numberedFileName(name: string, number: number): string {
  const [stem, extension] = splitFileName(name);
  return `${stem} (${number})${extension}`;
}

/** A file that exists in this page only, such as a decrypted one. */
export const isLocalUrl = (url: string): boolean => /^(blob|data):/i.test(url);

/** What the log may know of a file: never a query, and nothing of what was sent encrypted. */
export function describeFile(url: string, name: string): string {
  if (isLocalUrl(url)) return "(local)";
  try {
    // any origin will do: only the path is kept
    return `${new URL(url, "https://page.invalid").pathname} ${name}`;
  } catch {
    return `${url.split("?")[0]!.slice(0, 200)} ${name}`;
  }
}
